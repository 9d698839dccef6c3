import { createHash } from 'node:crypto';
import type { Device } from './createDevice';
import type { openPage } from './page';

/** Runs the built page with these in the place of the browser's own globals. */
export type RunPage = (globals: Record<string, unknown>) => { openPage: typeof openPage };

export type DeviceWindow = {
  page: ReturnType<typeof openPage>;
  tell: (type: string) => void;
  show: (isShown: boolean) => void;
  reload: () => void;
  crash: () => void;
  /** Lets the window crash after so many more writes. */
  crashAfter: (writes: number) => void;
  hear: (change: StorageChange) => void;
};

type StorageChange = { key: string; oldValue: string | null; newValue: string | null };

/** A window runs the application's own code over its device's storage, clock, locks and network. */
export function openWindow(device: Device): DeviceWindow {
  const { texts, windows, locks, time, pick } = device;
  const events = new EventTarget();
  const document = Object.assign(new EventTarget(), { hidden: false });
  const timers: (() => void)[] = [];
  let isClosed = false;
  let writesLeft = Number.POSITIVE_INFINITY;
  let isFull = false;

  const methods = {
    getItem: (key: string) => texts.get(key) ?? null,
    setItem: (key: string, text: string) => write(key, text),
    removeItem: (key: string) => write(key, null),
  };
  const localStorage = new Proxy(methods, {
    ownKeys: () => [...texts.keys()],
    getOwnPropertyDescriptor: (_, key) =>
      texts.has(String(key)) ? { enumerable: true, configurable: true } : undefined,
  });
  const globals: Record<string, unknown> = {
    localStorage,
    document,
    StorageEvent,
    Date: class extends Date {
      constructor(...given: []) {
        super(...(given.length ? given : ([device.now()] as unknown as [])));
      }
      static override now = device.now;
    },
    Math: Object.create(Math, { random: { value: () => pick([0, 0.3, 0.6, 0.9]) } }),
    console: { log() {}, warn() {}, error() {} },
    crypto: { randomUUID: () => crypto.randomUUID(), subtle: { digest } },
    navigator: {
      locks: locks.forWindow(() => isClosed),
      get onLine() {
        return device.isOnline;
      },
    },
    setTimeout(run: (...given: unknown[]) => void, after = 0, ...given: unknown[]) {
      const isDropped = () => isClosed;
      // A busy page may run a timer late, after other work and after more steps of its user.
      return timers.push(
        time.startTimer(() => run(...given), after || pick([0, 5, 50, 400]), isDropped),
      );
    },
    clearTimeout: (timer: number) => timers[timer - 1]?.(),
    async fetch(address: string, request: RequestInit) {
      // The page sends by this function only while it closes, and browsers take no more from it then.
      if (String(request.body).length > 65_536) throw new TypeError('Failed to fetch');
      return device.network(new Request(address, request));
    },
    /** The user's answer when the trash has no room for a record: whether to delete it for good. */
    confirm: () => pick([true, false]),
    addEventListener: events.addEventListener.bind(events),
    removeEventListener: events.removeEventListener.bind(events),
    dispatchEvent: events.dispatchEvent.bind(events),
  };
  Object.setPrototypeOf(globals, globalThis);
  Object.assign(globals, { window: globals, globalThis: globals });

  const { account, checkpoints, runPage, isOld } = device;
  const window: DeviceWindow = {
    page: runPage(globals).openPage({
      ...account,
      checkpoints,
      isOld,
      isSignedIn: device.isSignedIn,
    }),
    tell: (type) => void events.dispatchEvent(new Event(type)),
    show(isShown) {
      document.hidden = !isShown;
      document.dispatchEvent(new Event('visibilitychange'));
    },
    reload() {
      window.tell('beforeunload');
      window.crash();
      device.openWindow();
    },
    crash() {
      isClosed = true;
      windows.delete(window);
      locks.release();
    },
    crashAfter(writes) {
      writesLeft = writes;
    },
    hear(change) {
      const details = { ...change, storageArea: localStorage };
      if (!isClosed) events.dispatchEvent(new StorageEvent('storage', details));
    },
  };
  windows.add(window);
  return window;

  function write(key: string, newValue: string | null) {
    const oldValue = texts.get(key) ?? null;
    if (oldValue === newValue) return;
    if (writesLeft-- <= 0 && !isFull) window.crash();
    // Code of a crashed window may still run here, but can't write any more.
    if (isClosed) throw new DOMException('The window has crashed', 'InvalidStateError');
    const growth = (newValue?.length ?? 0) - (oldValue?.length ?? -key.length);
    if (growth > 0 && device.countUsed() + growth > device.room) {
      // Once a list has found no room, others have to shrink before it can grow, and there is no room for a
      // copy of the tasks that move between them. A crash in that very moment loses these, and nothing can
      // prevent it. So the window crashes only after the code that is running has ended. Where a sync has
      // asked by this key whether all lists will fit, and they won't, none may shrink, and a crash is harmless.
      isFull = key !== 'tavrin-room';
      queueMicrotask(() => {
        isFull = false;
      });
      throw new DOMException('The quota has been exceeded', 'QuotaExceededError');
    }
    if (newValue === null) texts.delete(key);
    else texts.set(key, newValue);
    for (const other of windows) {
      const tell = () => other.hear({ key, oldValue, newValue });
      if (other !== window) time.startTimer(tell, pick([1, 5, 90]));
    }
  }
}

class StorageEvent extends Event {
  constructor(type: string, details: object) {
    super(type);
    Object.assign(this, details);
  }
}

/** Hashes at once. If it took real time, the same seed could lead to another order of events. */
const digest = async (_name: string, data: Uint8Array) =>
  createHash('sha256').update(data).digest();
