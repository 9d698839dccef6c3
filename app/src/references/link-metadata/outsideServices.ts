/** Public services that know something of any page. All of them may be out of reach. */
export const FAVICON_SERVICE = 'https://www.google.com/s2/favicons';
export const PAGE_SERVICE = 'https://api.microlink.io/';
export const VIDEO_SERVICE = 'https://noembed.com/embed';

/** For a host that stands in the public net. */
export function getFaviconUrl(host: string): string | null {
  const query = new URLSearchParams({ domain: host, sz: '128' });
  return host.includes('.') ? `${FAVICON_SERVICE}?${query}` : null;
}

export const getSiteName = ({ hostname }: URL) => hostname.replace(/^www\./, '');
