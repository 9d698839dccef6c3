/** What an account carries to every device. */
export const SYNCED_STORAGE_KEYS = [
  'nefo-board-recovery',
  'nefo-tasks',
  'nefo-archived-tasks',
  'nefo-cancelled-tasks',
  'nefo-pasteboard',
  'nefo-pasteboard-tabs',
  'nefo-pasteboard-archived-tabs',
  'nefo-cycle',
  'nefo-saved-layouts',
  'nefo-recent-archive-searches',
  'nefo-xp-multiplier',
  'nefo-brain-solo-mode',
  'nefo-brain-dump-page-names',
  'nefo-show-reframer',
  'nefo-active-scheme-name',
  'nefo-reframer-thoughts-v7',
  'nefo-reframer-active-tags-v2',
  'nefo-neuro-menu-v5',
  'nefo-layout',
  'nefo-deleted-presets',
  'nefo-sync-meta',
  'nefo-deleted-ids',
] as const;

export type SyncedStorageKey = (typeof SYNCED_STORAGE_KEYS)[number];

export const isSyncedKey = (key: string | null): key is SyncedStorageKey =>
  SYNCED_STORAGE_KEYS.some((synced) => synced === key);

/** Lists, merged record by record, or as a set where they hold bare texts. */
export const ITEM_MERGED_SYNC_KEYS = [
  'nefo-board-recovery',
  'nefo-tasks',
  'nefo-archived-tasks',
  'nefo-cancelled-tasks',
  'nefo-pasteboard',
  'nefo-saved-layouts',
  'nefo-recent-archive-searches',
  'nefo-reframer-thoughts-v7',
  'nefo-deleted-presets',
  'nefo-layout',
  'nefo-neuro-menu-v5',
] as const satisfies SyncedStorageKey[];

/** Lists of texts, merged as a set. */
export const UNION_MERGED_SYNC_KEYS = [
  'nefo-deleted-presets',
  'nefo-reframer-active-tags-v2',
] as const satisfies SyncedStorageKey[];

/** Values with a rule of their own. */
export const CUSTOM_MERGED_SYNC_KEYS = [
  'nefo-cycle',
  'nefo-deleted-ids',
  'nefo-pasteboard-tabs',
  'nefo-pasteboard-archived-tabs',
  'nefo-brain-dump-page-names',
] as const satisfies SyncedStorageKey[];

/** Single settings: the later change wins. */
export const SCALAR_SYNC_KEYS = [
  'nefo-xp-multiplier',
  'nefo-brain-solo-mode',
  'nefo-show-reframer',
  'nefo-active-scheme-name',
] as const satisfies SyncedStorageKey[];

/** The content whose changes a pull counts for the user. */
export const COUNTED_SYNC_KEYS = [
  'nefo-tasks',
  'nefo-archived-tasks',
  'nefo-cancelled-tasks',
  'nefo-recent-archive-searches',
  'nefo-pasteboard',
  'nefo-pasteboard-tabs',
  'nefo-pasteboard-archived-tabs',
  'nefo-saved-layouts',
  'nefo-reframer-thoughts-v7',
  'nefo-cycle',
  'nefo-neuro-menu-v5',
] as const satisfies SyncedStorageKey[];
