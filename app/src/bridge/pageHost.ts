import './desktopBridge';

type PageHost = {
  location?: Pick<Location, 'protocol'>;
  bridge?: object | null;
  /** What the browser tells pages of an extension about that extension. */
  extension?: { id?: string };
};

/** The functions of the desktop application. Null in the browser and in the extension. */
export const getDesktopBridge = () => window.desktopBridge ?? null;

/** Whether the page belongs to an installed application or extension, not to a web server. */
export function isPackagedContext({
  location = window.location,
  bridge = getDesktopBridge(),
  extension = window.chrome?.runtime,
}: PageHost = {}): boolean {
  return Boolean(bridge ?? extension?.id) || /^file:|extension/.test(location.protocol);
}

/** The address of the application. For a page without an origin of its own, such as a file, the root. */
export function siteRootUrl({ origin }: { origin?: string } = window.location): string {
  return origin && origin !== 'null' ? `${origin}/` : '/';
}

export function isMacLikePlatform(): boolean {
  return /mac|iphone|ipad|ipod/i.test(navigator.platform);
}

declare global {
  interface Window {
    chrome?: { runtime?: { id?: string } };
  }
}
