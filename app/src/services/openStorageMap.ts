import { getDesktopBridge, siteRootUrl } from '../bridge/pageHost';

/** Opens the storage map, which shows what uses storage on this device. */
export function openStorageMap() {
  const request = new Event('tavrin-storage-map', { cancelable: true });
  // The dashboard cancels the event and shows the map. Other windows open it there, and stay as they are.
  if (!window.dispatchEvent(request)) return;
  const bridge = getDesktopBridge();
  if (bridge) void bridge.widgetOpenMain?.({ view: 'storage-map' });
  else window.open(`${siteRootUrl()}?panel=storage`);
}

/** For the dashboard, which shows the map. */
export function listenForStorageMap(show: () => void) {
  const hear = (event: Event) => {
    event.preventDefault();
    show();
  };
  window.addEventListener('tavrin-storage-map', hear);
  return () => window.removeEventListener('tavrin-storage-map', hear);
}
