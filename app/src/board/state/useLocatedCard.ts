import { type RefObject, useEffect, useEffectEvent, useState } from 'react';
import { useStableFunctions } from '../../hooks/useStableFunctions';
import { isItemInArchive } from '../../records/card/boardArchive';
import type { BoardItem, BoardItemId } from '../../records/card/boardItem';
import { getItemPartition } from '../../records/card/itemPartition';
import { getBoardIdFromLocation } from '../../records/reference/referenceLinks';
import { buildBoardPermalink } from '../../records/reference/tavrin-permalinks';
import { prefersReducedEffects } from '../../ui/motion';
import { idEquals } from '../../utils/taskIdentity';
import { ALL_TAB_ID } from '../boardProps';
import { drawUpTo } from './drawUpTo';
import type { BoardViewState } from './useBoardView';
import type { StoredBoardState } from './useStoredBoard';

type LocatedCardOptions = {
  board: StoredBoardState;
  view: BoardViewState;
  surfaceRef: RefObject<HTMLElement | null>;
  /** The one card of a preview, which does not follow the page's address. */
  previewItemId: BoardItemId | null;
};

/** The list has come to rest by then. */
const SETTLE_MS = 180;

/** The card that has the board to itself, and the one that is to be found among the others. */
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

  const locate = useEffectEvent((event: WindowEventMap['board:locate']) => {
    const { id } = event.detail;
    // Under a dialog or a module in the whole window nobody would see it.
    if (!find(id) || surfaceRef.current?.closest('[inert]')) return;
    event.preventDefault();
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
  // biome-ignore lint/correctness/useExhaustiveDependencies: each search begins once its card is there.
  useEffect(() => {
    if (isSoughtHere) prepare();
  }, [isSoughtHere, soughtId]);

  const reveal = useEffectEvent(() => {
    drawUpTo(soughtId, view);
    const card = surfaceRef.current?.querySelector<HTMLElement>(
      `#${CSS.escape(`board-item-${soughtId}`)}`,
    );
    if (!card) return;
    const behavior = prefersReducedEffects() ? 'instant' : 'smooth';
    card.scrollIntoView({ block: 'center', behavior });
    card.focus({ preventScroll: true });
    card.animate(FLASH, FLASH_MS);
    seek(null);
    const address = new URL(location.href);
    address.searchParams.delete('focus');
    if (address.href !== location.href) history.replaceState(history.state, '', address);
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: the list may still be on its way to the card.
  useEffect(() => {
    if (!isSoughtHere) return;
    const timer = setTimeout(() => reveal(), SETTLE_MS);
    return () => clearTimeout(timer);
  }, [isSoughtHere, soughtId, visibleItems]);

  const functions = useStableFunctions({
    onOpenDetail(id: BoardItemId) {
      // A page from a file has no address of its own for a card.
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
    /** The empty text stands for no tab. */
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
