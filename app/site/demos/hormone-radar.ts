/*
 * Shows the season of a chosen day in the cells, tabs, words, icon and marker of the radar. A
 * click on a day leads to updateState, which derives everything from the day's number and
 * remembers it for a redraw when the texts are ready. A click on a tab only switches the panel and
 * leaves the day as it is.
 */
import { createTabs } from './createTabs';
import { followContents } from './followContents';
import { reveal } from './reveal';
import { getAngle, getSeason, SEASONS, type Season } from './seasons';

const ENGLISH: Record<Season, { name: string; desc: string }> = {
  winter: { name: 'Winter', desc: 'Energy Low · Allowed to Hibernate' },
  spring: { name: 'Spring', desc: 'Rebirth · Burst of Creativity' },
  summer: { name: 'Summer', desc: 'Peak Energy · Confident Socializer' },
  autumn: { name: 'Autumn', desc: 'Reflect & Tidy · Practice Self-care' },
};

const CHINESE: typeof ENGLISH = {
  winter: { name: '冬季', desc: '能量低谷 · 允许冬眠' },
  spring: { name: '春季', desc: '万物复苏 · 创造力爆发' },
  summer: { name: '夏季', desc: '能量巅峰 · 社交无敌' },
  autumn: { name: '秋季', desc: '整理内省 · 照顾自己' },
};

/**
 * These names also serve as tab ids, as data-season values and within the keys of the texts.
 */
const seasons = Object.keys(SEASONS) as Season[];
const days = document.querySelectorAll<HTMLElement>('[data-day]');
let currentDay = 1;

reveal();
followContents('-50% 0px -50% 0px', { isSmooth: true });
const switchTab = createTabs(seasons);
for (const day of days) day.addEventListener('click', () => updateState(Number(day.dataset.day)));
window.addEventListener('i18nReady', () => updateState(currentDay));

function updateState(day: number) {
  currentDay = day;
  const season = getSeason(day);
  const { name, desc } = getLocalizedSeason(season);
  for (const cell of days) {
    const isCurrent = cell.dataset.day === String(day);
    // This replaces the whole class attribute, so a cell can't keep other classes.
    cell.className = isCurrent ? `season-${season}` : '';
    cell.setAttribute('aria-pressed', String(isCurrent));
  }
  switchTab(season);
  write('radar-title', name).className = `season-${season}`;
  write('radar-desc', desc);
  write('radar-day', `Day ${day}`);
  for (const icon of document.querySelectorAll<SVGElement>('#radar-icon [data-season]')) {
    icon.classList.toggle('hidden', icon.dataset.season !== season);
  }
  // Day 14 is the second of summer's four days: 154 + 1.5 / 4 * 51 gives 173.125 degrees.
  document.getElementById('radar-marker')?.style.setProperty('rotate', `${getAngle(day)}deg`);
}

function write(id: string, text: string): HTMLElement {
  // A detached element stands in for a missing one, so callers can use the result without a check.
  const element = document.getElementById(id) ?? document.createElement('i');
  // Otherwise a change of the language would bring back the text that the page had at first.
  delete element.dataset.i18n;
  element.textContent = text;
  return element;
}

function getLocalizedSeason(season: Season) {
  const key = `hormone_radar_page.radar.${season}`;
  const [name, desc] = ['name', 'desc'].map((part) => window.i18n?.t(`${key}.${part}`));
  // Both texts must be found, otherwise both come from the built-in table and the languages don't
  // mix.
  if (window.i18n?.translations && name !== `${key}.name` && desc !== `${key}.desc`) {
    return { name: String(name), desc: String(desc) };
  }
  return (document.documentElement.lang.startsWith('en') ? ENGLISH : CHINESE)[season];
}
