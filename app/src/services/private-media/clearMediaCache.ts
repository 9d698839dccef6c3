import { IMAGES } from './createMediaCache';
import { getMediaCacheStorage } from './getMediaCacheStorage';

/** Takes the accounts' pictures off this device. */
export async function clearMediaCache() {
  const images = await getMediaCacheStorage()?.open(IMAGES);
  for (const { url } of (await images?.keys()) ?? []) await images?.delete(url);
}
