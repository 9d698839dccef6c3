import { settings } from '../../src/services/settings';

const { desktopDownloadUrl, publicOrigin } = settings;

/** Where the desktop application can be had. The setting leads to this site while nobody has made it. */
export const DESKTOP_DOWNLOAD =
  desktopDownloadUrl === `${publicOrigin}/download` ? undefined : desktopDownloadUrl;
