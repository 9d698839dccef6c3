import type { TFunction } from 'i18next';
import {
  DAMAGED,
  type DamagedKey,
  isDamagedKey,
  listDamagedKeys,
} from '../../../storage/mendTexts';
import { TRASH_KEY } from '../../../storage/trash';
import { BOARD_KEY } from '../../../utils/boardSync';
import type { InspectedEntry } from './parseInspectedValue';

/** The keys that take most of the room, with the names that users know. */
const STORAGE_KEY_LABELS = {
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

/** A key with a label, or one that holds a damaged text, which users may still want to read or delete. */
export type StorageKey = keyof typeof STORAGE_KEY_LABELS | DamagedKey;

export type InspectedKey = {
  key: StorageKey;
  size: number;
  /** Read only while the key is open. */
  entries: InspectedEntry[] | null;
};

export const listInspectedKeys = (): StorageKey[] => [
  ...(Object.keys(STORAGE_KEY_LABELS) as (keyof typeof STORAGE_KEY_LABELS)[]),
  ...listDamagedKeys(),
];

export function getKeyLabel(key: string, t: TFunction): string {
  if (isDamagedKey(key)) {
    return t('data.keys.damaged', { name: getKeyLabel(key.slice(DAMAGED.length), t) });
  }
  const name = STORAGE_KEY_LABELS[key as keyof typeof STORAGE_KEY_LABELS];
  return name ? t(name) : key.replace(/^nefo-/, '');
}
