import { getDesktopBridge, siteRootUrl } from '../bridge/pageHost';

/** The account with its sync, or the map of what uses storage on this device, perhaps with the trash open. */
export type DataTab = 'sync' | 'storage' | 'trash';

declare global {
  interface WindowEventMap {
    'tavrin-data-tab': CustomEvent<DataTab>;
  }
}

export const openStorageMap = () => openDataTab('storage');

export function openDataTab(tab: DataTab) {
  const request = new CustomEvent('tavrin-data-tab', { detail: tab, cancelable: true });
  // The dashboard cancels the event and shows the tab. Other windows open it there, and stay as they are.
  if (!window.dispatchEvent(request)) return;
  const { view, panel } = PLACES[tab];
  const bridge = getDesktopBridge();
  if (bridge) void bridge.widgetOpenMain?.(view && { view });
  else window.open(`${siteRootUrl()}?panel=${panel}`);
}

/** How the main window of the desktop application is asked for each tab, and the dashboard's address. */
const PLACES = {
  sync: { view: undefined, panel: 'data' },
  storage: { view: 'storage-map', panel: 'storage' },
  trash: { view: 'trash', panel: 'trash' },
} as const;

/** For the dashboard, which shows these tabs. */
export function listenForDataTab(show: (tab: DataTab) => void) {
  const hear = (event: WindowEventMap['tavrin-data-tab']) => {
    event.preventDefault();
    show(event.detail);
  };
  window.addEventListener('tavrin-data-tab', hear);
  return () => window.removeEventListener('tavrin-data-tab', hear);
}
