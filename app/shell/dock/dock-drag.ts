import type { EdgeDockActions } from '../../src/bridge/edgeDock';
import type { Point, Rectangle, ShellWindow } from '../runtime/desktopRuntime';
import { findDisplay } from '../runtime/findDisplay';
import type { EdgeDockDrag } from './dock-state';
import {
  createSettlement,
  getDragBar,
  getDropSide,
  getLogoFrame,
  getReceiverFrame,
  getSlidePosition,
  getSnappedPlace,
  isNearEdge,
  isPulledInward,
  moveWithPointer,
  widenToPointer,
} from './drag-rules';
import type { EdgeDock } from './edge-dock';
import { centreOn, contains, dropRailPosition, edgeBounds, isSameFrame } from './edge-geometry';

const HIDE_PANEL_MS = 180;
const RECEIVER_EXIT_MS = 220;
const SETTLE_MS = 260;
const SNAP_MS = 140;

/** Lets the user slide the dock along its edge, or take it to another one. */
export function createDockDrag(dock: EdgeDock) {
  const { options, current, timers } = dock;
  const wait = (milliseconds: number) => (current.reducedMotion ? 0 : milliseconds);

  function startDrag(
    { offsetY = 0, allowDetach = false }: EdgeDockActions['drag-start'],
    onlySlides = false,
  ) {
    dock.hover.cancelHoverPreview();
    if (!current.enabled || !dock.find('rail') || current.drag) return;
    finishDragSettlement();
    const window = dock.dockWindow();
    if (!window) return;
    if (!onlySlides) dock.hover.keepOpen();
    timers.cancel('moveTimer', 'hoverTimer', 'blurTimer', 'railAnimation');
    dock.island.stopIslandAnimation();

    const { x, y } = options.displays.pointer();
    const mayDetach = !onlySlides && allowDetach && current.side !== 'top';
    current.drag = {
      point: { x, y: y - offsetY },
      bounds: window.getBounds(),
      edgeSlide: onlySlides || mayDetach,
      allowDetach: mayDetach,
      position: current.position,
      displayId: current.displayId,
    };
    dock.island.takePointer();
    dock.frames.setRailMaterial(null);
    if (!current.drag.edgeSlide) hidePanelSoon();
  }

  /**
   * Hides the panel soon after a drag has begun, except at the top, where the panel is what the
   * user drags.
   */
  function hidePanelSoon() {
    if (current.side === 'top') return;
    timers.after('dragPanelTimer', wait(HIDE_PANEL_MS), () => {
      if (current.drag && !current.drag.edgeSlide) dock.find('panel')?.hide();
    });
  }

  function moveDrag() {
    const window = dock.dockWindow();
    if (!current.drag || !window) return;
    const point = options.displays.pointer();
    if (current.drag.edgeSlide && mayLeaveEdge(current.drag, point)) {
      const bounds = widenToPointer(window.getBounds(), point);
      current.drag = { ...current.drag, point, bounds, edgeSlide: false };
      hidePanelSoon();
    }
    if (current.drag.edgeSlide) {
      slide(point);
      return;
    }
    const frame = moveWithPointer(current.drag, point);
    // The dock would land on this display, so the receiver is shown at its edges.
    current.displayId = findDisplay(options.displays.list(), frame)?.id ?? null;
    dock.findOrCreate('release');
    updateDragReceiver(point);
    dock.frames.place(window, frame, true);
  }

  /**
   * Whether a slide along the edge becomes a free drag: when the rail is pulled inward, or across
   * its edge to another display.
   */
  function mayLeaveEdge(drag: EdgeDockDrag, point: Point): boolean {
    const isElsewhere = options.displays
      .list()
      .some(({ id, bounds }) => id !== current.displayId && contains(bounds, point));
    return drag.allowDetach && (isElsewhere || isPulledInward(drag, current.side, point));
  }

  function slide(point: Point) {
    const rail = dock.find('rail');
    if (!current.drag || !rail) return;
    const area = dock.frames.area();
    current.position = getSlidePosition(current.drag, area, point);
    const target = edgeBounds(area, current.side, current.position);
    const panel = dock.find('panel');
    dock.frames.whileLayingOut(() => {
      const frame = rail.getBounds();
      rail.setBounds({ ...frame, y: centreOn(target.rail, frame.height) });
      if (panel) dock.frames.placePlainly(panel, target.panel);
    });
  }

  function endDrag({ isCancelled = false } = {}) {
    const { drag } = current;
    const window = dock.dockWindow();
    timers.cancel('dragPanelTimer');
    if (!drag) return;
    const isReleased = !isCancelled && !drag.edgeSlide && !current.reducedMotion;
    if (isReleased && window) fadeLogo(window);
    if (!isCancelled) {
      current.suppressHoverUntilLeave = isReleased;
      dock.hover.closeModule();
    }
    current.drag = null;
    if (isCancelled) {
      current.position = drag.position;
      current.displayId = drag.displayId;
    }
    if (drag.edgeSlide) {
      dock.frames.layout();
      dock.save();
      return;
    }

    const point = options.displays.pointer();
    if (isCancelled) {
      if (window) placeDock(window, drag.bounds);
      dock.frames.layout();
    } else {
      snap(point);
    }
    updateDragReceiver(isCancelled ? undefined : point, !isCancelled);
    startDragSettlement(getLogoFrame(point));
    if (!current.sourceRelease && !dock.find('panel')?.page.isLoading()) dock.hover.showModule();
  }

  /** Leaves the logo in a window of its own where it was let go, while the dock appears at its edge. */
  function fadeLogo(window: ShellWindow) {
    current.sourceRelease = window.getBounds();
    current.committingDrag = true;
    const release = dock.findOrCreate('release');
    raise(release);
    dock.frames.place(release, current.sourceRelease, true);
    window.hide();
  }

  /** Puts the window above all others, and lets clicks through to what lies below. */
  function raise(window: ShellWindow) {
    window.setClickThrough(true);
    window.setAlwaysOnTop(true, 'screen-saver', 2);
  }

  function updateDragReceiver(point?: Point, isAccepted = false) {
    const area = dock.frames.area();
    // The receiver's page takes a moment to load, so it is created before the pointer reaches an
    // edge.
    if (point) dock.findOrCreate('receiver');
    const side = point ? getDropSide(area, point) : current.receiverSide;
    const isNear = point !== undefined && isNearEdge(area, point);
    const unaccepted = isNear ? 'near' : 'idle';
    const phase = isAccepted ? 'accepted' : unaccepted;
    const isAtTop = side === 'top' && current.receiverSide === 'top';
    // At a side, the receiver follows the pointer and is placed again each time.
    if (phase === current.receiverPhase && (phase === 'idle' || isAtTop)) return;
    current.receiverSide = side;
    current.receiverPhase = phase;
    if (phase !== 'idle') {
      const position = point ? dropRailPosition(area, point) : current.position;
      const frame = getReceiverFrame(area, side, position, dock.island.islandGeometry());
      const receiver = dock.findOrCreate('receiver');
      raise(receiver);
      if (side === 'top') dock.frames.place(receiver, frame, true);
      else dock.frames.placePlainly(receiver, frame);
      receiver.showInactive();
    }
    dock.notify();
    if (phase === 'near') timers.cancel('receiverTimer');
    else timers.after('receiverTimer', wait(RECEIVER_EXIT_MS), hideOverlays);
  }

  function hideOverlays() {
    timers.cancel('receiverTimer');
    dock.find('receiver')?.hide();
    dock.find('release')?.hide();
    current.receiverPhase = 'idle';
    dock.notify();
  }

  function startDragSettlement(from: Rectangle) {
    const window = dock.dockWindow();
    current.committingDrag = false;
    if (current.reducedMotion || !window) return;
    dock.island.stopIslandAnimation();
    const target = window.getBounds();
    const settlement = createSettlement(current, from, dragBarBounds(), target);
    placeDock(window, settlement.viewport);
    current.dragSettlement = settlement;
    current.dragSettlementRevision = settlement.id;
    dock.notify();
    timers.after('dragSettleTimer', SETTLE_MS, finishDragSettlement);
  }

  function finishDragSettlement() {
    const { dragSettlement } = current;
    timers.cancel('dragSettleTimer');
    if (!dragSettlement) return;
    current.dragSettlement = null;
    current.suppressHoverUntilLeave = false;
    current.sourceRelease = null;
    dock.find('release')?.hide();
    const window = dock.dockWindow();
    if (window) placeDock(window, dragSettlement.target);
    dock.frames.layout();
    dock.notify();
  }

  /** Shows the released logo or the dock once its page is ready to draw the settlement. */
  function showSettled(surface: 'release' | 'dock', id: number) {
    if (!current.sourceRelease || current.dragSettlement?.id !== id) return;
    const window = surface === 'dock' ? dock.dockWindow() : dock.find('release');
    window?.showInactive();
  }

  function placeDock(window: ShellWindow, bounds: Rectangle) {
    dock.frames.whileLayingOut(() => {
      if (current.side === 'top') dock.frames.place(window, bounds, true);
      else dock.frames.placePlainly(window, bounds);
    });
  }

  function dragBarBounds(): Rectangle {
    const frame = dock.dockWindow()?.getBounds() ?? { x: 0, y: 0, width: 0, height: 0 };
    return getDragBar(current, frame, dock.state().toolbarHeight);
  }

  /** Moves the dock to the edge where it was dropped, also on another display. */
  function snap(dropPoint?: Point) {
    const frame = dock.dockWindow()?.getBounds();
    const display = frame && findDisplay(options.displays.list(), frame);
    if (!current.enabled || !dock.find('rail') || !display) return;
    timers.cancel('railAnimation');
    Object.assign(current, getSnappedPlace(display.workArea, frame, dropPoint));
    current.displayId = display.id;
    dock.frames.layout();
    dock.save('drag-placement');
  }

  /** Takes the dock back to an edge when a window manager has moved the rail. */
  function watchMoves(rail: ShellWindow) {
    rail.on('move', () => {
      if (current.layingOut || current.drag || current.dragSettlement) return;
      if (isSameFrame(rail.getBounds(), current.railBounds)) return;
      timers.after('moveTimer', SNAP_MS, () => snap());
    });
  }

  /** Ends a drag at once, without an animation. */
  function dropDrag() {
    current.drag = null;
    timers.cancel('dragPanelTimer', 'moveTimer');
    hideOverlays();
    finishDragSettlement();
  }

  return {
    dragBarBounds,
    dropDrag,
    endDrag,
    finishDragSettlement,
    moveDrag,
    showSettled,
    snap,
    startDrag,
    startDragSettlement,
    updateDragReceiver,
    watchMoves,
  };
}
