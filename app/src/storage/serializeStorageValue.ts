import { stringifyList } from '../records/stringifyList';
import { isJson } from '../utils/isJson';
import { LANGUAGE_KEY, normalizeLanguageTag } from '../utils/language';

/** The text to store for a value from a backup, whose texts may be JSON already. */
export function serializeStorageValue(key: string, value: unknown): string {
  if (key === LANGUAGE_KEY) return normalizeLanguageTag(value);
  return typeof value === 'string' && isJson(value) ? value : stringifyList(value);
}
