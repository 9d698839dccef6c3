import type { Display, Rectangle } from '../runtime/desktopRuntime';
import type { DockState, IslandGeometry } from './dock-state';
import { centreAcross, edgeBounds, islandStatusHeight } from './edge-geometry';

const USUAL_NOTCH_WIDTH = 200;
const LEAST_NOTCH_WIDTH = 160;
/** Of the island where there is no notch to surround. */
const CAPSULE_WIDTH = 224;
/** Beside the notch, for what plays, the timer and the task. */
const STATUS_WIDTH = 148;

/** Only the native helper can put the island over the menu bar, where the notch is. */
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

/** The island as it is drawn once it rests, whichever module is open. */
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

/** The island's window, which has room for the largest island and for players below it. */
export function getIslandViewport(area: Rectangle, island: IslandGeometry): Rectangle {
  const largest = { ...island, active: true, focusTask: true };
  const { rail, panel } = edgeBounds(area, 'top', undefined, largest);
  const height = Math.max(rail.height + panel.height, area.y + area.height - island.top);
  return { ...centreAcross(area, Math.max(rail.width, island.width)), y: island.top, height };
}
