import { isRecord } from '../../src/utils/isRecord';

/** Reads a stored record. What is damaged counts as absent. */
export function readObject(text: string | null): Record<string, unknown> | null {
  try {
    const value = JSON.parse(text ?? 'null');
    return isRecord(value) ? value : null;
  } catch {
    return null;
  }
}
