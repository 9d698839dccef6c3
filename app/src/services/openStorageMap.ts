import { getDesktopBridge, siteRootUrl } from '../bridge/pageHost';

/** Shows what takes room on this device. Every window and every message leads there by this way. */
export function openStorageMap() {
  const request = new Event('tavrin-storage-map', { cancelable: true });
  // The dashboard has it. From any other window, the user goes there, and nothing typed here is lost.
  if (!window.dispatchEvent(request)) return;
  const bridge = getDesktopBridge();
  if (bridge) void bridge.widgetOpenMain?.({ view: 'storage-map' });
  else window.open(`${siteRootUrl()}?panel=storage`);
}

/** For the one who shows it. */
export function listenForStorageMap(show: () => void) {
  const hear = (event: Event) => {
    event.preventDefault();
    show();
  };
  window.addEventListener('tavrin-storage-map', hear);
  return () => window.removeEventListener('tavrin-storage-map', hear);
}
