/** The sites whose links become players and posts. A domain stands for its subdomains too. */

export const BILIBILI_DOMAIN = 'bilibili.com';
export const BILIBILI_IMAGE_DOMAIN = 'hdslb.com';
export const BILIBILI_API_ORIGIN = 'https://api.bilibili.com';
export const BILIBILI_PLAYER_ORIGIN = 'https://player.bilibili.com';

export const YOUTUBE_DOMAIN = 'youtube.com';
export const YOUTUBE_SHORT_DOMAIN = 'youtu.be';
export const YOUTUBE_ORIGIN = 'https://www.youtube.com';
export const YOUTUBE_IMAGE_ORIGIN = 'https://i.ytimg.com';

export const MUSIC_DOMAIN = 'music.163.com';
export const MUSIC_SHORT_DOMAIN = '163cn.tv';

export const SPOTIFY_HOST = 'open.spotify.com';
export const SPOTIFY_ORIGIN = `https://${SPOTIFY_HOST}`;
export const PODCAST_HOST = 'podcasts.apple.com';
export const PODCAST_EMBED_ORIGIN = `https://embed.${PODCAST_HOST}`;

export const SOCIAL_DOMAINS = ['x.com', 'twitter.com'];
export const THREADS_ORIGIN = 'https://www.threads.com';
export const REDDIT_ORIGIN = 'https://www.reddit.com';

/** The note site at home and abroad, and its short links. */
export const NOTE_DOMAINS = ['xiaohongshu.com', 'rednote.com', 'xhslink.com', 'xhslink.cn'];

/** Scripts of other sites that run in the page itself: the pages' security policy names them. */
export const EMBED_SCRIPTS = {
  youtube: `${YOUTUBE_ORIGIN}/iframe_api`,
  social: 'https://platform.twitter.com/widgets.js',
  threads: 'https://www.threads.net/embed.js',
  reddit: 'https://embed.reddit.com/widgets.js',
};

/** Fetch what a page itself may not read. The encoded address is appended. */
export const PUBLIC_PROXIES = ['https://api.allorigins.win/raw?url=', 'https://corsproxy.io/?'];

/** Not by what the name contains: `youtube.com.evil.example` does, and `netflix.com` contains `x.com`. */
export function isOnDomain({ hostname }: URL, ...domains: string[]): boolean {
  return domains.some((domain) => hostname === domain || hostname.endsWith(`.${domain}`));
}

/** Whoever asks several questions about one address may take it apart once and hand that in. */
export function parseUrl(address: unknown): URL | null {
  try {
    return typeof address === 'string' ? new URL(address) : address instanceof URL ? address : null;
  } catch {
    return null;
  }
}

export function parseWebUrl(address: unknown): URL | null {
  const url = parseUrl(address);
  return url && /^https?:$/.test(url.protocol) ? url : null;
}
