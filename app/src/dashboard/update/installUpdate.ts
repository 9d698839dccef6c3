import { getDesktopBridge, isPackagedContext } from '../../bridge/pageHost';
import { settings } from '../../services/settings';
import { reportLocalFailure } from '../../storage/reportLocalFailure';
import { writeText } from '../../storage/storedText';
import type { AppVersionInfo } from './appVersionInfo';

declare global {
  interface Window {
    /** Takes over the pages of the newest version, where a service worker keeps them. */
    __TAVRIN_UPDATE_SW__?: (reload: boolean) => unknown;
  }
}

export const DISMISSED_VERSION_KEY = 'tavrin_dismissed_version';

const RELOAD_DELAY_MS = 250;

/** Brings the page's own update, or leads to where the installed application gets it. */
export async function installUpdate(info: AppVersionInfo) {
  dismissVersion(info);
  const { openExternal } = getDesktopBridge() ?? {};
  if (openExternal) return openExternal(settings.desktopDownloadUrl);
  if (isPackagedContext()) {
    window.open(settings.extensionUpdateUrl, '_blank', 'noopener,noreferrer');
    return;
  }
  try {
    await window.__TAVRIN_UPDATE_SW__?.(true);
  } catch {
    // The reload asks the server, too.
  }
  setTimeout(() => location.reload(), RELOAD_DELAY_MS);
}

/** This version is not offered again. */
export function dismissVersion({ version = '' }: AppVersionInfo) {
  try {
    writeText(DISMISSED_VERSION_KEY, version);
  } catch (error) {
    reportLocalFailure(error);
  }
}
