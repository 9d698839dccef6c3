import type { Clock, ShellPage, ShellWindow } from '../runtime/desktopRuntime';
import { waitForFirst } from '../runtime/waitForFirst';
import { isSearchingStorage, whenStorageIsFound } from './storage-mark';

/** How long a page may take to answer. */
export const RENDERER_TIMEOUT_MS = 15_000;

const hasStorageDocument = (page: ShellPage): boolean =>
  /^(?:https?|file):\/\//.test(page.getAddress());

/** Whether the page can be asked at once. Its storage may still refuse, but hardly ever does. */
export const hasLoaded = ({ page }: ShellWindow): boolean =>
  !page.isLoading() && !isSearchingStorage(page) && hasStorageDocument(page);

/**
 * Whether the page can use storage. After a failed load it can't, although it still has the
 * requested address.
 */
export async function canAccessRendererStorage(page: ShellPage): Promise<boolean> {
  try {
    return (await page.run(`(${hasStorage})()`)) === true;
  } catch {
    return false;
  }
}

/** Answers the window as soon as its page can use storage, or null if it can't or takes too long. */
export async function waitForRenderer(
  window: ShellWindow | null,
  clock: Clock,
  timeoutMs = RENDERER_TIMEOUT_MS,
): Promise<ShellWindow | null> {
  if (!window || window.isDestroyed()) return null;
  const { page } = window;
  const isReady = await waitForFirst<boolean>((settle) => {
    const refuse = () => settle(false);
    let probes = 0;
    if (!page.isLoading() && hasStorageDocument(page)) probe();
    return [
      page.onLoad(probe),
      page.onLoadFailure(refuse),
      window.on('closed', refuse),
      clock.after(timeoutMs, refuse),
    ];

    async function probe() {
      const own = ++probes;
      await whenStorageIsFound(page);
      const hasAccess = hasStorageDocument(page) && (await canAccessRendererStorage(page));
      // If the page was loaded anew, the question got lost, and the next load asks again.
      const isLast = own === probes && !window?.isDestroyed();
      if (hasAccess || (isLast && !page.isLoading())) settle(hasAccess);
    }
  });
  return isReady ? window : null;
}

/** Only the text of this function gets into the page, so it refers to nothing outside of itself. */
function hasStorage(): boolean {
  try {
    const isDocument = ['http:', 'https:', 'file:'].includes(document.location.protocol);
    return isDocument && typeof window.localStorage.getItem === 'function';
  } catch {
    return false;
  }
}
