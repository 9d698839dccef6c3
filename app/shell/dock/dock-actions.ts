/*
 * Maps each action that a dock page can ask for to the part of the dock that carries it out. Short
 * actions change the shared `current` state here, while hovering, dragging, focus and playback are
 * left to their own parts. What a handler returns matters: undefined leads to an answer with the
 * whole state, and anything else is the answer itself.
 */
import type { EdgeDockActions, EdgeSide } from '../../src/bridge/edgeDock';
import type { EdgeDock } from './edge-dock';
import { changeFloatingMedia, hasFloatingVideo } from './hover-rules';

/**
 * Ties each handler to the fields of its own action, so an action without a handler does not
 * compile.
 */
type Actions = {
  [Action in keyof EdgeDockActions]: (fields: EdgeDockActions[Action]) => unknown;
};

const SIDES: readonly EdgeSide[] = ['left', 'right', 'top'];
/**
 * Has to be an object, since undefined would be answered with the state, as if the action had
 * worked.
 */
const REFUSED = { success: false };

/**
 * What the dock does when its pages ask. An action that returns nothing is answered with the dock's
 * whole state.
 */
export function createDockActions(dock: EdgeDock): Actions {
  const { current, timers, frames, hover, drag, island, focusTimer, board } = dock;

  /** Changes the island's size when its pages show or hide something. */
  function makeRoom(content: 'compactTimerVisible' | 'focusTask', visible: unknown) {
    // Without this check, a page that repeats its report would cause a new layout each time.
    if (current[content] === Boolean(visible)) return;
    current[content] = Boolean(visible);
    frames.layout();
  }

  function move(side: EdgeSide, source: string) {
    current.side = side;
    frames.layout();
    dock.save(source);
  }

  return {
    // Changes nothing, and so answers with the state.
    get() {},
    motion({ reduced }) {
      current.reducedMotion = Boolean(reduced);
      // Switching to reduced motion also ends what is moving already: both animations stop, a
      // closing panel is collapsed, and the layout puts the windows in their final places.
      if (!reduced) return;
      island.stopIslandAnimation();
      timers.cancel('railAnimation');
      if (current.panelPhase === 'closing') hover.collapse();
      frames.layout();
    },

    enter: ({ surface }) => hover.enter(surface),
    leave() {
      hover.cancelHoverPreview();
      hover.scheduleHoverClose();
    },
    hover: (choice) => hover.hover(choice),
    'hover-leave': ({ module }) => hover.cancelHoverPreview(module),
    peek: (choice) => (hover.open(choice, true) ? undefined : REFUSED),
    select: (choice) => (hover.open(choice, false) ? undefined : REFUSED),
    collapse: () => hover.collapse(),
    use() {
      current.hoverOnly = false;
    },
    keyboard({ isInRail }) {
      current.hasKeyboard = Boolean(isInRail);
    },
    write({ isWriting }) {
      current.isWriting = Boolean(isWriting);
    },
    pointer() {
      const window = dock.dockWindow();
      // Null is an answer of its own here, not the state. Otherwise the point is relative to the
      // window's corner: a pointer at (1410, 400) over a window at (1376, 244) gives (34, 156).
      if (!window || !dock.find('rail') || current.railMode !== 'expanded') return null;
      const { x, y } = dock.options.displays.pointer();
      const corner = window.getBounds();
      return { x: x - corner.x, y: y - corner.y };
    },

    pin() {
      current.pinned = !current.pinned;
      // Pinning also keeps a module that was only a preview.
      current.hoverOnly = false;
      dock.save();
    },
    placement({ side }) {
      // Checked at run time, because the side comes from a page and is then saved.
      if (!SIDES.includes(side)) return REFUSED;
      move(side, 'placement');
    },
    // A dock at the top goes to the left, as every side but the left one leads there.
    side: () => move(current.side === 'left' ? 'right' : 'left', 'switch-side'),
    disable: () => dock.setEnabled(false, 'dock-hide-button'),

    'edge-slide-start': (fields) => drag.startDrag(fields, true),
    'drag-start': (fields) => drag.startDrag(fields),
    'drag-move': () => drag.moveDrag(),
    'drag-end': () => drag.endDrag(),
    'drag-cancel': () => drag.endDrag({ isCancelled: true }),
    'release-ready': ({ id }) => drag.showSettled('release', id),
    'settlement-ready': ({ id }) => drag.showSettled('dock', id),

    'compact-timer': ({ visible }) => makeRoom('compactTimerVisible', visible),
    'focus-task': ({ visible }) => makeRoom('focusTask', visible),
    'timer-alert'({ pending }) {
      // Stored even while the dock is disabled, but shown only if it is enabled. A pending alert
      // opens the rail and cancels the hover and blur timers. Once it is over, the pointer's place
      // decides again.
      current.timerAlert = Boolean(pending);
      if (!current.enabled) return;
      if (current.timerAlert) {
        current.suppressHoverUntilLeave = false;
        timers.cancel('hoverTimer', 'blurTimer');
        frames.setRailMode('expanded');
      } else {
        hover.checkProximity();
      }
    },
    'confirm-timer-alert'() {
      // Set before the collapse, so that hovering is already held back when the dock closes.
      current.suppressHoverUntilLeave = true;
      current.timerAlert = false;
      hover.collapse(true);
    },
    'focus-controls-ready': () => focusTimer.hearFocusControls(),
    'focus-toggle': () => focusTimer.toggleFocusTimer(),
    'focus-command-applied': ({ id, success }) => focusTimer.settleFocusCommand(id, success),

    'floating-media'({ id, bounds }) {
      const changed = changeFloatingMedia(current.floatingMedia, id, bounds);
      if (!changed) return;
      // Has to be read before the new media are stored, or the comparison below would never see a
      // difference.
      const hadVideo = hasFloatingVideo(current);
      current.floatingMedia = changed;
      // While a video floats, the island's window has to cover the whole display.
      if (hadVideo !== hasFloatingVideo(current) && current.side === 'top') frames.layout();
      // Needed even without a new layout, since the bounds of a floating player may have changed
      // while its kind stayed the same.
      island.updateIslandHitTest();
    },
    'board-playing': () => board.monitorBoardMedia(),
    'board-media-toggle': () => board.toggleBoardPlayback(),
  };
}
