/** The sites whose links become players and posts. Subdomains of a domain are included. */

export const BILIBILI_DOMAIN = 'bilibili.com';
export const BILIBILI_SHORT_HOST = 'b23.tv';
export const BILIBILI_IMAGE_DOMAIN = 'hdslb.com';
export const BILIBILI_API_ORIGIN = 'https://api.bilibili.com';
export const BILIBILI_PLAYER_ORIGIN = 'https://player.bilibili.com';

export const YOUTUBE_DOMAIN = 'youtube.com';
export const YOUTUBE_SHORT_DOMAIN = 'youtu.be';
export const YOUTUBE_ORIGIN = 'https://www.youtube.com';
export const YOUTUBE_IMAGE_ORIGIN = 'https://i.ytimg.com';

export const MUSIC_DOMAIN = 'music.163.com';
export const MUSIC_SHORT_DOMAIN = '163cn.tv';
/** The music service's name in the titles of its pages, for regular expressions that ignore case. */
export const MUSIC_BRAND = '(?:网易云音乐|NetEase (?:Cloud )?Music)';
/** What these titles name beside the music: the service, or the kind of music. */
export const MUSIC_LABEL = `(?:${MUSIC_BRAND}|单曲|歌单|专辑|Album|电台)`;

export const SPOTIFY_HOST = 'open.spotify.com';
export const SPOTIFY_ORIGIN = `https://${SPOTIFY_HOST}`;
export const PODCAST_HOST = 'podcasts.apple.com';
export const PODCAST_EMBED_ORIGIN = `https://embed.${PODCAST_HOST}`;

export const SOCIAL_DOMAINS = ['x.com', 'twitter.com'];
export const THREADS_ORIGIN = 'https://www.threads.com';
export const REDDIT_ORIGIN = 'https://www.reddit.com';

/** The domains of the note site, in China and elsewhere, and those of its short links. */
export const NOTE_DOMAINS = ['xiaohongshu.com', 'rednote.com', 'xhslink.com', 'xhslink.cn'];

/** The scripts of other sites that run in the page itself. The pages' security policy allows them. */
export const EMBED_SCRIPTS = {
  youtube: `${YOUTUBE_ORIGIN}/iframe_api`,
  social: 'https://platform.twitter.com/widgets.js',
  threads: 'https://www.threads.net/embed.js',
  reddit: 'https://embed.reddit.com/widgets.js',
};

/** A service that returns the icon of any site. It therefore learns to which sites cards link. */
export const FAVICON_SERVICE = 'https://www.google.com/s2/favicons';

/**
 * Compares whole parts of the name, since `youtube.com.evil.example` contains `youtube.com`, and
 * `netflix.com` contains `x.com`.
 */
export function isOnDomain({ hostname }: URL, ...domains: string[]): boolean {
  return domains.some((domain) => hostname === domain || hostname.endsWith(`.${domain}`));
}

/**
 * Returns null if the address is invalid. Callers with several questions about an address parse it once
 * and pass on the URL.
 */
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

/** Whether a host is this device or in its own network. The name must come from a parsed URL. */
export function isPrivateHost({ hostname }: Pick<URL, 'hostname'>): boolean {
  return PRIVATE_HOST.test(hostname);
}

// In a parsed URL, an IPv4 host always has four numbers, and an IPv6 host has no dots.
const PRIVATE_HOST =
  /^[^.]*\.?$|\.(?:localhost|local|internal)\.?$|^(?:0|10|127|169\.254|172\.(?:1[6-9]|2\d|3[01])|192\.168|100\.(?:6[4-9]|[7-9]\d|1[01]\d|12[0-7]))(?:\.\d+)+$/;

/**
 * The address of a page as it may be sent to other services: without user name, password and fragment.
 * Null for pages on this device or in its network.
 */
export function toPublicLink(address: unknown): string | null {
  const url = parseWebUrl(address);
  if (!url || isPrivateHost(url)) return null;
  const link = new URL(url);
  link.username = link.password = link.hash = '';
  return link.href;
}

export const getSiteName = ({ hostname }: URL) => hostname.replace(/^www\./, '');
