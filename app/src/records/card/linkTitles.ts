/*
 * Decides whether a page title is worth showing beside its address. The tests run in a fixed
 * order: blank titles fail, then a title written by the user passes, then titles of login and
 * error pages and those that a site gives to many pages fail. What is left is compared with the
 * address, and a title that only repeats a part of it fails too.
 */
import {
  getSiteName,
  isOnDomain,
  MUSIC_BRAND,
  MUSIC_DOMAIN,
  MUSIC_SHORT_DOMAIN,
  parseUrl,
  YOUTUBE_DOMAIN,
  YOUTUBE_SHORT_DOMAIN,
} from '../media/mediaHosts';
import type { LinkMetadata } from './linkMetadata';

/** Titles of pages that a site shows instead of the requested one. */
const OBSTACLES =
  /^(?:登录|安全验证|滑动验证|滑块验证|人机验证|安全检查|请稍候|访问异常|访问受限|页面不存在|access denied|just a moment(?:\.\.\.|…)?|sign in|log in|403 forbidden|404 not found)(?:\s*[-–—|].*)?$/i;

/**
 * It also matches the empty text, so a missing title fails here. The blank Braille pattern U+2800
 * is named because it counts neither as a space nor as ignorable.
 */
const INVISIBLE = /^[\s\p{Cc}\p{Default_Ignorable_Code_Point}\u2800]*$/u;

/** Titles that certain sites give to all of their pages. */
const EMPTY_TITLES: { domains: string[]; title: RegExp; path?: RegExp }[] = [
  {
    domains: ['mp.weixin.qq.com'],
    title:
      /^(?:(?:微信公众平台|weixin official accounts platform)(?:\s*(?:安全)?验证| verification)?|环境异常|访问过于频繁|该内容已被发布者删除|此内容因违规无法查看|该内容暂时无法查看|内容已删除)$/i,
  },
  {
    domains: [MUSIC_DOMAIN, MUSIC_SHORT_DOMAIN],
    title: new RegExp(`^${MUSIC_BRAND}$`, 'i'),
  },
  { domains: [YOUTUBE_DOMAIN, YOUTUBE_SHORT_DOMAIN], title: /^youtube$/i },
  { domains: ['xiachufang.com'], title: /^下厨房$/ },
  {
    domains: ['douban.com'],
    path: /^\/(?:subject|note|review|doulist)(?:\/|$)/,
    title: /^(?:豆瓣(?:电影|读书|音乐)?|douban)$/i,
  },
];

/** Whether a title says more about the page than its address does. */
export function isUsefulLinkTitle(
  metadata: Pick<LinkMetadata, 'title' | 'titleEdited' | 'titleSource'> | null | undefined,
  address: string,
): boolean {
  const title = typeof metadata?.title === 'string' ? metadata.title.trim() : '';
  if (INVISIBLE.test(title)) return false;
  // This stands before the tests below, so a user may call a card "Sign in" or "YouTube".
  if (metadata?.titleEdited) return true;
  if (OBSTACLES.test(title)) return false;
  const url = parseUrl(address);
  // Without a parsed address there is no site or path to compare, so only a repetition of the
  // whole address fails.
  if (!url) return !isSame(title, address);
  const isEmpty = EMPTY_TITLES.some(
    (site) =>
      isOnDomain(url, ...site.domains) &&
      site.title.test(title) &&
      (site.path?.test(url.pathname) ?? true),
  );
  if (isEmpty) return false;
  if ([address, url.hostname, getSiteName(url)].some((name) => isSame(title, name))) return false;
  if (metadata?.titleSource === 'page') return true;

  // For a path ending in "/my-first_post.html", both "my-first_post.html" and "My first post" are
  // refused, since they tell no more than the address. Titles marked as read from the page have
  // already passed.
  const name = url.pathname.split('/').filter(Boolean).at(-1) ?? '';
  const [words = ''] = name.replace(/[-_]/g, ' ').split('.', 1);
  return !isSame(title, name) && !isSame(title, words);
}

const isSame = (left: string, right: string) => left.toLowerCase() === right.toLowerCase();
