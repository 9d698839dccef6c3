import { isCycleDefault } from './cycle/cycleSettings';
import { isLegacyXpKey } from './experience';

/** Whether a stored value holds anything of the user's, so that it is worth asking about. */
export function hasMeaningfulLocalValue(key: string, value: unknown): boolean {
  if (isLegacyXpKey(key) || value == null) return false;
  if (key === 'nefo-cycle') return !isCycleDefault(value);
  if (typeof value === 'string') return value.trim() !== '';
  return typeof value !== 'object' || Object.keys(value).length > 0;
}
