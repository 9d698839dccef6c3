import { isRecord } from '../../src/utils/isRecord';

/** Reads a stored object. Null if it is missing or damaged. */
export function readObject(text: string | null): Record<string, unknown> | null {
  try {
    const value = JSON.parse(text ?? 'null');
    return isRecord(value) ? value : null;
  } catch {
    return null;
  }
}
