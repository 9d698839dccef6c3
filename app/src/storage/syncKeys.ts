/** How the values that two devices have under the same key become one. */
type MergeRule =
  /** Records, of which each comes from the device that changed it last. */
  | 'records'
  /** Records, of which each field comes from the device that changed it last. */
  | 'fields'
  /** Cards, which date their fields themselves. */
  | 'cards'
  /** Texts that are one choice: the list that was changed last wins. */
  | 'choice'
  /** A choice too, but if both lists were changed at the same time, the texts of both are kept. */
  | 'choiceOrUnion'
  /** Texts, of which those of both devices are kept. */
  | 'union'
  /** A single value: the one that was changed last wins. */
  | 'setting'
  /** A record with several settings: the one that was changed last wins as a whole. */
  | 'settings'
  /** The board's tabs, each with the time when it was added or removed. */
  | 'tabs'
  /** The times when records were deleted. */
  | 'deletions'
  /** The times when the values of the other keys were changed. */
  | 'times';

type SyncedKey = {
  merge: MergeRule;
  /** Under this heading, the user is told how many records a sync has changed. */
  countedAs?: 'board' | 'brainDump' | 'cycle' | 'energyMenu' | 'other';
  /** Holds what the user has made, as do all keys with `countedAs`. */
  isMade?: true;
  /** Pages store a default value under this key when they start. */
  isPrefilled?: true;
  /** The records may have long texts, which are not sent to a device that has them already. */
  isLong?: true;
};

const KEYS = {
  'nefo-board-recovery': { merge: 'cards', isLong: true },
  'nefo-tasks': { merge: 'fields', countedAs: 'brainDump', isLong: true },
  'nefo-archived-tasks': { merge: 'fields', countedAs: 'brainDump', isLong: true },
  'nefo-cancelled-tasks': { merge: 'fields', countedAs: 'brainDump', isLong: true },
  'nefo-pasteboard': { merge: 'cards', countedAs: 'board', isLong: true },
  'nefo-pasteboard-tabs': { merge: 'tabs', countedAs: 'board', isPrefilled: true },
  'nefo-pasteboard-archived-tabs': { merge: 'tabs', countedAs: 'board', isPrefilled: true },
  'nefo-cycle': { merge: 'settings', countedAs: 'cycle' },
  'nefo-saved-layouts': { merge: 'records', countedAs: 'other', isPrefilled: true },
  'nefo-recent-archive-searches': { merge: 'choice', countedAs: 'other' },
  'nefo-xp-multiplier': { merge: 'setting' },
  'nefo-brain-solo-mode': { merge: 'setting' },
  'nefo-brain-dump-page-names': { merge: 'settings', isMade: true },
  'nefo-show-reframer': { merge: 'setting' },
  'nefo-active-scheme-name': { merge: 'setting' },
  'nefo-reframer-thoughts-v7': { merge: 'records', countedAs: 'other', isPrefilled: true },
  'nefo-reframer-active-tags-v2': { merge: 'choiceOrUnion' },
  'nefo-neuro-menu-v5': { merge: 'fields', countedAs: 'energyMenu', isPrefilled: true },
  'nefo-layout': { merge: 'records', isMade: true, isPrefilled: true },
  'nefo-deleted-presets': { merge: 'union' },
  'nefo-sync-meta': { merge: 'times' },
  'nefo-deleted-ids': { merge: 'deletions' },
} satisfies Record<string, SyncedKey>;

export type SyncedStorageKey = keyof typeof KEYS;

/**
 * All that an account carries to every device. A new key is entered here only, unless assistants are to read
 * it, too (`mcp/snapshot-keys.ts`). Anything but a free text, any number or a yes or no also needs a reader in
 * `records/read/readStored.ts`.
 */
export const SYNCED_KEYS: Readonly<Record<SyncedStorageKey, SyncedKey>> = KEYS;

/** The sync engine keeps its lists of texts in this order. */
export const SYNCED_STORAGE_KEYS = Object.keys(KEYS) as readonly SyncedStorageKey[];

export const isSyncedKey = (key: string | null): key is SyncedStorageKey =>
  SYNCED_STORAGE_KEYS.includes(key as SyncedStorageKey);

export const findKeysMergedAs = (...rules: readonly MergeRule[]): readonly SyncedStorageKey[] =>
  SYNCED_STORAGE_KEYS.filter((key) => rules.includes(SYNCED_KEYS[key].merge));
