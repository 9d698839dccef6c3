import { useEffect, useEffectEvent, useMemo, useRef, useState } from 'react';
import { useAsyncStickyState } from '../../hooks/useAsyncStickyState';
import { withoutCounting } from '../../hooks/useIsLatestUndo';
import {
  ARCHIVED_PARTITION_ID,
  isItemInArchive,
  pruneArchivedTabs,
} from '../../records/card/boardArchive';
import type { BoardItem } from '../../records/card/boardItem';
import { ALL_TAB_ID } from '../../records/card/boardTabs';
import { isItemInPartition } from '../../records/card/itemPartition';
import { toStoredEntry } from '../../records/read/readList';
import { commitBoardChange } from '../../storage/board/commitBoardChange';
import { useTabSync } from '../../storage/useTabSync';
import { BOARD_KEY } from '../../utils/boardSync';
import { isWriting } from '../../writing/caret';
import { useSharedChoice } from '../../writing/useSharedChoice';
import { arraysEqual } from '../view/normalizeBoardTabs';
import { ARCHIVED_TABS_KEY, readBoardSnapshot, TABS_KEY } from './boardHistory';
import { serializeBoardItems } from './serializeBoardItems';
import { stampCards } from './stampCards';
import { repairBoard, repairItems } from './tabRules';

/**
 * How long to wait before the board is repaired. A change of another window arrives key by key, and
 * until all of it is there, cards and tabs do not match.
 */
const SETTLE_MS = 200;

export type StoredBoardState = ReturnType<typeof useStoredBoard>;

/** The stored cards and tabs, which all windows share, and which tab is shown. */
export function useStoredBoard() {
  const [items, setItems] = useAsyncStickyState<readonly BoardItem[]>(NO_CARDS, BOARD_KEY, {
    serialize: serializeBoardItems,
    stamp: stampCards,
  });
  const [userTabs, setUserTabs] = useTabSync(TABS_KEY, true);
  const [archivedTabs] = useTabSync(ARCHIVED_TABS_KEY, true);
  // The archive has no composer, so it opens only where it was chosen: somebody may be about to write in another
  // window. A tab that was renamed meanwhile is followed, since its cards are in the new one.
  const [chosenTab, setActiveTab] = useSharedChoice<string>(
    ALL_TAB_ID,
    'nefo-pasteboard-active-tab',
    (chosen, next) =>
      next === ARCHIVED_PARTITION_ID ||
      (isWriting() && [ALL_TAB_ID, ARCHIVED_PARTITION_ID, ...userTabs].includes(chosen)),
  );
  /**
   * The part of the archive that is shown: null for all of it, the empty text for cards without a
   * tab.
   */
  const [archivedPartition, setArchivedPartition] = useState<string | null>(null);

  const visibleTabs = useMemo(() => {
    const used = pruneArchivedTabs(userTabs, items);
    // The shown tab stays after its last card was archived: the next one is mostly written there.
    return userTabs.filter((tab) => tab === chosenTab || used.includes(tab));
  }, [userTabs, items, chosenTab]);
  const isThere = [ALL_TAB_ID, ARCHIVED_PARTITION_ID, ...visibleTabs].includes(chosenTab);
  const lastShown = useRef<string>(null);
  useEffect(() => {
    if (isThere) lastShown.current = chosenTab;
  }, [isThere, chosenTab]);

  const showArchive = (partition: string | null) => {
    setArchivedPartition(partition);
    setActiveTab(ARCHIVED_PARTITION_ID);
  };

  const repair = useEffectEvent(() => {
    if (items.some(storesLongIcon)) {
      // `history` keeps the old time of the field that holds icon and title, so that a title that
      // was written on another device meanwhile wins.
      setItems((items) => items.map(dropLongIcon), { notifyError: false, history: true });
    }
    const { items: stored, partitions } = readBoardSnapshot();
    const tabs = { userTabs: partitions[TABS_KEY], archivedTabs: partitions[ARCHIVED_TABS_KEY] };
    const now = new Date().toISOString();
    const sound = repairBoard({ items: stored, ...tabs }, now);
    const isSound =
      sound.items === stored &&
      arraysEqual(sound.userTabs, tabs.userTabs) &&
      arraysEqual(sound.archivedTabs, tabs.archivedTabs);
    if (!isSound) {
      commitBoardChange({
        setItems,
        notifyError: false,
        updateItems: (items) => [...repairItems(items, sound.archivedTabs, now)],
        updatePartitions: (key) => [...sound[key === TABS_KEY ? 'userTabs' : 'archivedTabs']],
      });
    }

    const { archivedTabs } = sound;
    // A shown tab that another window archives must not take the user, who may be writing, into the archive.
    const isLeft = lastShown.current === chosenTab;
    if (archivedTabs.includes(chosenTab) && !isLeft) showArchive(chosenTab);
    else if (!isThere) setActiveTab(ALL_TAB_ID);
    const isUsed = (name: string) =>
      archivedTabs.includes(name) ||
      items.some((item) => isItemInPartition(item, name) && isItemInArchive(item, archivedTabs));
    if (archivedPartition && !isUsed(archivedPartition)) setArchivedPartition(null);
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: each of these changes may make a repair necessary.
  useEffect(() => {
    const timer = setTimeout(() => withoutCounting(repair), SETTLE_MS);
    return () => clearTimeout(timer);
  }, [items, userTabs, archivedTabs, chosenTab, archivedPartition]);

  return {
    items,
    setItems,
    userTabs,
    setUserTabs,
    visibleTabs,
    archivedTabs,
    activeTab: isThere ? chosenTab : ALL_TAB_ID,
    setActiveTab,
    isArchiveView: chosenTab === ARCHIVED_PARTITION_ID,
    archivedPartition,
    setArchivedPartition,
    showArchive,
  };
}

const NO_CARDS: never[] = [];

/**
 * Whether the card is stored with a very long icon, as older versions wrote them: each takes the
 * room of a hundred tasks. Reading a card already leaves such an icon out.
 */
function storesLongIcon(card: BoardItem): boolean {
  const { metadata } = toStoredEntry(card) as BoardItem;
  return metadata?.icon !== card.metadata?.icon;
}

const dropLongIcon = (card: BoardItem): BoardItem =>
  storesLongIcon(card) ? { ...card, metadata: { ...card.metadata, icon: '' } } : card;
