/*
 * Turns a short link into the canonical address of its video. The link is checked, then requested,
 * and the address reached is converted; each of these steps has its own error.
 */
import { BILIBILI_DOMAIN } from '../../src/records/media/mediaHosts';
import { getCanonicalVideoUrl, isVideoShortLink } from '../../src/records/media/videoLinks';
import type { FetchPublic } from '../runtime/desktopRuntime';

/** Follows a short link to its video, and throws if it leads anywhere else. */
export async function resolveBilibiliShortUrl(
  address: string,
  fetchPublic: FetchPublic,
): Promise<string> {
  // Other addresses are refused before any request is made.
  if (!isVideoShortLink(address)) throw new Error('invalid_short_url');
  const { target } = await fetchPublic(address.trim(), {
    headers: { 'User-Agent': 'Mozilla/5.0', Referer: `https://www.${BILIBILI_DOMAIN}/` },
    timeoutMs: 5000,
    isEncrypted: true,
    maxRedirects: 2,
    // A redirect may be followed only while it leads to another short link.
    mayFollow: ({ href }) => isVideoShortLink(href),
  });
  if (!target) throw new Error('unresolved_short_url');
  const page = getCanonicalVideoUrl(target.href);
  if (!page) throw new Error('unsupported_short_target');
  return page;
}
