import type { Display, Rectangle } from '../runtime/desktopRuntime';
import type { DockState, IslandGeometry } from './dock-state';
import { centreAcross, edgeBounds, islandStatusHeight } from './edge-geometry';

const USUAL_NOTCH_WIDTH = 200;
const LEAST_NOTCH_WIDTH = 160;
/** The island's width on a display without a notch. */
const CAPSULE_WIDTH = 224;
/** The additional width beside the notch for the play button, the timer and the task. */
const STATUS_WIDTH = 148;

/** The sizes of the island. Without the native helper, it stays below the menu bar and ignores the notch. */
export function getIslandGeometry(
  dock: DockState,
  { id, bounds, workArea }: Display,
  hasHelper: boolean,
): IslandGeometry {
  const { active, focusTask, compactTimerVisible: timerVisible, displayLayouts } = dock;
  const layout = displayLayouts.find((layout) => layout.id === id);
  const inset = hasHelper ? Math.max(0, Number(layout?.notchHeight) || 0) : 0;
  const notchWidth = Math.max(LEAST_NOTCH_WIDTH, Number(layout?.notchWidth) || USUAL_NOTCH_WIDTH);
  const hasStatus = dock.boardMediaAvailable || timerVisible || focusTask;
  const width = inset ? notchWidth + (hasStatus ? STATUS_WIDTH : 0) : CAPSULE_WIDTH;
  return {
    top: hasHelper ? bounds.y : workArea.y,
    inset,
    width: Math.min(workArea.width, width),
    notchWidth: inset ? notchWidth : 0,
    active: active !== null,
    module: active,
    focusTask,
    timerVisible,
  };
}

/** The frame in which the island is drawn once it has come to rest. */
export function getIslandFrame(
  railMode: DockState['railMode'],
  area: Rectangle,
  island: IslandGeometry,
): Rectangle {
  const { top, inset, timerVisible, focusTask, active } = island;
  if (railMode !== 'expanded') {
    const approach = railMode === 'near' && !inset ? 4 : 0;
    const height = islandStatusHeight(inset, timerVisible, focusTask) + approach;
    return { ...centreAcross(area, island.width), y: top, height };
  }
  const { rail, panel } = edgeBounds(area, 'top', undefined, island);
  const height = rail.height + (active ? panel.height : 0);
  return { ...centreAcross(area, Math.max(rail.width, island.width)), y: top, height };
}

/** The frame of the island's window, with room for the largest island and for players below it. */
export function getIslandViewport(area: Rectangle, island: IslandGeometry): Rectangle {
  const largest = { ...island, active: true, focusTask: true };
  const { rail, panel } = edgeBounds(area, 'top', undefined, largest);
  const height = Math.max(rail.height + panel.height, area.y + area.height - island.top);
  return { ...centreAcross(area, Math.max(rail.width, island.width)), y: island.top, height };
}
