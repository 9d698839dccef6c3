import { FAVICON_SERVICE, isPrivateHost, parseUrl } from '../../records/media/mediaHosts';

/** For a host that stands in the public net: of others, nobody hears. */
export function getFaviconUrl(host: string): string | null {
  const url = parseUrl(`https://${host}`);
  const query = new URLSearchParams({ domain: host, sz: '128' });
  return url && !isPrivateHost(url) ? `${FAVICON_SERVICE}?${query}` : null;
}
