/** What other pages can show, as the example offers it. */
export const EMBED_MODULES = {
  clock: { 'zh-CN': '专注时钟', en: 'Focus Clock' },
  'brain-dump': { 'zh-CN': '大脑倾倒', en: 'Brain Dump' },
  board: { 'zh-CN': '贴贴板', en: 'Board' },
  calendar: { 'zh-CN': '日历', en: 'Calendar' },
  menu: { 'zh-CN': '能量菜单', en: 'Energy Menu' },
  breath: { 'zh-CN': '呼吸', en: 'Breathing' },
  radar: { 'zh-CN': '荷尔蒙雷达', en: 'Hormone Radar' },
};

export const EXAMPLE_TITLE = 'TAVRIN Embed 示例';
