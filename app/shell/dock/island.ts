import { clamp } from '../../src/utils/clamp';
import type { Rectangle, ShellWindow, Size } from '../runtime/desktopRuntime';
import { showQuietly } from './dock-layout';
import type { IslandGeometry } from './dock-state';
import type { EdgeDock } from './edge-dock';
import { contains, islandStatusHeight, isSameFrame } from './edge-geometry';
import { hasFloatingVideo } from './hover-rules';
import { getIslandFrame, getIslandGeometry, getIslandViewport } from './island-geometry';
import { getDrawnSize, type IslandSpring, isSpringAtRest, moveSpring } from './island-motion';

const FRAME_MS = 16;
/** The longest step of the animation. After a late timer, the island must not jump. */
const LONGEST_FRAME_MS = 32;
const LONGEST_MOTION_MS = 900;

type Motion = {
  start: Size;
  target: Rectangle;
  spring: IslandSpring;
  startedAt: number;
  lastAt: number;
};

/**
 * The island at the top of the screen. Its window keeps its frame, with room for the largest
 * island, and the page draws the island at the size that is set here: a window that moves and grows
 * at the same time can show an old picture of itself.
 */
export function createIsland(dock: EdgeDock) {
  const { options, current, timers } = dock;
  let viewport: Rectangle | undefined;
  let motion: Motion | null = null;
  /** Whether each panel was last told to let the pointer through. A new panel takes it everywhere. */
  const ignoresPointer = new WeakMap<ShellWindow, boolean>();

  const islandGeometry = (): IslandGeometry =>
    getIslandGeometry(current, dock.frames.display(), options.placeIslandWindow !== null);

  function layoutIsland(area: Rectangle, island: IslandGeometry) {
    const panel = dock.findOrCreate('panel');
    const frame = getIslandFrame(current.railMode, area, island);
    const drawn = islandHitBounds();
    dock.find('rail')?.hide();
    timers.cancel('railAnimation');
    dock.frames.whileLayingOut(() => {
      panel.setAlwaysOnTop(true, 'screen-saver', 1);
      // After its level has changed, a window moves with the workspaces until it is placed again.
      dock.frames.place(panel, panel.getBounds(), true);
      // A video may float anywhere on the display.
      viewport = hasFloatingVideo(current)
        ? dock.frames.display().bounds
        : getIslandViewport(area, island);
      current.islandViewportOffsetY = island.top - viewport.y;
      current.railBounds = frame;
      current.railProgress = current.railMode === 'expanded' ? 1 : 0;
      transitionIsland(frame, drawn);
    });
    if (current.enabled && !current.sourceRelease && !panel.page.isLoading()) showQuietly(panel);
    dock.notify();
  }

  /** Animates the island from its current size, so that it can turn back halfway. */
  function transitionIsland(target: Rectangle, drawn = islandHitBounds()) {
    if (motion && isSameFrame(motion.target, target)) return;
    const velocity = motion?.spring.velocity ?? { width: 0, height: 0 };
    stopIslandAnimation();
    const isShown = current.enabled && dock.find('panel')?.isVisible();
    if (!drawn || !isShown || current.reducedMotion || !growsInPlace(drawn, target)) {
      drawIsland(target);
      return;
    }
    const start = { width: drawn.width, height: drawn.height };
    const startedAt = options.clock.now();
    motion = { start, target, spring: { size: start, velocity }, startedAt, lastAt: startedAt };
    timers.after('islandAnimation', 0, moveIsland);
  }

  function moveIsland() {
    const { enabled, side, drag } = current;
    if (!motion || !viewport || !dock.find('panel') || !enabled || side !== 'top' || drag) {
      stopIslandAnimation();
      return;
    }
    const { start, target, startedAt, lastAt } = motion;
    const now = options.clock.now();
    const spring = moveSpring(motion.spring, target, clamp(now - lastAt, 1, LONGEST_FRAME_MS));
    if (isSpringAtRest(spring, target) || now - startedAt >= LONGEST_MOTION_MS) {
      stopIslandAnimation();
      drawIsland(target);
      return;
    }
    motion = { ...motion, spring, lastAt: now };
    const { inset, timerVisible, focusTask } = islandGeometry();
    const least = islandStatusHeight(inset, timerVisible, focusTask);
    drawIsland(getDrawnSize(spring, { start, target, viewport, least }));
    timers.after('islandAnimation', FRAME_MS, moveIsland);
  }

  function stopIslandAnimation() {
    timers.cancel('islandAnimation');
    motion = null;
  }

  function drawIsland({ width, height }: Size) {
    const panel = dock.find('panel');
    if (!panel || !viewport) return;
    current.islandVisualWidth = width;
    current.islandVisualHeight = height;
    if (!isSameFrame(panel.getBounds(), viewport)) dock.frames.place(panel, viewport, true);
    updateIslandHitTest();
    dock.notify();
  }

  /** The frame of the drawn island, which is smaller than its window. */
  function islandHitBounds(): Rectangle | null {
    const frame = dock.find('panel')?.getBounds();
    if (!frame) return null;
    const { islandVisualWidth: width = frame.width, islandVisualHeight: height = frame.height } =
      current;
    const x = frame.x + (frame.width - width) / 2;
    return { x, y: frame.y + current.islandViewportOffsetY, width, height };
  }

  /** Lets clicks through to what lies below, except over the island and floating players. */
  function updateIslandHitTest() {
    const { mediaFullscreen, disposed, drag, dragSettlement, side } = current;
    if (mediaFullscreen || disposed || drag || dragSettlement || side !== 'top') return;
    const drawn = islandHitBounds();
    if (!drawn) return;
    const point = options.displays.pointer();
    letPointerThrough(!contains(drawn, point) && !dock.hover.pointerInsideFloatingMedia(point));
  }

  function letPointerThrough(ignores: boolean) {
    const panel = dock.find('panel');
    if (!panel || ignoresPointer.get(panel) === ignores) return;
    ignoresPointer.set(panel, ignores);
    panel.setClickThrough(ignores, { hearsMoves: true });
  }

  /** Makes the whole window take the pointer, until the next call of `updateIslandHitTest`. */
  const takePointer = () => letPointerThrough(false);

  /** Turns the island's window into the ordinary panel beside the rail. */
  function leaveTop() {
    stopIslandAnimation();
    takePointer();
    current.islandVisualWidth = undefined;
    current.islandVisualHeight = undefined;
    dock.find('panel')?.setAlwaysOnTop(true, 'floating');
  }

  return {
    islandGeometry,
    islandHitBounds,
    layoutIsland,
    leaveTop,
    stopIslandAnimation,
    takePointer,
    transitionIsland,
    updateIslandHitTest,
  };
}

/** Whether only the size changes, while the top edge and the middle stay where they are. */
function growsInPlace(drawn: Rectangle, target: Rectangle): boolean {
  const middle = ({ x, width }: Rectangle) => x + width / 2;
  const isSameSize = drawn.width === target.width && drawn.height === target.height;
  return !isSameSize && drawn.y === target.y && Math.abs(middle(drawn) - middle(target)) <= 1;
}
