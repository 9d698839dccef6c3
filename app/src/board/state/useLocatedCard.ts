import { type RefObject, useEffect, useEffectEvent, useState } from 'react';
import { useStableFunctions } from '../../hooks/useStableFunctions';
import { isItemInArchive } from '../../records/card/boardArchive';
import type { BoardItem, BoardItemId } from '../../records/card/boardItem';
import { ALL_TAB_ID } from '../../records/card/boardTabs';
import { getItemPartition } from '../../records/card/itemPartition';
import { getBoardIdFromLocation } from '../../records/reference/referenceLinks';
import { buildBoardPermalink } from '../../records/reference/tavrin-permalinks';
import { idEquals } from '../../utils/taskIdentity';
import { drawUpTo } from './drawUpTo';
import { scrollToCard } from './scrollToCard';
import type { BoardViewState } from './useBoardView';
import type { StoredBoardState } from './useStoredBoard';

type LocatedCardOptions = {
  board: StoredBoardState;
  view: BoardViewState;
  surfaceRef: RefObject<HTMLElement | null>;
  /** The only card of a preview, which ignores the page's address; null on the board itself. */
  previewItemId: BoardItemId | null;
};

/** The list has to stay unchanged for this long before it scrolls to a card. */
const SETTLE_MS = 180;

/**
 * Finds the card that is shown alone on the board, and scrolls to a card that a link or another
 * module asks for.
 */
export function useLocatedCard({ board, view, surfaceRef, previewItemId }: LocatedCardOptions) {
  const { items, archivedTabs } = board;
  const { visibleItems } = view;
  const isPreview = previewItemId !== null;
  const [openedId, openCard] = useState<BoardItemId | null>(() => getBoardIdFromLocation(location));
  const [soughtId, seek] = useState(() =>
    isPreview ? null : new URLSearchParams(location.search).get('focus'),
  );
  const detailId = previewItemId ?? openedId;
  const find = (id: BoardItemId | null) => items.find((item) => idEquals(item.id, id)) ?? null;
  const detailItem = detailId === null ? null : find(detailId);
  const isSoughtHere = soughtId !== null && find(soughtId) !== null;

  const leaveCard = () => {
    if (/^\/board\/./.test(location.pathname)) {
      history.pushState(null, '', `/board${location.search}`);
    }
    openCard(null);
  };
  const showAmongOthers = (item: BoardItem) => {
    const partition = getItemPartition(item);
    if (isItemInArchive(item, archivedTabs)) board.showArchive(partition ?? '');
    else board.setActiveTab(partition ?? ALL_TAB_ID);
  };

  const focusCard = (id: BoardItemId | null) => {
    const card = surfaceRef.current?.querySelector<HTMLElement>(
      `#${CSS.escape(`board-item-${id}`)}`,
    );
    // The board also goes back to a card whose text could not be stored, and what the user types then
    // belongs into a text.
    const field = ':scope[data-board-editing] [data-board-mention]';
    (card?.querySelector<HTMLElement>(field) ?? card)?.focus({ preventScroll: true });
    return card;
  };

  const locate = useEffectEvent((event: WindowEventMap['board:locate']) => {
    const { id } = event.detail;
    // A board that lies under a dialog or a maximized module does not answer, since the user would
    // not see the card.
    if (!find(id) || surfaceRef.current?.closest('[inert]')) return;
    event.preventDefault();
    focusCard(id);
    seek(id);
  });
  useEffect(() => {
    if (isPreview) return;
    const followAddress = () => openCard(getBoardIdFromLocation(location));
    const hear = (event: WindowEventMap['board:locate']) => locate(event);
    window.addEventListener('popstate', followAddress);
    window.addEventListener('board:locate', hear);
    return () => {
      window.removeEventListener('popstate', followAddress);
      window.removeEventListener('board:locate', hear);
    };
  }, [isPreview]);

  const prepare = useEffectEvent(() => {
    const item = find(soughtId);
    if (!item) return;
    if (openedId !== null) leaveCard();
    showAmongOthers(item);
    view.showAll();
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: the view is prepared once for each card, as soon as the card exists.
  useEffect(() => {
    if (isSoughtHere) prepare();
  }, [isSoughtHere, soughtId]);

  const reveal = useEffectEvent(() => {
    drawUpTo(soughtId, view);
    const card = focusCard(soughtId);
    if (!card) return;
    scrollToCard(card, { block: 'center' });
    card.animate(FLASH, FLASH_MS);
    seek(null);
    const address = new URL(location.href);
    address.searchParams.delete('focus');
    if (address.href !== location.href) history.replaceState(history.state, '', address);
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: each change of the list may bring the card, and starts the wait again.
  useEffect(() => {
    if (!isSoughtHere) return;
    // The card may be in the list but not drawn yet. Then the next look finds it.
    const timer = setInterval(() => reveal(), SETTLE_MS);
    return () => clearInterval(timer);
  }, [isSoughtHere, soughtId, visibleItems]);

  const functions = useStableFunctions({
    onOpenDetail(id: BoardItemId) {
      // A page that was opened from a file can't have an address for each card.
      if (/^https?:/.test(location.protocol)) location.assign(buildBoardPermalink(id));
      else openCard(id);
    },
    leaveDetail() {
      leaveCard();
      if (detailItem) showAmongOthers(detailItem);
    },
    onOpenPartition(name: string) {
      leaveCard();
      board.setActiveTab(name);
      view.showAll();
    },
    /** An empty name means no tab: cards without one in the archive, else all cards. */
    onSwitchTab(name: string) {
      if (board.isArchiveView) return board.setArchivedPartition(name);
      if (detailId !== null) leaveCard();
      board.setActiveTab(name || ALL_TAB_ID);
    },
  });
  return { ...functions, isDetail: detailId !== null, detailItem };
}

const FLASH_MS = 1600;
const FLASH = [
  { outline: '2px solid var(--color-accent)', outlineOffset: '3px' },
  { outline: '2px solid transparent', outlineOffset: '3px' },
];
