import type { StorageKey } from '../inspector/storageKeys';

const KEY_COLORS: { [Key in StorageKey]?: string } = {
  'nefo-trash-bin': 'bg-faint',
  'nefo-pasteboard': 'bg-accent',
  'nefo-tasks': 'bg-sky',
  'nefo-archived-tasks': 'bg-clay',
  'nefo-cancelled-tasks': 'bg-danger',
  'nefo-cycle': 'bg-purple-400',
  'nefo-neuro-menu-v5': 'bg-warning',
  'nefo-saved-layouts': 'bg-success',
  'nefo-recent-archive-searches': 'bg-cyan-500',
};

/** The colour of a key, in the list and in the bar above it. */
export const getKeyColor = (key: StorageKey) => KEY_COLORS[key] ?? 'bg-line-strong';
