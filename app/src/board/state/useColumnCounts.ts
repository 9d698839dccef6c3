/*
 * Keeps two stored column choices, starting at 1 for the normal view and 3 for the large one, and
 * combines them with the number that fits.
 */
import type { RefObject } from 'react';
import { useStickyState } from '../../hooks/useStickyState';
import { useBoardColumns } from '../view/useBoardColumns';

/** How many columns the user has chosen, for the large view and outside it, and how many fit. */
export function useColumnCounts(
  rootRef: RefObject<HTMLElement | null>,
  isFullscreen: boolean,
  isTouchDevice: boolean,
) {
  const [mainColumnCount, setMainColumnCount] = useStickyState(1, 'nefo-pasteboard-columns-main');
  const [fullscreenColumnCount, setFullscreenColumnCount] = useStickyState(
    3,
    'nefo-pasteboard-columns-fullscreen',
  );
  const maxAllowedColumns = useBoardColumns(rootRef, isFullscreen, isTouchDevice);
  // Both choices are returned uncapped. Only `isDoubleColumn` applies the limit: 3 chosen with
  // room for 2 counts as double.
  return {
    mainColumnCount,
    setMainColumnCount,
    fullscreenColumnCount,
    setFullscreenColumnCount,
    maxAllowedColumns,
    isSingleColumn: (isFullscreen ? fullscreenColumnCount : mainColumnCount) === 1,
    isDoubleColumn: !isFullscreen && Math.min(mainColumnCount, maxAllowedColumns) === 2,
  };
}
