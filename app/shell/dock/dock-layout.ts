import type { Display, Rectangle, ShellWindow } from '../runtime/desktopRuntime';
import type { DockState } from './dock-state';
import type { EdgeDock } from './edge-dock';
import { edgeBounds, getIconY, getRailFrame, isSameFrame, roundFrame } from './edge-geometry';
import { moveRail } from './rail-motion';

const FRAME_MS = 16;

/** Puts the dock's windows where its state wants them. */
export function createDockLayout(dock: EdgeDock) {
  const { options, current, timers } = dock;
  let railTarget: Rectangle | undefined;
  let railMaterial: 'sidebar' | null | undefined;

  /** The dock's own, or the primary one when that is gone. */
  function display(): Display {
    const displays = options.displays.list();
    return displays.find(({ id }) => id === current.displayId) ?? displays[0] ?? NO_DISPLAY;
  }

  /** The place for windows on the dock's display, which it keeps from now on. */
  function area(): Rectangle {
    const { id, workArea } = display();
    current.displayId = id || current.displayId;
    return workArea;
  }

  /** With the native helper, also over the menu bar. */
  function place(window: ShellWindow, bounds: Rectangle, isIsland: boolean) {
    if (options.placeIslandWindow) options.placeIslandWindow(window, bounds, isIsland);
    else placePlainly(window, bounds);
  }

  function placePlainly(window: ShellWindow, bounds: Rectangle) {
    const frame = roundFrame(bounds);
    if (!isSameFrame(window.getBounds(), frame)) window.setBounds(frame);
  }

  function setRailBounds(bounds: Rectangle) {
    const rail = dock.find('rail');
    if (rail) place(rail, bounds, current.side === 'top');
  }

  /** What the dock does meanwhile to its own windows is no move of the user's. */
  function whileLayingOut(move: () => void) {
    current.layingOut = true;
    try {
      move();
    } finally {
      current.layingOut = false;
    }
  }

  function layout(animateRail = false) {
    // A frame stays where the user or a player has it.
    if (current.mediaFullscreen || current.drag || current.dragSettlement) return;
    if (display() === NO_DISPLAY) return;
    const place = area();
    const geometry = dock.island.islandGeometry();
    if (current.side === 'top') {
      dock.island.layoutIsland(place, geometry);
      return;
    }
    dock.island.leaveTop();
    const { rail, panel } = edgeBounds(place, current.side, current.position, geometry);
    current.pointerY = rail.y + (current.anchorY || getIconY()) - panel.y;
    whileLayingOut(() => {
      layoutRail(getRailFrame(current, rail), animateRail);
      layoutPanel(panel);
    });
    dock.notify();
  }

  function layoutRail(frame: Rectangle, animate: boolean) {
    const rail = dock.find('rail');
    const { railMode, locating, reducedMotion, sourceRelease } = current;
    const isExpanded = railMode === 'expanded';
    if (!animate && !isSameFrame(railTarget, frame)) timers.cancel('railAnimation');
    const isMoving = timers.isRunning('railAnimation');
    // Only the resting handle is macOS's. All else is drawn by the page.
    setRailMaterial(isExpanded || locating || animate || isMoving ? null : 'sidebar');
    if (animate && !reducedMotion && rail?.isVisible()) {
      animateRail(frame);
    } else if (!isMoving) {
      current.railBounds = frame;
      current.railProgress = isExpanded ? 1 : 0;
      setRailBounds(frame);
    }
    if (rail && current.enabled && !sourceRelease && !rail.page.isLoading()) showQuietly(rail);
  }

  function layoutPanel(frame: Rectangle) {
    const panel = dock.find('panel');
    if (!panel) return;
    if (!current.active && panel.isVisible()) panel.hide();
    place(panel, frame, false);
  }

  function setRailMode(mode: DockState['railMode']) {
    if (mode === current.railMode) return;
    current.railMode = mode;
    layout(true);
  }

  /** From wherever the rail is now, so that it can turn back on its way. */
  function animateRail(target: Rectangle) {
    const rail = dock.find('rail');
    if (!rail) return;
    railTarget = target;
    const start = { frame: rail.getBounds(), progress: current.railProgress };
    const startedAt = options.clock.now();
    const isExpanding = current.railMode === 'expanded';

    const move = () => {
      if (rail.isDestroyed()) return;
      const elapsed = options.clock.now() - startedAt;
      const { frame, progress, isDone } = moveRail(start, target, isExpanding, elapsed);
      current.railBounds = frame;
      current.railProgress = progress;
      setRailBounds(frame);
      if (isDone) {
        layout();
        return;
      }
      // The rail's page alone draws the motion.
      rail.page.send('edge-dock:state', dock.state());
      timers.after('railAnimation', FRAME_MS, move);
    };
    timers.after('railAnimation', 0, move);
  }

  function setRailMaterial(material: 'sidebar' | null) {
    if (material === railMaterial) return;
    railMaterial = material;
    dock.find('rail')?.setMaterial(material);
  }

  return {
    area,
    display,
    layout,
    place,
    placePlainly,
    setRailBounds,
    setRailMaterial,
    setRailMode,
    whileLayingOut,
  };
}

/** For the moment in which the last one is unplugged, and the next one not there yet. */
const NOWHERE = { x: 0, y: 0, width: 0, height: 0 };
const NO_DISPLAY: Display = { id: 0, bounds: NOWHERE, workArea: NOWHERE };

/** Nobody's focus and nobody's place among the windows changes for one that is there already. */
export function showQuietly(window: ShellWindow) {
  if (!window.isVisible()) window.showInactive();
}
