import {
  isOnDomain,
  NOTE_DOMAINS,
  parseUrl,
  parseWebUrl,
  REDDIT_ORIGIN,
  SOCIAL_DOMAINS,
  THREADS_ORIGIN,
} from './mediaHosts';

/** The id of a post on the social site. */
export function getTweetId(link: unknown): string | null {
  const url = parseUrl(link);
  if (!url || !isOnDomain(url, ...SOCIAL_DOMAINS)) return null;
  return url.pathname.match(/\/status\/(\d+)/)?.[1] ?? null;
}

export function getThreadsEmbedUrl(link: unknown): string | null {
  const url = parseWebUrl(link);
  if (!url || !/^(?:www\.)?threads\.(?:com|net)$/.test(url.hostname)) return null;
  const [, user, post] = url.pathname.match(/^\/@([\w.]+)\/post\/([\w-]+)\/?$/i) ?? [];
  return user ? `${THREADS_ORIGIN}/@${user}/post/${post}/embed` : null;
}

/** The address of a discussion, or of a comment in it, in the form that can be embedded. */
export function getCanonicalThreadUrl(link: unknown): string | null {
  const url = parseWebUrl(link);
  if (!url || !/^(?:(?:www|old|new)\.)?reddit\.com$/.test(url.hostname)) return null;
  const [, thread, slug, comment] =
    url.pathname.match(/^(\/r\/\w+\/comments\/[a-z\d]+)(?:\/([^/]+)(?:\/([a-z\d]+))?)?\/?$/i) ?? [];
  if (!thread) return null;
  if (comment) return `${REDDIT_ORIGIN}${thread}/comment/${comment}/`;
  return `${REDDIT_ORIGIN}${thread}/${slug ? `${slug}/` : ''}`;
}

export function isNoteSiteUrl(link: unknown): boolean {
  const url = parseUrl(link);
  return url !== null && isOnDomain(url, ...NOTE_DOMAINS);
}
