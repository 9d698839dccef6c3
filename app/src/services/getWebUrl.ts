import { settings } from './settings';

/** Finds another page of the site, which a page from a file or an extension does not have beside it. */
export function getWebUrl(path: string): string {
  return location.protocol.startsWith('http') ? path : settings.publicOrigin + path;
}
