/*
 * Describes a link by its scheme alone, so `mailto:x` is titled "Mailto Link"; without the desktop
 * bridge the icon stays empty.
 */
import { getDesktopBridge } from '../../bridge/pageHost';
import type { LinkSource } from './linkSource';

/** Links that open another application on this device. */
export const applicationLinks: LinkSource = {
  // Accepts every address, so a source listed after this one would never be asked.
  knows: () => true,
  isStale: () => false,
  async fetch(address) {
    const [scheme = ''] = address.toLowerCase().split(':', 1);
    const icon = await getDesktopBridge()
      ?.getAppIcon?.(scheme)
      .catch(() => null);
    const title = `${scheme.charAt(0).toUpperCase()}${scheme.slice(1)} Link`;
    return { title, icon: icon ?? '', description: address, domain: scheme, isFetched: true };
  },
};
