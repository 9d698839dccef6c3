import type { ShellPage } from '../runtime/desktopRuntime';

/** Keeps a window on its page: links to the web leave it, and all others lead nowhere. */
export function installExternalWebLinks(page: ShellPage, openExternal?: (url: string) => unknown) {
  const open = (url: string) => {
    if (/^https?:$/.test(URL.canParse(url) ? new URL(url).protocol : '')) openExternal?.(url);
  };
  page.onOpenWindow(open);
  page.onNavigate((url) => {
    open(url);
    return false;
  });
}
