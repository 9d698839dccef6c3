import { settings } from './settings';

/** The address of another page. A page from a file or an extension must use the public site. */
export function getWebUrl(path: string): string {
  return location.protocol.startsWith('http') ? path : settings.publicOrigin + path;
}
