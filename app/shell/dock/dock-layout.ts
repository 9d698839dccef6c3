import type { Display, Rectangle, ShellWindow } from '../runtime/desktopRuntime';
import type { DockState } from './dock-state';
import type { EdgeDock } from './edge-dock';
import { edgeBounds, getIconY, getRailFrame, isSameFrame, roundFrame } from './edge-geometry';
import { moveRail } from './rail-motion';

const FRAME_MS = 16;

/** Puts the dock's windows where its state says. */
export function createDockLayout(dock: EdgeDock) {
  const { options, current, timers } = dock;
  let railTarget: Rectangle | undefined;
  let railMaterial: 'sidebar' | null | undefined;

  /** The dock's display, or the primary one if that is gone. */
  function display(): Display {
    const displays = options.displays.list();
    return displays.find(({ id }) => id === current.displayId) ?? displays[0] ?? NO_DISPLAY;
  }

  /**
   * The work area of the dock's display. If that is gone, the dock belongs to the primary one from
   * now on.
   */
  function area(): Rectangle {
    const { id, workArea } = display();
    current.displayId = id || current.displayId;
    return workArea;
  }

  /** Places a window by the native helper, which can also put it over the menu bar, or without it. */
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

  /** Marks that the dock moves its own windows, so that this doesn't count as a move by the user. */
  function whileLayingOut(move: () => void) {
    current.layingOut = true;
    try {
      move();
    } finally {
      current.layingOut = false;
    }
  }

  function layout(animateRail = false) {
    // While the user drags the dock or a player fills the screen, the windows stay where they are.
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
    // macOS draws only the background of the resting handle. All else is drawn by the page.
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

  /** Moves the rail from wherever it is now, so that it can turn back halfway. */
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
      // Only the rail's page draws this motion, so no other page is told of each step.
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

/** Stands for the display while the last one was unplugged and the next one is not there yet. */
const NOWHERE = { x: 0, y: 0, width: 0, height: 0 };
const NO_DISPLAY: Display = { id: 0, bounds: NOWHERE, workArea: NOWHERE };

/** Shows a window without giving it the focus. A visible one also keeps its place among the others. */
export function showQuietly(window: ShellWindow) {
  if (!window.isVisible()) window.showInactive();
}
