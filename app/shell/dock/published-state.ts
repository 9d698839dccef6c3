/*
 * Turns the dock's inner state into the flat object that its pages receive. Many fields are copied
 * as they stand, while the island's heights are worked out from its inset, the timer and the focus
 * task, and a drag is reduced to a flag and a point. Nothing is changed or kept here.
 */
import type { EdgeDockState } from '../../src/bridge/edgeDock';
import type { DockState, IslandGeometry } from './dock-state';
import { islandStatusHeight, islandToolbarHeight } from './edge-geometry';

/** The part of the state that the dock's pages get. */
export function getEdgeDockState(
  dock: DockState,
  { inset, width, notchWidth }: IslandGeometry,
): EdgeDockState {
  const { compactTimerVisible, focusTask, drag } = dock;
  // An edge slide counts as no drag for the pages: they get dragging as false and dragBall as
  // null.
  const isDragged = drag !== null && !drag.edgeSlide;
  // dragBall is relative to the dragged bounds: a point at x 130 in bounds that begin at 100 gives
  // 30. A pointerY of 0 goes out as 160, since || replaces zero too.
  return {
    locating: dock.locating,
    focusCommandPending: dock.pendingFocusCommand !== null,
    focusControlError: dock.focusControlError,
    boardMediaError: dock.boardMediaError,
    boardMediaAvailable: dock.boardMediaAvailable,
    boardMediaBusy: dock.boardMediaBusy,
    boardPlaying: dock.boardPlaying,
    receiverPhase: dock.receiverPhase,
    receiverSide: dock.receiverSide,
    dragBall: isDragged
      ? { x: drag.point.x - drag.bounds.x, y: drag.point.y - drag.bounds.y }
      : null,
    dragSettlement: dock.dragSettlement,
    islandViewportOffsetY: dock.islandViewportOffsetY,
    islandSurfaceWidth: dock.islandVisualWidth,
    islandSurfaceHeight: dock.islandVisualHeight,
    islandTaskTop: islandStatusHeight(inset, compactTimerVisible),
    islandStatusHeight: islandStatusHeight(inset, compactTimerVisible, focusTask),
    toolbarHeight: islandToolbarHeight(inset, compactTimerVisible, focusTask),
    islandNotchWidth: notchWidth,
    islandInset: inset,
    islandWidth: width,
    dragging: isDragged,
    active: dock.active,
    pinned: dock.pinned,
    side: dock.side,
    railMode: dock.railMode,
    railProgress: dock.railProgress,
    panelPhase: dock.panelPhase,
    pointerY: dock.pointerY || 160,
  };
}
