import { isStoragePath } from '../../records/card/isStoragePath';
import { parseReferenceUrl } from '../../records/reference/referenceLinks';
import { sanitizeExternalUrl } from '../../utils/urlUtils';

/**
 * Returns the address of a link in a card's text, or an empty text if it could run a script or read a
 * file.
 */
export function toSafeLink(address: string): string {
  return parseReferenceUrl(address) ? address : (sanitizeExternalUrl(address) ?? '');
}

/**
 * Returns the address of a picture in a text: one on the web, inside the text itself or in the user's
 * account. Others become an empty text.
 */
export function toSafeSource(address: string): string {
  return /^(?:https?:|data:image\/|blob:)/i.test(address) || isStoragePath(address) ? address : '';
}
