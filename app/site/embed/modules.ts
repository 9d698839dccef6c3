import { escapeAttribute, type SiteLanguage } from '../../src/content/siteShell/siteTables';
import { settings } from '../../src/services/settings';

/** The modules that other pages can show in a frame, with their names in the example. */
export const EMBED_MODULES = {
  clock: { 'zh-CN': '专注时钟', en: 'Focus Clock' },
  'brain-dump': { 'zh-CN': '大脑倾倒', en: 'Brain Dump' },
  board: { 'zh-CN': '贴贴板', en: 'Board' },
  calendar: { 'zh-CN': '日历', en: 'Calendar' },
  menu: { 'zh-CN': '能量菜单', en: 'Energy Menu' },
  breath: { 'zh-CN': '呼吸', en: 'Breathing' },
  radar: { 'zh-CN': '荷尔蒙雷达', en: 'Hormone Radar' },
};

export type EmbedModule = keyof typeof EMBED_MODULES;

/** The address and title of a module's frame, and the markup that shows it on another page. */
export function describeFrame(module: EmbedModule, lang: SiteLanguage) {
  const address = `/embed/${module}?theme=light&lang=${lang}`;
  const title = `TAVRIN ${EMBED_MODULES[module][lang]}`;
  const src = escapeAttribute(settings.publicOrigin + address);
  const markup = `<iframe src="${src}" title="${title}" width="100%" height="640" style="border:0" allow="autoplay"></iframe>`;
  return { address, title, markup };
}

export const EXAMPLE_TITLE = 'TAVRIN Embed 示例';
