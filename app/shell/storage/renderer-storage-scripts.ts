/**
 * Scripts by which the shell reads and writes page storage. While such a script runs, no other code
 * runs in the page, so nothing changes between a comparison and the write that follows it.
 */

import { putText } from '../../src/utils/putText';
import { applyChange, findChange, type TextChange } from './text-change';

/** One key of a batch. Either all keys of a batch are written, or none. */
export type StorageBatchWrite = { key: string; expectedValue: unknown; value: unknown };

/** A stored text that the page and the shell both remember, and the number by which they identify it. */
export type KnownText = { version: number; text: string };

/**
 * Answers the stored text of each key, or null. If the page remembers the text that the shell has,
 * it answers only the difference, since a long list takes its time on the way.
 */
export const buildRendererStorageReadScript = (
  keys: readonly string[],
  version: number,
  known: readonly (number | undefined)[],
) => buildScript({ version, reads: keys.map((key, index) => ({ key, known: known[index] })) });

/** Changes a text that both sides remember. Answers false if something else is stored by now. */
export const buildRendererStorageChangeScript = (
  key: string,
  version: number,
  known: number,
  change: TextChange,
) => buildScript({ version, change: { key, known, ...change } });

/** Writes a value. Throws `storage_conflict` if an expected value is given and another one is stored. */
export const buildRendererStorageWriteScript = (
  key: string,
  value: unknown,
  options: { expectedValue?: unknown } = {},
) => {
  // JSON leaves out members that are undefined, and with this one the comparison.
  const expected = 'expectedValue' in options && { expectedValue: options.expectedValue ?? null };
  return buildScript({ write: { key, value: value ?? null, ...expected } });
};

export const buildRendererStorageBatchWriteScript = (writes: readonly StorageBatchWrite[]) =>
  buildScript({ batch: writes });

/** Undoes a batch that was interrupted. All other scripts begin with the same. */
export const buildRendererStorageRecoveryScript = () => buildScript({});

/** Writes the job as a JSON text within a string literal, so that no text from outside can become code. */
const buildScript = (job: Job) =>
  `(${runJob})(JSON.parse(${JSON.stringify(JSON.stringify(job))}), ${[findChange, applyChange, putText]})`;

type Job = {
  /** The number of the texts that both sides remember after this job. */
  version?: number;
  reads?: readonly { key: string; known?: number }[];
  change?: TextChange & { key: string; known: number };
  write?: { key: string; value: unknown; expectedValue?: unknown };
  batch?: readonly StorageBatchWrite[];
};

type Change = { key: string; oldValue: string | null; newValue: string | null };
type JournalEntry = Change & { newValue: string };

/** Only the text of this function gets into the page, so it refers to nothing outside of itself. */
function runJob(
  { version = 0, reads, change, write, batch }: Job,
  find: typeof findChange,
  apply: typeof applyChange,
  put: typeof putText,
) {
  const JOURNAL_KEY = 'nefo-desktop-storage-transaction-v1';
  const BATCH_KEYS = ['nefo-tasks', 'nefo-archived-tasks', 'nefo-deleted-ids'];

  recover();
  if (write) writeOne(write);
  if (batch) writeAll(batch);
  return change ? changeOne(change) : reads?.map(readOne);

  function readOne({ key, known }: NonNullable<Job['reads']>[number]) {
    const texts = getKnownTexts();
    const before = texts.get(key);
    const text = localStorage.getItem(key);
    if (text === null) return null;
    texts.set(key, { version, text });
    return before && before.version === known ? find(before.text, text) : text;
  }

  function changeOne({ key, known, ...change }: NonNullable<Job['change']>): boolean {
    const texts = getKnownTexts();
    const before = texts.get(key);
    if (before?.version !== known || localStorage.getItem(key) !== before.text) return false;
    store(key, apply(before.text, change));
    // Read again, since the browser passes on storage's own copy of a long text, but has to copy
    // any other one.
    const text = localStorage.getItem(key) ?? '';
    texts.set(key, { version, text });
    announce({ key, oldValue: before.text, newValue: text });
    return true;
  }

  function getKnownTexts(): Map<string, KnownText> {
    const place = Symbol.for('tavrin-known-texts');
    const holder = window as unknown as Record<symbol, Map<string, KnownText>>;
    holder[place] ??= new Map();
    return holder[place];
  }

  function writeOne({ key, value, ...expected }: NonNullable<Job['write']>) {
    const oldValue = localStorage.getItem(key);
    if ('expectedValue' in expected) compare(oldValue, expected.expectedValue);
    const newValue = JSON.stringify(value);
    store(key, newValue);
    announce({ key, oldValue, newValue });
  }

  function writeAll(writes: readonly StorageBatchWrite[]) {
    const keys = new Set(writes.map(({ key }) => key));
    const isComplete = (write: object) => 'expectedValue' in write && 'value' in write;
    const isValid = keys.size === writes.length && writes.every(isComplete);
    if (!isValid || !keys.size || ![...keys].every((key) => BATCH_KEYS.includes(key))) {
      throw new Error('invalid_storage_batch');
    }
    const entries = writes.map(({ key, expectedValue, value }) => {
      const oldValue = localStorage.getItem(key);
      compare(oldValue, expectedValue);
      return { key, oldValue, newValue: JSON.stringify(value) };
    });
    put(localStorage, JOURNAL_KEY, JSON.stringify(entries));
    try {
      for (const { key, newValue } of entries) store(key, newValue);
      localStorage.removeItem(JOURNAL_KEY);
    } catch (error) {
      try {
        recover();
      } catch {
        // The journal stays, so the next script tries again.
      }
      throw error;
    }
    // Listeners are told only now, so that the first one already finds all new texts.
    entries.forEach(announce);
  }

  function recover() {
    const journal = localStorage.getItem(JOURNAL_KEY);
    if (journal === null) return;
    const entries: unknown = JSON.parse(journal);
    if (!Array.isArray(entries) || !entries.every(isJournalEntry)) {
      throw new Error('storage_recovery_invalid');
    }
    const restored = entries.reverse().map(({ key, oldValue, newValue }) => {
      const text = localStorage.getItem(key);
      // Somebody has changed this value after the interruption.
      if (text !== oldValue && text !== newValue) throw new Error('storage_recovery_conflict');
      return { key, oldValue: text, newValue: oldValue };
    });
    for (const { key, newValue } of restored) store(key, newValue);
    localStorage.removeItem(JOURNAL_KEY);
    restored.forEach(announce);
  }

  function isJournalEntry(entry: Partial<JournalEntry> | null): entry is JournalEntry {
    const { key = '', oldValue, newValue } = entry ?? {};
    const isOld = oldValue === null || typeof oldValue === 'string';
    return BATCH_KEYS.includes(key) && isOld && typeof newValue === 'string';
  }

  /** Throws unless the expected value is stored. A missing key counts as an empty list or record. */
  function compare(text: string | null, expectedValue: unknown) {
    const stored = text || (Array.isArray(expectedValue) ? '[]' : '{}');
    const expected = JSON.stringify(expectedValue);
    if (stored !== expected && JSON.stringify(JSON.parse(stored)) !== expected) {
      throw new Error('storage_conflict');
    }
  }

  function store(key: string, text: string | null) {
    if (text === null) localStorage.removeItem(key);
    else put(localStorage, key, text);
  }

  /** Tells this window of a change, since the browser tells only the others. */
  function announce({ key, oldValue, newValue }: Change) {
    if (oldValue === newValue) return;
    const change = { key, oldValue, newValue, storageArea: localStorage };
    window.dispatchEvent(new StorageEvent('local-storage', change));
  }
}
