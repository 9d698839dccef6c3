import { type BoardItem, cardsById } from '../../records/card/boardItem';
import { normalizeTabList } from '../../records/card/boardTabs';
import {
  type BoardChange,
  commitBoardChange,
  type TabListKey,
} from '../../storage/board/commitBoardChange';
import { readStoredItems, type SetBoardItems } from '../../storage/board/storedItems';
import { parseOr, readText } from '../../storage/storedText';
import {
  applyBoardDiff,
  applyTabListChange,
  type BoardDiff,
  diffBoardItems,
  type TabListChanges,
} from './boardDiff';
import { type ArchiveBatch, revertArchiveBatch } from './revertArchiveBatch';

export const TABS_KEY = 'nefo-pasteboard-tabs';
export const ARCHIVED_TABS_KEY = 'nefo-pasteboard-archived-tabs';

/** The stored cards and tab lists. A change is recorded by comparing those from before and after it. */
export type BoardSnapshot = {
  items: readonly BoardItem[];
  partitions: Record<TabListKey, readonly string[]>;
};

export type FieldChangeEntry = {
  kind: 'field-change';
  changes: BoardDiff;
  partitions: TabListChanges;
  /**
   * Set for a change of the tabs. Undoing it also returns to `activeTab`, which was chosen at that
   * time.
   */
  operation?: 'partition';
  activeTab?: string;
  /** Neither the change nor its undo shows a message. */
  silent?: boolean;
  /** The text in the composer from which a new card was made. */
  sentText?: string;
};

/**
 * One step of undo or redo. It holds what has to be done to the board now, not what the user did
 * before.
 */
export type BoardUndoEntry = { timestamp: number; undoSequence?: number } & (
  | FieldChangeEntry
  | ({ kind: 'archive-items' } & ArchiveBatch)
  /** Deleted cards, which are put back. */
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

/**
 * Whether both hold the same cards and tabs. The stored texts may still differ, since another
 * window may have written the same board with new stamps.
 */
export function isSameBoard(left: BoardSnapshot, right: BoardSnapshot): boolean {
  return isEmptyChange(createBoardFieldChange(left, right));
}

export function isEmptyChange({
  changes,
  partitions,
}: Pick<FieldChangeEntry, 'changes' | 'partitions'>) {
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

/** Carries out one step of undo or redo. Returns false if the board could not be stored. */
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
      const here = cardsById(items);
      const gone = entry.items.filter(({ id }) => !here.has(String(id)));
      return [...gone.map((item) => ({ ...item, updatedAt: now })), ...items];
    },
  };
}

/**
 * A damaged board counts as empty here: any attempt to change it fails, and the user is told so
 * then.
 */
function readItems(): readonly BoardItem[] {
  try {
    return readStoredItems();
  } catch {
    return [];
  }
}

const readNames = (key: string) => normalizeTabList(parseOr<unknown>(readText(key), []));
