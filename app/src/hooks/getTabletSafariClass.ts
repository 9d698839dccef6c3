type Device = {
  userAgent: string;
  platform: string;
  maxTouchPoints: number;
  innerWidth: number;
  innerHeight: number;
};

/** A class for the root element if large blurs and shadows would stutter on this device. */
export function getTabletSafariClass(device: Device): string {
  return isTabletSafari(device) ? 'is-tablet-safari-reduced-effects' : '';
}

/** An iPad says that it is a Mac, unless the user asks for mobile pages. */
export function isTabletSafari(device: Device): boolean {
  const { userAgent, platform, maxTouchPoints, innerWidth, innerHeight } = device;
  const isSafari =
    /Safari/.test(userAgent) && !/Chrome|Chromium|CriOS|FxiOS|Edg|OPR|DuckDuckGo/.test(userAgent);
  const isTablet =
    /iPad/.test(userAgent + platform) ||
    (platform === 'MacIntel' && maxTouchPoints > 1) ||
    (Math.max(innerWidth, innerHeight) >= 768 && Math.min(innerWidth, innerHeight) >= 600);
  return isSafari && isTablet && maxTouchPoints > 0;
}
