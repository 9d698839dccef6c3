import { isStoragePath } from '../../records/card/isStoragePath';
import { parseReferenceUrl } from '../../records/reference/referenceLinks';
import { sanitizeExternalUrl } from '../../utils/urlUtils';

/** The address of a link in a card's text, or nothing where it could run or read something. */
export function toSafeLink(address: string): string {
  return parseReferenceUrl(address) ? address : (sanitizeExternalUrl(address) ?? '');
}

/** The source of a picture in a text, which may also lie in the text itself or in the account. */
export function toSafeSource(address: string): string {
  return /^(?:https?:|data:image\/|blob:)/i.test(address) || isStoragePath(address) ? address : '';
}
