import './desktopBridge';

type PageHost = {
  location?: Pick<Location, 'protocol'>;
  desktopBridge?: object | null;
  extensionRuntime?: { id?: string };
};

/** Null in the browser and in the extension. */
export const getDesktopBridge = () => window.desktopBridge ?? null;

/** Whether the page came with an installed application or extension, and not from a web server. */
export function isPackagedContext({
  location = window.location,
  desktopBridge = getDesktopBridge(),
  extensionRuntime = window.chrome?.runtime,
}: PageHost = {}): boolean {
  return (
    Boolean(desktopBridge ?? extensionRuntime?.id) || /^file:|extension/.test(location.protocol)
  );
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
