import { stringifyEntry } from '../../records/stringifyList';
import { isRecord } from '../../utils/isRecord';

/** The same text on every device, in whatever order it wrote an object's members. */
export function canonicalJson(value: unknown): string {
  try {
    return write(value);
  } catch (error) {
    return stringifyDeep(value, error);
  }
}

/** The longer text comes last, as it has more to lose. */
export function compareTexts(left: string, right: string): number {
  return left.length - right.length || Number(left > right) - Number(left < right);
}

/** Whether both values have the same canonical text, found out without writing these texts. */
export function isSameValue(left: unknown, right: unknown): boolean {
  try {
    return isEqual(left, right);
  } catch (error) {
    return stringifyDeep(left, error) === stringifyDeep(right, error);
  }
}

function write(value: unknown): string {
  if (Array.isArray(value)) return `[${value.map(write)}]`;
  if (!isRecord(value)) return JSON.stringify(value) ?? 'null';
  const names = Object.keys(value).filter((name) => value[name] !== undefined);
  return `{${names.sort().map((name) => `${JSON.stringify(name)}:${write(value[name])}`)}}`;
}

function isEqual(left: unknown, right: unknown): boolean {
  if (left === right) return true;
  if (!left || !right || typeof left !== 'object' || typeof right !== 'object') return false;
  if (Array.isArray(left)) {
    const isList = Array.isArray(right) && left.length === right.length;
    return isList && left.every((entry, index) => isEqual(entry, right[index]));
  }
  if (!isRecord(left) || !isRecord(right)) return false;
  let count = 0;
  for (const name in left) {
    const value = left[name];
    if (value === undefined) continue;
    const isSame =
      value === right[name] || (Object.hasOwn(right, name) && isEqual(value, right[name]));
    if (!isSame) return false;
    count++;
  }
  for (const name in right) if (right[name] !== undefined) count--;
  return count === 0;
}

/** A damaged record may be nested so deeply that the browser runs out of stack. */
function stringifyDeep(value: unknown, error: unknown): string {
  if (error instanceof RangeError) return stringifyEntry(value);
  throw error;
}
