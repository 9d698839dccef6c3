import { isOwnDevice } from '../records/reference/tavrin-permalinks';
import { settings } from './settings';

/** Without a backend, and in a preview inside another page, no page needs to load the client. */
export function hasBackend({
  backendUrl = '',
  backendKey = '',
}: Partial<typeof settings> = settings): boolean {
  if (window.__TAVRIN_EMBED_PREVIEW__ || !backendKey.trim()) return false;
  try {
    const url = new URL(backendUrl);
    // Sessions never travel in clear, but for a backend on this device.
    return url.protocol === 'https:' || (url.protocol === 'http:' && isOwnDevice(url));
  } catch {
    return false;
  }
}
