import './desktopBridge';

type PageHost = {
  location?: Pick<Location, 'protocol'>;
  bridge?: object | null;
  /** What a browser tells the pages of an extension about it. */
  extension?: { id?: string };
};

/** Null in the browser and in the extension. */
export const getDesktopBridge = () => window.desktopBridge ?? null;

/** Whether the page came with an installed application or extension, and not from a web server. */
export function isPackagedContext({
  location = window.location,
  bridge = getDesktopBridge(),
  extension = window.chrome?.runtime,
}: PageHost = {}): boolean {
  return Boolean(bridge ?? extension?.id) || /^file:|extension/.test(location.protocol);
}

/** A page without an origin of its own finds the application at the root. */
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
