import { settings } from '../../services/settings';

export type SiteLanguage = 'zh-CN' | 'en';

/**
 * The texts of header and footer. The site's own pages have the same texts in their dictionary, under
 * `site_shell`.
 */
export const SITE_SHELL_LABELS = {
  'zh-CN': {
    web: '进入网页版',
    login: '登录',
    data: '数据理念',
    product: '产品',
    mac: 'Mac 桌面端',
    extension: '浏览器插件',
    pwa: 'PWA',
    strategies: '多样生活策略',
    blog: '博客',
    about: '关于',
    resources: '资源',
    embed: '嵌入模块',
    card: '闪卡',
    agent: 'Agent 接入',
    changelog: '更新日志',
    wishlist: '加入愿望单',
    feedback: '问题反馈',
    contact: '联系支持',
    privacy: '隐私政策',
    terms: '服务条款',
    download: '下载',
    menu: '菜单',
    navigation: '主导航',
    footer: '支持与法律',
    sitemap: '网站地图',
  },
  en: {
    web: 'Open web app',
    login: 'Log in',
    data: 'Your data',
    product: 'Product',
    mac: 'Mac desktop',
    extension: 'Browser extension',
    pwa: 'PWA',
    strategies: 'Diverse living strategies',
    blog: 'Blog',
    about: 'About',
    resources: 'Resources',
    embed: 'Embed modules',
    card: 'Flashcards',
    agent: 'AI & Agent',
    changelog: 'Changelog',
    wishlist: 'Join wishlist',
    feedback: 'Feedback',
    contact: 'Contact support',
    privacy: 'Privacy',
    terms: 'Terms',
    download: 'Download',
    menu: 'Menu',
    navigation: 'Main navigation',
    footer: 'Support and legal',
    sitemap: 'Sitemap',
  },
};

export type SiteLabel = keyof typeof SITE_SHELL_LABELS.en;

/**
 * The modules in the order of the menu. One without a page of its own is linked to its place on the
 * page of all modules.
 */
export const SITE_PRODUCTS = [
  { key: 'brain_dump', slug: 'brain-dump', 'zh-CN': 'Brain Dump', en: 'Brain Dump' },
  { key: 'focus_clock', slug: 'focus-clock', 'zh-CN': '专注时钟', en: 'Focus Clock' },
  { key: 'calendar', slug: 'calendar', 'zh-CN': '日历', en: 'Calendar' },
  { key: 'board', slug: 'board', 'zh-CN': 'Board', en: 'Board' },
  { key: 'energy_menu', slug: 'energy-menu', 'zh-CN': '能量菜单', en: 'Energy Menu' },
  { key: 'hormone', slug: 'hormone-radar', 'zh-CN': '荷尔蒙雷达', en: 'Hormone Radar' },
  { key: 'reframer', slug: 'reframer', 'zh-CN': '转念轮播', en: 'Reframer' },
  { key: 'sos', slug: 'sos', 'zh-CN': '急救模式', en: 'SOS Mode' },
  { key: 'breath', slug: 'breath-orb', 'zh-CN': '呼吸球', en: 'Breathing Orb' },
  { key: 'noise', slug: 'noise', 'zh-CN': '大脑降噪', en: 'Brain Mute' },
] as const;

/** The links to other sites. Those without an address are left out. */
export const SITE_LINKS: Partial<Record<string, string>> = {
  strategies: settings.strategiesUrl,
  wishlist: settings.wishlistUrl,
  feedback: settings.feedbackUrl,
  contact: settings.supportEmail && `mailto:${settings.supportEmail}`,
};

export function escapeAttribute(value: unknown): string {
  return String(value).replaceAll('&', '&amp;').replaceAll('"', '&quot;').replaceAll('<', '&lt;');
}
