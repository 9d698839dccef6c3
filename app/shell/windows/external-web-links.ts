import type { ShellPage } from '../runtime/desktopRuntime';

/** Keeps a window on its page. Links to the web open outside, and all other links do nothing. */
export function installExternalWebLinks(page: ShellPage, openExternal?: (url: string) => unknown) {
  const open = (url: string) => {
    if (/^https?:$/.test(URL.canParse(url) ? new URL(url).protocol : '')) openExternal?.(url);
  };
  page.onOpenWindow(open);
  page.onNavigate((url) => {
    if (url === page.getAddress()) return true;
    open(url);
    return false;
  });
}
