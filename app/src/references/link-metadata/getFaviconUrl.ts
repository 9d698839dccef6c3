import { FAVICON_SERVICE, isPrivateHost, parseUrl } from '../../records/media/mediaHosts';

/**
 * The address of a site's icon at the public icon service. Null for hosts in the user's own network,
 * whose names the service must not learn.
 */
export function getFaviconUrl(host: string): string | null {
  const url = parseUrl(`https://${host}`);
  const query = new URLSearchParams({ domain: host, sz: '128' });
  return url && !isPrivateHost(url) ? `${FAVICON_SERVICE}?${query}` : null;
}
