/*
 * Runs a real EdgeDock on windows, pages, displays and a channel that exist in memory, so that
 * tests need no desktop. The options handed to the dock and the object handed to the test share
 * the same closure variables: a new pointer or display list is what the dock gets at its next
 * question. Actions go through the listener that the dock has registered, as those of its pages
 * would. The state file is a real one, in a fresh temporary directory for each dock.
 */
import { mkdtempSync, readFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { vi } from 'vitest';
import type { EdgeDockActionPayload, EdgeSurface } from '../../src/bridge/edgeDock';
import { createEvents } from '../runtime/createEvents';
import { createPageEvents } from '../runtime/createPageEvents';
import type {
  Cancellable,
  Display,
  Point,
  Rectangle,
  Sender,
  ShellPage,
  ShellWindow,
  WindowEvent,
} from '../runtime/desktopRuntime';
import type { EdgeDockOptions } from './dock-state';
import { EdgeDock } from './edge-dock';

export const DISPLAY: Display = {
  id: 1,
  bounds: { x: 0, y: 0, width: 1440, height: 900 },
  workArea: { x: 0, y: 25, width: 1440, height: 875 },
};

/**
 * A dock whose screen, pointer and time are in the test's hand. Its pages load at once and draw
 * nothing. Call `vi.useFakeTimers()` before, and let time go by with `vi.advanceTimersByTime`.
 */
export function createFakeDock(options: Partial<EdgeDockOptions> = {}) {
  const statePath = join(mkdtempSync(join(tmpdir(), 'dock-')), 'edge-dock.json');
  const changes: object[] = [];
  const modules: string[] = [];
  const windows: Partial<Record<EdgeSurface, FakeWindow>> = {};
  const displayEvents = createEvents<{ change: [] }>();
  let displays = [DISPLAY];
  let pointer: Point = { x: 700, y: 600 };
  let answer: (sender: Sender, payload: unknown) => unknown = () => undefined;
  let focused: { emit: (event: WindowEvent) => void } | undefined;
  let isHandled = true;

  // The test's options come last, so they replace a default as a whole. A replaced `displays` no
  // longer follows setDisplays, and with another `statePath`, readFile still reads the temporary
  // file.
  const dock = new EdgeDock({
    platform: 'darwin',
    clock: {
      now: Date.now,
      // The global timer functions are looked up at each call, but `now` is taken once, when the
      // dock is created. With fake timers switched on later, it would go on telling the real time.
      after: (milliseconds, run) => stopTimer(setTimeout(run, milliseconds)),
      every: (milliseconds, run) => stopTimer(setInterval(run, milliseconds)),
    },
    windows: { create: ({ width, height }) => createFakeWindow({ x: 0, y: 0, width, height }) },
    displays: {
      list: () => displays,
      pointer: () => pointer,
      onChange: (listener) => displayEvents.on('change', listener),
    },
    channels: {
      handle(_channel, listener) {
        answer = listener;
        return () => {
          isHandled = false;
        };
      },
    },
    placeIslandWindow: null,
    getMediaWindows: () => [],
    openExternal: () => {},
    async load(window, surface) {
      windows[surface] = window as FakeWindow;
      // Puts the load event off by one microtask, so that it does not fire while the caller is
      // still inside its call of load.
      await null;
      (window as FakeWindow).finishLoading();
    },
    pageSettings: { allowAutoplay: true },
    statePath,
    onChange: (change) => changes.push(change),
    onModuleChange: (module) => modules.push(module),
    onError: (_message, error) => {
      throw error;
    },
    reducedMotion: true,
    ...options,
  });

  return {
    dock,
    windows,
    /** What the dock has told the shell: changes of its place, and opened modules. */
    changes,
    modules,
    statePath,
    readFile: () => JSON.parse(readFileSync(statePath, 'utf8')),
    movePointer(x: number, y: number) {
      pointer = { x, y };
    },
    setDisplays(next: Display[]) {
      // The list changes before the event, so a listener that asks for the displays gets the new
      // ones.
      displays = next;
      displayEvents.emit('change');
    },
    /** Sends an action as one of the dock's pages does. */
    ask: (payload: EdgeDockActionPayload, sender: Partial<Sender> = {}) =>
      answer(
        { pageId: windows.rail?.page.id ?? 0, address: '', isTopFrame: true, ...sender },
        payload,
      ),
    isHandled: () => isHandled,
    getFocused: () => focused,
  };

  function createFakeWindow(start: Rectangle) {
    const events = createEvents<Record<WindowEvent, [Cancellable]>>();
    const pageEvents = createPageEvents();
    const emit = (event: WindowEvent) => events.emit(event, { cancel() {} });
    // Window and page share one id, which is also what `ask` sends as the page id of the rail.
    const id = ++lastId;
    let bounds = start;
    let isVisible = false;
    let isDestroyed = false;
    let isLoading = true;
    let isFull = false;

    const focus = (next?: typeof focused) => {
      const left = focused;
      if (left === next) return;
      // The new owner is set before the events go out, so a listener that calls isFocused gets the
      // new answer. The blur comes before the focus.
      focused = next;
      left?.emit('blur');
      next?.emit('focus');
    };
    const page = {
      id,
      isLoading: () => isLoading,
      send: vi.fn(),
      run: vi.fn(async (): Promise<unknown> => null),
      embeds: () => [],
      focus() {},
      getAddress: () => '',
      ...pageEvents.subscriptions,
    };
    const window = {
      id,
      page: page as typeof page & ShellPage,
      emit,
      pageEvents,
      /** These record what the dock has set on the window. */
      level: vi.fn(),
      material: vi.fn(),
      clickThrough: vi.fn(),
      finishLoading() {
        if (isDestroyed) return;
        isLoading = false;
        pageEvents.emit('load');
      },
      isDestroyed: () => isDestroyed,
      isVisible: () => isVisible,
      isFocused: () => focused === window,
      getBounds: () => bounds,
      setBounds(next: Rectangle) {
        bounds = next;
        // Fires even if the frame is the same as before, so counting these events shows how often
        // the dock has placed the window.
        emit('move');
      },
      show() {
        isVisible = true;
        focus(window);
      },
      showInactive() {
        isVisible = true;
      },
      hide() {
        isVisible = false;
        if (focused === window) focus();
      },
      destroy() {
        // Hiding comes first: a focused window emits its blur while isDestroyed is still false.
        window.hide();
        isDestroyed = true;
      },
      isFullScreen: () => false,
      isSimpleFullScreen: () => isFull,
      setSimpleFullScreen(next: boolean) {
        isFull = next;
      },
      // Drops the flag and records just what follows it, for example 'screen-saver' and 1.
      setAlwaysOnTop: (_onTop: boolean, ...level: unknown[]) => window.level(...level),
      setVisibleOnAllWorkspaces() {},
      setMaterial: (material: unknown) => window.material(material),
      setClickThrough: (...change: unknown[]) => window.clickThrough(...change),
      on: events.on,
    };
    return window as typeof window & ShellWindow;
  }

  type FakeWindow = ReturnType<typeof createFakeWindow>;
}

/** Creates a dock that is switched on and has loaded its panel. */
export async function openDock(options?: Partial<EdgeDockOptions>) {
  const play = createFakeDock(options);
  play.dock.setEnabled(true);
  // The async variant also lets promises settle between timers, which the load above depends on.
  await vi.advanceTimersByTimeAsync(320);
  const { rail, panel } = play.windows;
  if (!rail || !panel) throw new Error('The dock has made no windows');
  // These two are the windows of this moment. If the dock creates a new one, it appears in
  // `windows`, while `rail` and `panel` keep the old ones.
  return { ...play, rail, panel };
}

/**
 * Counts on across all docks of a test file. The first id is 1, so the 0 that `ask` sends without
 * a rail belongs to no window.
 */
let lastId = 0;

/**
 * Serves intervals too, since clearTimeout ends both kinds of timer.
 */
const stopTimer = (timer: NodeJS.Timeout) => () => clearTimeout(timer);
