import type { DesktopBridge } from '../bridge/desktopBridge';
import { sanitizeExternalUrl } from '../utils/urlUtils';

/** Opens a link outside the application. Addresses that could run code or read files are ignored. */
export function openExternalLink(
  event: Pick<Event, 'preventDefault' | 'stopPropagation'>,
  url: string | null | undefined,
) {
  event.preventDefault();
  event.stopPropagation();
  const address = sanitizeExternalUrl(url);
  if (!address) return;
  const { openExternal = openTab }: Partial<DesktopBridge> = window.desktopBridge ?? {};
  try {
    openExternal(address);
  } catch (error) {
    console.warn('The desktop application could not open the link:', error);
    openTab(address);
  }
}

function openTab(address: string) {
  window.open(address, '_blank', 'noopener,noreferrer');
}
