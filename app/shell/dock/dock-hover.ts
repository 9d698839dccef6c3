import { type EdgeDockActions, type EdgeModule, isEdgeModule } from '../../src/bridge/edgeDock';
import type { Point } from '../runtime/desktopRuntime';
import { showQuietly } from './dock-layout';
import type { EdgeDock } from './edge-dock';
import { contains } from './edge-geometry';
import { getAnchorY, isHeldOpen, isNearDock } from './hover-rules';

const PREVIEW_MS = 240;
const HOVER_CLOSE_MS = 300;
const BLUR_CLOSE_MS = 180;
const PANEL_EXIT_MS = 140;

/** Opens the dock when the pointer comes to it, and folds it when the pointer has left. */
export function createDockHover(dock: EdgeDock) {
  const { options, current, timers } = dock;
  /** The module that opens soon, if the pointer stays on its icon. */
  let awaited: EdgeModule | null = null;

  function pointerInsideFloatingMedia({ x, y }: Point): boolean {
    const panel = current.side === 'top' ? dock.find('panel') : undefined;
    if (!panel?.isVisible()) return false;
    const corner = panel.getBounds();
    const point = { x: x - corner.x, y: y - corner.y };
    return Object.values(current.floatingMedia).some((player) => contains(player, point));
  }

  function pointerInsideDock(point = options.displays.pointer()): boolean {
    if (pointerInsideFloatingMedia(point)) return true;
    return (['rail', 'panel', 'receiver', 'release'] as const).some((surface) => {
      const window = dock.find(surface);
      if (!window?.isVisible()) return false;
      const isIsland = surface === 'panel' && current.side === 'top';
      const frame = isIsland ? dock.island.islandHitBounds() : window.getBounds();
      return frame !== null && contains(frame, point);
    });
  }

  /** Runs many times a second, so it returns as soon as nothing can change. */
  function checkProximity() {
    const { enabled, disposed, mediaFullscreen, dragSettlement, drag, layingOut } = current;
    if (!enabled || disposed || mediaFullscreen || dragSettlement) return;
    dock.island.updateIslandHitTest();
    if (drag || layingOut || timers.isRunning('railAnimation') || timers.isRunning('moveTimer')) {
      return;
    }
    const window = dock.dockWindow();
    if (!window || !dock.find('rail')) return;

    const point = options.displays.pointer();
    if (current.suppressHoverUntilLeave) {
      if (pointerInsideDock(point)) return;
      current.suppressHoverUntilLeave = false;
    }
    if (pointerInsideFloatingMedia(point)) {
      timers.cancel('hoverTimer');
    } else if (current.railMode === 'expanded') {
      if (isHeldOpen(current) || pointerInsideDock(point)) timers.cancel('hoverTimer');
      else if (!timers.isRunning('hoverTimer')) scheduleHoverClose();
    } else {
      approach(point);
    }
  }

  function approach(point: Point) {
    const isIsland = current.side === 'top';
    const contact = isIsland ? dock.island.islandHitBounds() : dock.find('rail')?.getBounds();
    if (!contact) return;
    const isNear = isNearDock(current, dock.frames.area, contact, point);
    if (contains(contact, point)) dock.frames.setRailMode('expanded');
    else dock.frames.setRailMode(isNear ? 'near' : 'collapsed');
  }

  function hover(choice: EdgeDockActions['hover']) {
    const { module } = choice;
    if (current.drag || current.suppressHoverUntilLeave || !isEdgeModule(module)) return;
    if (module === awaited) return;
    cancelHoverPreview();
    awaited = module;
    timers.after('hoverPreviewTimer', PREVIEW_MS, () => {
      awaited = null;
      dock.action({ action: 'peek', ...choice });
    });
  }

  /** Cancels the preview of the given module, or any preview if none is given. */
  function cancelHoverPreview(module = awaited) {
    if (module !== awaited) return;
    awaited = null;
    timers.cancel('hoverPreviewTimer');
  }

  /**
   * Opens a module, or closes it if the user chooses the open one again. A preview doesn't take the
   * focus. Answers false for an unknown module.
   */
  function open({ module, anchorY }: EdgeDockActions['select'], isPreview: boolean): boolean {
    cancelHoverPreview();
    if (current.drag || (isPreview && current.suppressHoverUntilLeave)) return true;
    if (!isEdgeModule(module)) return false;
    if (!isPreview) {
      // A settlement that is still running would move the panel later on.
      dock.drag.finishDragSettlement();
      current.suppressHoverUntilLeave = false;
    }
    if (module === 'board' && !current.boardMediaAvailable) current.boardMediaError = false;
    timers.cancel('hoverTimer', 'blurTimer', 'warmTimer');
    const { active, hoverOnly, panelPhase } = current;
    const isOpen = module === active && !hoverOnly && panelPhase === 'open';
    if (isOpen && !isPreview) {
      collapse();
      return true;
    }

    reopen();
    current.panelPhase = 'open';
    // A module that the user has chosen stays open, also when the pointer rests on its icon
    // afterwards.
    current.hoverOnly = isPreview && !isOpen;
    current.anchorY = getAnchorY(module, anchorY);
    current.active = module;
    if (module !== active) options.onModuleChange(module);
    const panel = dock.findOrCreate('panel');
    dock.frames.setRailMode('expanded');
    dock.frames.layout();
    if (!panel.page.isLoading()) showModule(isPreview);
    return true;
  }

  /** Shows the panel. It takes the focus only for a module that the user has chosen, not for a preview. */
  function showModule(isPreview = current.hoverOnly) {
    const panel = dock.find('panel');
    if (!current.active || !panel) return;
    if (isPreview) {
      showQuietly(panel);
      return;
    }
    panel.show();
    panel.page.send('widget:command', { type: 'focus-module', module: current.active });
  }

  function enter(surface?: 'rail') {
    if (current.suppressHoverUntilLeave) return;
    reopen();
    timers.cancel('hoverTimer');
    if (surface === 'rail' || current.active) dock.frames.setRailMode('expanded');
  }

  function scheduleHoverClose() {
    timers.after('hoverTimer', HOVER_CLOSE_MS, () => {
      if (!current.drag && !isHeldOpen(current) && !pointerInsideDock()) collapse();
    });
  }

  function scheduleBlur() {
    timers.after('blurTimer', BLUR_CLOSE_MS, () => {
      const hasFocus = dock.find('rail')?.isFocused() || dock.find('panel')?.isFocused();
      if (!current.drag && !current.pinned && !hasFocus && !pointerInsideDock()) collapse();
    });
  }

  /**
   * Closes the module after its panel has faded out. The rail folds, too, unless it is pinned or
   * shows an alert; with `force`, it always folds.
   */
  function collapse(force = false) {
    cancelHoverPreview();
    if (current.mediaFullscreen || current.drag) return;
    timers.cancel('hoverTimer', 'blurTimer', 'closeTimer');
    current.panelPhase = 'closing';
    if (force || !(current.pinned || current.timerAlert)) {
      current.hasKeyboard = false;
      dock.frames.setRailMode('collapsed');
    }
    dock.notify();
    if (current.reducedMotion || !dock.find('panel')?.isVisible()) finishCollapse();
    else timers.after('closeTimer', PANEL_EXIT_MS, finishCollapse);
  }

  function finishCollapse() {
    current.active = null;
    current.panelPhase = 'closed';
    if (current.side === 'top' && current.enabled) dock.frames.layout(true);
    else dock.find('panel')?.hide();
    dock.notify();
  }

  /** Keeps the module if the pointer comes back while the panel fades out. */
  function reopen() {
    timers.cancel('closeTimer');
    current.panelPhase = current.active ? 'open' : 'closed';
  }

  /** Keeps an open module while the user drags the dock or a player fills the screen. */
  function keepOpen() {
    reopen();
    if (current.active) current.railMode = 'expanded';
  }

  /** Closes the module at once, without an animation. */
  function closeModule() {
    current.active = null;
    current.hoverOnly = false;
    current.panelPhase = 'closed';
    dock.find('panel')?.hide();
  }

  return {
    cancelHoverPreview,
    checkProximity,
    closeModule,
    collapse,
    enter,
    hover,
    keepOpen,
    open,
    pointerInsideDock,
    pointerInsideFloatingMedia,
    scheduleBlur,
    scheduleHoverClose,
    showModule,
  };
}
