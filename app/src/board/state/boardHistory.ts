import type { BoardItem } from '../../records/card/boardItem';
import { normalizeTabList } from '../../records/card/boardTabs';
import {
  type BoardChange,
  commitBoardChange,
  type TabListKey,
} from '../../storage/board/commitBoardChange';
import { readStoredItems, type SetBoardItems } from '../../storage/board/storedItems';
import { parseOr, readText } from '../../storage/storedText';
import { type ArchiveBatch, revertArchiveBatch } from '../revertArchiveBatch';
import {
  applyBoardDiff,
  applyTabListChange,
  type BoardDiff,
  diffBoardItems,
  type TabListChanges,
} from './boardDiff';

export const TABS_KEY = 'nefo-pasteboard-tabs';
export const ARCHIVED_TABS_KEY = 'nefo-pasteboard-archived-tabs';

/** The board as it is stored: what a change is compared with, before and after. */
export type BoardSnapshot = {
  items: readonly BoardItem[];
  partitions: Record<TabListKey, readonly string[]>;
};

export type FieldChangeEntry = {
  kind: 'field-change';
  changes: BoardDiff;
  partitions: TabListChanges;
  /** A change of the tabs, after which the then chosen one is to be shown again. */
  operation?: 'partition';
  activeTab?: string;
  /** Goes without a message. */
  silent?: boolean;
};

/** Says what applying it does: taking a change back, or making it again. */
export type BoardUndoEntry = { timestamp: number; undoSequence?: number } & (
  | FieldChangeEntry
  | ({ kind: 'archive-items' } & ArchiveBatch)
  /** Cards that were deleted. */
  | { kind?: undefined; items: readonly BoardItem[] }
);

export function readBoardSnapshot(): BoardSnapshot {
  return {
    items: readItems(),
    partitions: {
      [TABS_KEY]: readNames(TABS_KEY),
      [ARCHIVED_TABS_KEY]: readNames(ARCHIVED_TABS_KEY),
    },
  };
}

/** Whether the same cards and tabs are there. Their text may still differ: other windows write it anew. */
export function isSameBoard(left: BoardSnapshot, right: BoardSnapshot): boolean {
  const { changes, partitions } = createBoardFieldChange(left, right);
  return !changes.length && !Object.keys(partitions).length;
}

export function createBoardFieldChange(from: BoardSnapshot, to: BoardSnapshot) {
  const partitions: TabListChanges = {};
  for (const key of [TABS_KEY, ARCHIVED_TABS_KEY] as const) {
    const [before, after] = [from.partitions[key], to.partitions[key]];
    if (JSON.stringify(before) !== JSON.stringify(after)) partitions[key] = { before, after };
  }
  const changes = diffBoardItems(from.items, to.items);
  return { kind: 'field-change', changes, partitions, timestamp: Date.now() } as const;
}

/** Answers whether it could be stored. */
export function applyHistoryEntry(entry: BoardUndoEntry, setItems: SetBoardItems): boolean {
  const now = new Date().toISOString();
  if (entry.kind === 'archive-items') {
    return setItems((items) => revertArchiveBatch(items, entry, now), { history: true });
  }
  return commitBoardChange({ setItems, ...readChange(entry, now) }).ok;
}

function readChange(
  entry: Exclude<BoardUndoEntry, { kind: 'archive-items' }>,
  now: string,
): Omit<BoardChange, 'setItems'> {
  if (entry.kind) {
    const { changes, partitions } = entry;
    return {
      history: true,
      updateItems: (items) => applyBoardDiff(items, changes, now),
      updatePartitions: (key, names, items) => applyTabListChange(names, key, partitions, items),
    };
  }
  return {
    updateItems(items) {
      const here = new Set(items.map(({ id }) => String(id)));
      const gone = entry.items.filter(({ id }) => !here.has(String(id)));
      return [...gone.map((item) => ({ ...item, updatedAt: now })), ...items];
    },
  };
}

/** A damaged board refuses every change by itself, and says so. */
function readItems(): readonly BoardItem[] {
  try {
    return readStoredItems();
  } catch {
    return [];
  }
}

const readNames = (key: string) => normalizeTabList(parseOr<unknown>(readText(key), []));
