import { isCycleDefault } from './cycle/cycleSettings';
import { isLegacyXpKey } from './experience';

/**
 * Whether a stored value holds something that the user has entered. Only then does the user have to
 * decide about it.
 */
export function hasMeaningfulLocalValue(key: string, value: unknown): boolean {
  if (isLegacyXpKey(key) || value == null) return false;
  if (key === 'nefo-cycle') return !isCycleDefault(value);
  if (typeof value === 'string') return value.trim() !== '';
  return typeof value !== 'object' || Object.keys(value).length > 0;
}
