import { settings } from '../../src/services/settings';

const { desktopDownloadUrl, publicOrigin } = settings;

/** Where to download the desktop application. While there is none, the setting names this very page. */
export const DESKTOP_DOWNLOAD =
  desktopDownloadUrl === `${publicOrigin}/download` ? undefined : desktopDownloadUrl;
