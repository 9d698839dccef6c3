/*
 * Turns the stored texts of the synced keys into values. A map that lives as long as the parser
 * holds the last text and value of each key, so calls with an unchanged text share one object, and
 * a change made to it would show up in later answers.
 */
import { SYNCED_STORAGE_KEYS, type SyncedStorageKey } from '../../storage/syncKeys';
import { parseStoredJson } from '../known/buildSyncPatch';
import { type SyncedTexts, textOf } from '../known/readSynced';
import type { SyncedValues } from '../merge/buildMergePlan';

export type TextParser = ReturnType<typeof createTextParser>;

/** Parses each text once for all steps of a pull. Missing and damaged ones are left out. */
export function createTextParser() {
  const parsed = new Map<SyncedStorageKey, { text: string | null; value: unknown }>();

  return (
    texts: SyncedTexts,
    keys: readonly SyncedStorageKey[] = SYNCED_STORAGE_KEYS,
  ): SyncedValues => {
    const values = keys.map((key) => [key, parse(key, textOf(texts, key))] as const);
    return Object.fromEntries(values.filter(([, value]) => value !== null));
  };

  function parse(key: SyncedStorageKey, text: string | null): unknown {
    const known = parsed.get(key);
    // Before the first parse the left side is undefined, which differs from a missing text's null,
    // so null is parsed once too.
    if (known?.text === text) return known.value;
    const value = parseStoredJson(key, text);
    parsed.set(key, { text, value });
    return value;
  }
}
