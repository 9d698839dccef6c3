import { getDesktopBridge, isPackagedContext } from '../../bridge/pageHost';
import { settings } from '../../services/settings';
import { reportLocalFailure } from '../../storage/reportLocalFailure';
import { writeText } from '../../storage/storedText';
import type { AppVersionInfo } from './appVersionInfo';

declare global {
  interface Window {
    /** Activates the newest version, if a service worker caches the pages. */
    __TAVRIN_UPDATE_SW__?: (reload: boolean) => unknown;
  }
}

export const DISMISSED_VERSION_KEY = 'tavrin_dismissed_version';

const RELOAD_DELAY_MS = 250;

/** Updates the page or, for an installed application, opens the place to download it. */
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
    // The following reload asks the server anyway.
  }
  setTimeout(() => location.reload(), RELOAD_DELAY_MS);
}

/** Remembers that this version must not be offered again. */
export function dismissVersion({ version = '' }: AppVersionInfo) {
  try {
    writeText(DISMISSED_VERSION_KEY, version);
  } catch (error) {
    reportLocalFailure(error);
  }
}
