import { isOwnDevice } from '../records/reference/tavrin-permalinks';
import { settings } from './settings';

/** Whether there is a backend. Without one, and in previews inside other pages, no client is loaded. */
export function hasBackend({
  backendUrl = '',
  backendKey = '',
}: Partial<typeof settings> = settings): boolean {
  if (window.__TAVRIN_EMBED_PREVIEW__ || !backendKey.trim()) return false;
  try {
    const url = new URL(backendUrl);
    // Sessions must be encrypted, unless the backend runs on this device.
    return url.protocol === 'https:' || (url.protocol === 'http:' && isOwnDevice(url));
  } catch {
    return false;
  }
}
