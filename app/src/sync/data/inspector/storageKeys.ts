import { TRASH_KEY } from '../../../storage/trash';
import { BOARD_KEY } from '../../../utils/boardSync';
import type { InspectedEntry } from './parseInspectedValue';

/** What takes most of the room, under the names that users know. */
export const STORAGE_KEY_LABELS = {
  [TRASH_KEY]: 'data.keys.trash',
  [BOARD_KEY]: 'data.keys.pasteboard',
  'nefo-tasks': 'data.keys.tasks',
  'nefo-archived-tasks': 'data.keys.archivedTasks',
  'nefo-cancelled-tasks': 'data.keys.cancelledTasks',
  'nefo-cycle': 'data.keys.cycle',
  'nefo-neuro-menu-v5': 'data.keys.neuroMenu',
  'nefo-saved-layouts': 'data.keys.layouts',
  'nefo-recent-archive-searches': 'data.keys.searches',
} as const;

export type StorageKey = keyof typeof STORAGE_KEY_LABELS;

export type InspectedKey = {
  key: StorageKey;
  size: number;
  /** Read only while the key is open. */
  entries: InspectedEntry[] | null;
};

export const INSPECTED_KEYS = Object.keys(STORAGE_KEY_LABELS) as StorageKey[];
