/*
 * Gives a function that turns stored texts into values by key. It keeps the last text of each key
 * with its value, so an unchanged text is not parsed again.
 */
import { SYNCED_STORAGE_KEYS, type SyncedStorageKey } from '../../storage/syncKeys';
import { letPageWork } from '../../utils/letPageWork';
import type { SyncedValues } from './buildMergePlan';
import { parseStoredJson } from './buildSyncPatch';
import { type SyncedTexts, textOf } from './readSynced';

export type TextParser = ReturnType<typeof createTextParser>;

/** Parses each text once for all steps of a pull, and never several long ones in a row. */
export function createTextParser() {
  const parsed = new Map<SyncedStorageKey, { text: string | null; value: unknown }>();

  return async (
    texts: SyncedTexts,
    keys: readonly SyncedStorageKey[] = SYNCED_STORAGE_KEYS,
  ): Promise<SyncedValues> => {
    const values: [SyncedStorageKey, unknown][] = [];
    for (const key of keys) {
      const text = textOf(texts, key);
      let known = parsed.get(key);
      // A key not met before has no entry, and undefined differs from null, so a missing text gets
      // its entry here as well.
      if (known?.text !== text) {
        known = { text, value: parseStoredJson(key, text) };
        parsed.set(key, known);
        if (text && text.length > LONG) await letPageWork();
      }
      // Keys without a value are left out of the result, not set to null.
      if (known?.value != null) values.push([key, known.value]);
    }
    return Object.fromEntries(values);
  };
}

const LONG = 100_000;
