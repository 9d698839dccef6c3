/** The stored data that assistants and other programs can read as one snapshot. */
export const SNAPSHOT_KEYS = [
  'nefo-tasks',
  'nefo-archived-tasks',
  'nefo-cancelled-tasks',
  'nefo-pasteboard',
  'nefo-cycle',
  'nefo-saved-layouts',
  'nefo-recent-archive-searches',
  'nefo-reframer-thoughts-v7',
  'nefo-reframer-active-tags-v2',
  'nefo-neuro-menu-v5',
  'nefo-xp',
  'nefo-xp-multiplier',
  'nefo-deleted-ids',
  'nefo-trash-bin',
];
