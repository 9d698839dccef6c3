import { ARCHIVED_PARTITION_ID, isItemArchived } from '../../records/card/boardArchive';
import type { BoardItem, BoardItemId } from '../../records/card/boardItem';
import { type BoardViewEntry, readBoardViewEntry } from './boardViewEntry';

export type BoardFilterMode = 'all' | 'text' | 'image' | 'video' | 'music' | 'checklist';

/** The choice of cards to show. */
export type BoardView = {
  archivedTabs: readonly string[];
  /** A tab, the id of the tab with all cards, or that of the archive. */
  activeTab: string;
  allTabId: string;
  /** In the archive: one former tab, or null for all of it. */
  archivedPartition: string | null;
  filterMode: BoardFilterMode;
  searchQuery: string;
  /** When the search or the kind was chosen. Cards that were added later are shown in any case. */
  chosenSince?: number;
  /** Cards that somebody is writing in. They stay, whatever is searched for and however long the list. */
  writtenIds: ReadonlySet<BoardItemId | undefined>;
  /** Cards that were written in since `chosenSince`. They stay, too, though they may no longer fit. */
  touchedIds?: ReadonlySet<BoardItemId | undefined>;
};

export function selectBoardItems(items: readonly BoardItem[], view: BoardView): BoardItem[] {
  const isInPlace = readPlace(view);
  const isOfKind = KINDS[view.filterMode];
  const { chosenSince = Number.POSITIVE_INFINITY, touchedIds = view.writtenIds } = view;
  const query = view.searchQuery.toLowerCase();
  return items.filter((item) => {
    const entry = readBoardViewEntry(item);
    if (!isInPlace(entry)) return false;
    if (touchedIds.has(item.id) || entry.sortTime > chosenSince) return true;
    return (
      (!isOfKind || isOfKind(entry)) &&
      (!query.trim() || entry.texts.some((text) => text.includes(query)))
    );
  });
}

type Choice = (entry: BoardViewEntry) => boolean;

function readPlace(view: BoardView): Choice {
  const { activeTab, allTabId, archivedPartition, writtenIds } = view;
  const archived = new Set(view.archivedTabs);
  const isInArchive: Choice = ({ item, tabKey = '' }) =>
    isItemArchived(item) || archived.has(tabKey);
  if (activeTab === allTabId) {
    // Another window may archive the tab of a card that somebody is writing in.
    return (entry) =>
      !isInArchive(entry) || (writtenIds.has(entry.item.id) && !isItemArchived(entry.item));
  }
  if (activeTab !== ARCHIVED_PARTITION_ID) {
    return ({ item, tabKey }) => tabKey === activeTab && !isItemArchived(item);
  }
  return (entry) =>
    isInArchive(entry) &&
    (archivedPartition === null || archivedPartition === (entry.tabKey ?? ''));
}

const KINDS: Partial<Record<BoardFilterMode, Choice>> = {
  text: ({ isText, isLink }) => isText && !isLink,
  image: ({ isText, item }) =>
    !isText || !!item.thoughts?.some(({ images }) => images?.some(({ src }) => src)),
  video: ({ videoInfo }) => videoInfo !== null,
  music: ({ isMusic }) => isMusic,
  checklist: ({ hasChecklist }) => hasChecklist,
};

/** Pinned cards first, then the newest. */
export function comparePinnedFirst(left: BoardItem, right: BoardItem): number {
  return (
    Number(right.pinned ?? false) - Number(left.pinned ?? false) ||
    readBoardViewEntry(right).sortTime - readBoardViewEntry(left).sortTime
  );
}

/**
 * The same seed gives the same order, also when cards come and go. Cards that were added after the
 * shuffle come first, as in the usual order.
 */
export function shuffleBoardItems(
  items: readonly BoardItem[],
  seed: number,
  shuffledAt = Number.POSITIVE_INFINITY,
): BoardItem[] {
  const getPlace = (item: BoardItem) => {
    const { sortTime } = readBoardViewEntry(item);
    return sortTime > shuffledAt ? -sortTime : seededRandom(item.id, seed);
  };
  return items
    .map((item) => ({ item, place: getPlace(item) }))
    .sort((left, right) => left.place - right.place)
    .map(({ item }) => item);
}

/** A number from 0 to 1 that only the value and the seed decide. */
export function seededRandom(value: BoardItemId, seed: number): number {
  const number = Number(value);
  const wave = Math.sin((Number.isFinite(number) ? number : hash(String(value))) * seed) * 10_000;
  return wave - Math.floor(wave);
}

/** FNV-1a, which spreads similar texts. */
function hash(text: string): number {
  let hash = 2_166_136_261;
  for (const character of text) hash = Math.imul(hash ^ character.charCodeAt(0), 16_777_619) >>> 0;
  return hash;
}
