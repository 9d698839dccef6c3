import type { Clock, ShellPage, ShellWindow } from '../runtime/desktopRuntime';
import { waitForFirst } from '../runtime/waitForFirst';
import { isSearchingStorage, whenStorageIsFound } from './storage-mark';

/** How long a page may take to answer. */
export const RENDERER_TIMEOUT_MS = 15_000;

const hasStorageDocument = (page: ShellPage): boolean =>
  /^(?:https?|file):\/\//.test(page.getAddress());

/** It can be asked at once, and hardly ever refuses. */
export const hasLoaded = ({ page }: ShellWindow): boolean =>
  !page.isLoading() && !isSearchingStorage(page) && hasStorageDocument(page);

/** After a failed load, the address is still the one that was asked for, but storage is refused. */
export async function canAccessRendererStorage(page: ShellPage): Promise<boolean> {
  try {
    return (await page.run(`(${hasStorage})()`)) === true;
  } catch {
    return false;
  }
}

/** Answers the window once its page can use storage; null when it cannot, or not in time. */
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
      // A page that is loaded anew takes the question with it, and is asked again.
      const isLast = own === probes && !window?.isDestroyed();
      if (hasAccess || (isLast && !page.isLoading())) settle(hasAccess);
    }
  });
  return isReady ? window : null;
}

/** Only its text gets into the page, so it refers to nothing outside of itself. */
function hasStorage(): boolean {
  try {
    const isDocument = ['http:', 'https:', 'file:'].includes(document.location.protocol);
    return isDocument && typeof window.localStorage.getItem === 'function';
  } catch {
    return false;
  }
}
