/*
 * Keeps a record for each window and lets a page in the browser follow it. Calls from the shell
 * change the record first, then `update` passes it on to the page, which reads it back through
 * `getPlace`. What the user does to the real window comes the other way, through the
 * `onMovedByUser` and `onClosedByUser` callbacks. The order of `stack` decides the focus, so
 * changes to order, visibility or minimizing end in `settleFocus`. A window is alive until
 * `closing` is set, and then it leaves the stack for good.
 */
import type { Page } from 'playwright';
import { createEvents } from '../createEvents';
import type {
  Cancellable,
  Display,
  Rectangle,
  ShellWindow,
  WindowEvent,
  WindowOptions,
} from '../desktopRuntime';
import { findDisplay } from '../findDisplay';
import type { Browser } from './chromiumBrowser';
import { createChromiumPage } from './chromiumPage';
import type { RealPlace } from './realWindow';

export type ChromiumWindow = ShellWindow & {
  /** Undefined until the browser has opened the page. */
  getBrowserPage: () => Page | undefined;
  /** Settles when the page is closed and everything is stored. */
  closed: () => Promise<unknown>;
  isClickThrough: () => boolean;
  getMaterial: () => 'sidebar' | null;
  /** Gives the real page the state that this window has now. */
  update: () => void;
  /** Answers false if a listener has cancelled the event. */
  emit: (event: WindowEvent) => boolean;
};

type Surroundings = {
  getDisplays: () => readonly Display[];
  /** How far the clock was moved on, in milliseconds. */
  getAhead: () => number;
  onProgress: (fraction: number) => void;
  onAllClosed: () => void;
};

/**
 * Plays the window manager: the state of each window is a record here, and the browser's real
 * window follows it. So the shell finds the windows of macOS or Windows on any machine, also on one
 * without a screen.
 */
export function createChromiumWindows(browser: Browser, surroundings: Surroundings) {
  /** All windows, the front one last. */
  const stack: ChromiumWindow[] = [];
  // Holds the closes still under way, and each promise removes itself once it is done.
  const closings = new Set<Promise<unknown> | undefined>();
  let focused: ChromiumWindow | undefined;
  let lastId = 0;

  function create(options: WindowOptions): ChromiumWindow {
    const id = ++lastId;
    const events = createEvents<Record<WindowEvent, [Cancellable]>>();
    // A given position replaces the centred one only if both coordinates are there. With `x`
    // alone, the window is still centred.
    let bounds = { ...centre(options), ...pickPosition(options) };
    let title = options.title ?? '';
    // Undefined while the window is alive. Once set, it also serves as the mark that the window is
    // destroyed.
    let closing: Promise<unknown> | undefined;
    let isVisible = false;
    let isMinimized = false;
    let isMaximized = false;
    let isFullScreen = false;
    let isSimpleFullScreen = false;
    let isClickThrough = false;
    let material: 'sidebar' | null = null;
    let isAlwaysOnTop = Boolean(options.isPanel || options.isOverlay);

    const page = createChromiumPage(browser, {
      id,
      getPlace: () => ({ bounds: getBounds(), state: getState() }),
      getAhead: surroundings.getAhead,
      onReady: () => void emit('readyToShow'),
      // A title from the options wins over the page's own. Without one, each load of the page sets
      // the title again.
      onTitle: (text) => {
        if (!options.title) title = text;
      },
      // The bounds are taken over only in the normal state, so that `getNormalBounds` keeps the
      // size to return to after maximizing. `moveTo` is enough here, without an update, since the
      // real window is already in that place.
      onMovedByUser(place) {
        if (place.state === 'normal') moveTo(place.bounds);
        if (place.state === getState()) return;
        if (place.state === 'minimized') window.minimize();
        else if (getState() === 'minimized') {
          // A hidden window counts as minimized too. `restore` does nothing for it, so `show` is
          // needed to make it visible again.
          window.restore();
          window.show();
        } else {
          isMaximized = place.state === 'maximized';
          emit(isMaximized ? 'maximize' : 'unmaximize');
        }
      },
      // The page is already gone, so there is nothing left to wait for. On false, the record stays
      // as it is and the page opens anew for it.
      onClosedByUser() {
        const isClosing = emit('close');
        if (isClosing) forget(Promise.resolve());
        return isClosing;
      },
    });

    const window: ChromiumWindow = {
      id,
      page: page.shellPage,
      getBrowserPage: page.getBrowserPage,
      closed: async () => closing,
      update,
      emit,
      isDestroyed: () => closing !== undefined,

      // The order matters: `setVisible` settles the focus, and by then the window must be in front
      // to receive it.
      show() {
        putInFront();
        setVisible(true);
      },
      // Staying below the focused window keeps the focus there. If no window has the focus, this
      // one can still get it, as the frontmost visible window.
      showInactive() {
        if (focused && focused !== window) putBelow(focused);
        setVisible(true);
      },
      hide: () => setVisible(false),
      focus() {
        putInFront();
        settleFocus();
      },
      // Listeners are asked before the record changes, so a cancelled minimize leaves no trace.
      minimize() {
        if (isMinimized || !emit('minimize')) return;
        isMinimized = true;
        update();
      },
      restore() {
        if (!isMinimized) return;
        isMinimized = false;
        putInFront();
        update();
        emit('restore');
      },
      maximize() {
        isMaximized = true;
        setVisible(true);
        emit('maximize');
      },
      // Asks the listeners first, while `destroy` closes without asking. Both do nothing on a
      // window that is already closing.
      close() {
        if (!closing && emit('close')) window.destroy();
      },
      destroy() {
        if (!closing) forget(page.close());
      },
      isVisible: () => isVisible,
      isFocused: () => focused === window,
      isMinimized: () => isMinimized,
      isMaximized: () => isMaximized,

      getBounds,
      getNormalBounds: () => bounds,
      // Setting bounds ends the maximized state, since `getBounds` would otherwise go on answering
      // with the work area. The old flag is kept so that `unmaximize` comes after the change.
      setBounds(next) {
        const wasMaximized = isMaximized;
        isMaximized = false;
        moveTo(next);
        update();
        if (wasMaximized) emit('unmaximize');
      },

      isFullScreen: () => isFullScreen,
      setFullScreen(fullScreen) {
        if (fullScreen === isFullScreen) return;
        emit(fullScreen ? 'willEnterFullScreen' : 'willLeaveFullScreen');
        isFullScreen = fullScreen;
        update();
        emit(fullScreen ? 'enterFullScreen' : 'leaveFullScreen');
      },
      isSimpleFullScreen: () => isSimpleFullScreen,
      setSimpleFullScreen(fullScreen) {
        isSimpleFullScreen = fullScreen;
        update();
      },

      isAlwaysOnTop: () => isAlwaysOnTop,
      setAlwaysOnTop(onTop) {
        isAlwaysOnTop = onTop;
      },
      setVisibleOnAllWorkspaces() {},
      setButtonsVisible() {},
      setBackgroundColor() {},
      setClickThrough(ignores) {
        isClickThrough = ignores;
      },
      isClickThrough: () => isClickThrough,
      // Eight bytes, with the id in the first four in the machine's byte order. On a little-endian
      // machine, id 3 gives 3 followed by seven zeros.
      getNativeHandle: () => new Uint8Array(Uint32Array.of(id, 0).buffer),
      setMaterial(next) {
        material = next;
      },
      getMaterial: () => material,
      getTitle: () => title,
      setTitle(text) {
        title = text;
      },
      setProgress: surroundings.onProgress,
      on: (event, listener) => events.on(event, listener),
    };
    stack.push(window);
    return window;

    // A listener has to cancel while the event is being emitted. A later call no longer changes
    // the answer.
    function emit(event: WindowEvent): boolean {
      let isCancelled = false;
      const cancellable: Cancellable = {
        cancel() {
          isCancelled = true;
        },
      };
      events.emit(event, cancellable);
      return !isCancelled;
    }

    // The new bounds are in place before the events, so listeners read the new values. Going from
    // 800 by 600 to 900 by 600 at the same position emits `resize` alone.
    function moveTo({ x, y, width, height }: Rectangle) {
      const old = bounds;
      bounds = { x, y, width, height };
      if (old.x !== x || old.y !== y) emit('move');
      if (old.width !== width || old.height !== height) emit('resize');
    }

    // Updates even if the visibility stays the same, because `show` and `maximize` rely on it to
    // pass on their other changes.
    function setVisible(visible: boolean) {
      const isChanged = visible !== isVisible;
      isVisible = visible;
      update();
      if (isChanged) emit(visible ? 'show' : 'hide');
    }

    function putInFront() {
      takeFromStack();
      stack.push(window);
    }

    // The index is looked up after the window is taken out, since that can shift the other one.
    // With A, B, C and A going below C, the stack becomes B, C and then B, A, C.
    function putBelow(other: ChromiumWindow) {
      takeFromStack();
      stack.splice(stack.indexOf(other), 0, window);
    }

    function takeFromStack() {
      // Electron throws this, too, so tests find code that doesn't ask `isDestroyed` first.
      if (closing) throw new Error('Object has been destroyed');
      stack.splice(stack.indexOf(window), 1);
    }

    function update() {
      if (closing) return;
      page.update();
      settleFocus();
    }

    // The window has to leave the stack before `closing` is set, as `takeFromStack` throws
    // afterwards. The callback runs later, when `closing` already holds the promise to delete. A
    // page that fails to close counts as closed, so `whenClosed` doesn't fail over it.
    function forget(gone: Promise<unknown>) {
      takeFromStack();
      isVisible = false;
      closing = gone.catch(() => {}).then(() => closings.delete(closing));
      closings.add(closing);
      settleFocus();
      emit('closed');
      if (!stack.length) surroundings.onAllClosed();
    }

    // The first match wins: a maximized window that is minimized answers `minimized`, and
    // `maximized` again once restored. Hidden windows answer `minimized` as well.
    function getState(): RealPlace['state'] {
      if (!isVisible || isMinimized) return 'minimized';
      if (isFullScreen || isSimpleFullScreen) return 'fullscreen';
      return isMaximized ? 'maximized' : 'normal';
    }

    // The display is found by the normal bounds, so a window fills the screen it was on before. If
    // no display is found, the normal bounds are the answer.
    function getBounds(): Rectangle {
      const display = findDisplay(surroundings.getDisplays(), bounds);
      if (display && (isFullScreen || isSimpleFullScreen)) return display.bounds;
      return display && isMaximized ? display.workArea : bounds;
    }
  }

  // The focus goes to the frontmost window that is visible and not minimized, or to none.
  // `focused` changes before the events, so listeners already see the new state. A destroyed
  // window gets no `blur`.
  function settleFocus() {
    const front = stack.findLast((window) => window.isVisible() && !window.isMinimized());
    if (front === focused) return;
    const left = focused;
    focused = front;
    if (left?.isDestroyed() === false) left.emit('blur');
    front?.emit('focus');
  }

  // On a first display with a work area of 1440 by 875 at 0, 25, a window of 800 by 600 lands at
  // 320, 163. Without a display it lands at 0, 0.
  function centre({ width, height }: WindowOptions): Rectangle {
    const area = surroundings.getDisplays()[0]?.workArea ?? { x: 0, y: 0, width, height };
    const x = Math.round(area.x + (area.width - width) / 2);
    const y = Math.round(area.y + (area.height - height) / 2);
    return { x, y, width, height };
  }

  // Covers the closes under way at the time of the call, not those that begin later.
  return { create, stack, whenClosed: () => Promise.all(closings) };
}

/** The position, if both coordinates are given. */
const pickPosition = ({ x, y }: WindowOptions) =>
  x === undefined || y === undefined ? {} : { x, y };
