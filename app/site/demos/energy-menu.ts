/*
 * Runs the sample dice of the energy menu. A click locks the button and spins the icon, and 800 ms
 * later a random activity appears and the button is free again. The activities come from the
 * page's loaded texts, or else from the built-in ones.
 */
import { settings } from '../../src/services/settings';
import { isRecord } from '../../src/utils/isRecord';
import { BUILT_IN_ACTIVITIES } from './activities';
import { followContents } from './followContents';

const ROLL_MS = 800;
const GLOW_MS = 300;
const DICE = 'energy_menu_page.principle3.dice';

followContents('-20% 0px -50% 0px');

if (location.protocol === 'file:') {
  // On a page that was opened from a file, links to `/…` would lead to files.
  for (const link of document.querySelectorAll<HTMLAnchorElement>('a[href^="/"]')) {
    // The attribute still holds the path as written, while the property would already give a file
    // address.
    link.href = settings.publicOrigin + link.getAttribute('href');
  }
}

const part = (id: string) => document.getElementById(id);
const button = part('roll-btn') as HTMLButtonElement | null;

button?.addEventListener('click', () => {
  button.disabled = true;
  part('dice-icon')?.classList.add('animate-spin');
  for (const id of ['dice-title', 'dice-result', 'dice-hint']) part(id)?.classList.add('hidden');
  setTimeout(show, ROLL_MS, button);
});

function show(button: HTMLButtonElement) {
  const isEnglish = document.documentElement.lang.startsWith('en');
  const { text, sub } = pick(readActivities() ?? BUILT_IN_ACTIVITIES[isEnglish ? 'en' : 'zh-CN']);
  write('#result-text', text);
  write('#result-sub', sub);
  const retry = window.i18n?.translations && window.i18n.t(`${DICE}.button_retry`);
  // A text that equals its own key counts as missing, and a built-in word takes its place.
  const isKnown = typeof retry === 'string' && retry !== `${DICE}.button_retry`;
  write('#roll-btn span', isKnown ? retry : isEnglish ? 'Roll Again' : '再选一个');

  part('dice-icon')?.classList.remove('animate-spin');
  part('dice-result')?.classList.remove('hidden');
  button.disabled = false;
  part('dice-card')?.classList.add('is-new');
  // The class has to go again, so that the next roll can add it anew.
  setTimeout(() => part('dice-card')?.classList.remove('is-new'), GLOW_MS);
}

type Activity = { text: string; sub: string };

/** The activities in the page's language. Null while its texts are not loaded. */
function readActivities(): Activity[] | null {
  const { translations } = window.i18n ?? {};
  const activities = translations && window.i18n.t(`${DICE}.activities`, translations);
  const list = isRecord(activities) ? Object.values(activities) : [];
  // An empty list becomes null too, because a pick from it would give undefined and break the
  // destructuring in show.
  return list.length ? (list as Activity[]) : null;
}

const pick = (list: readonly Activity[]) =>
  list[Math.floor(Math.random() * list.length)] as Activity;

function write(selector: string, text: string) {
  const element = document.querySelector(selector);
  if (element) element.textContent = text;
}
