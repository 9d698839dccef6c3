import type { Clock, ShellWindow } from '../runtime/desktopRuntime';
import { waitForFirst } from '../runtime/waitForFirst';
import { hasLoaded, RENDERER_TIMEOUT_MS, waitForRenderer } from './renderer-ready';
import {
  buildRendererStorageBatchWriteScript,
  buildRendererStorageChangeScript,
  buildRendererStorageReadScript,
  buildRendererStorageWriteScript,
  type KnownText,
  type StorageBatchWrite,
} from './renderer-storage-scripts';
import { applyChange, findChange, type TextChange } from './text-change';

type RendererStorageDeps = {
  clock: Clock;
  getMainWindow: () => ShellWindow | null;
  createMainWindow: (options: { showWindow: boolean }) => unknown;
  showMainWindow: () => void;
};

/**
 * The shell keeps no data of the user's: it reads and writes page storage through the page of the
 * main window, which is created hidden where there is none.
 */
export function createRendererStorage({
  clock,
  getMainWindow,
  createMainWindow,
  showMainWindow,
}: RendererStorageDeps) {
  /** With what a text says, once somebody has asked: reading a long list takes its time. */
  const known = new Map<string, KnownText & { value?: unknown }>();

  /** Null when its page could not be made ready. */
  async function ensureMainWindow({ showWindow = false } = {}): Promise<ShellWindow | null> {
    if (!getMainWindow() || getMainWindow()?.isDestroyed()) createMainWindow({ showWindow });
    const window = await waitForRenderer(getMainWindow(), clock);
    // Another one may have taken its place meanwhile.
    if (!window || window !== getMainWindow()) return null;
    if (showWindow) showMainWindow();
    return window;
  }

  /** Strictly, only a missing value gives the fallback, and each failure throws. */
  async function readRendererStorageItem(
    key: string,
    fallback: unknown = null,
    { strict = false } = {},
  ): Promise<unknown> {
    try {
      const [text] = await readTexts([key]);
      return text ? parse(key, text) : fallback;
    } catch (error) {
      if (strict) throw error;
      warn('[DesktopTheme] Failed reading storage key:', key, error);
      return fallback;
    }
  }

  /** What is no JSON is given as its text. */
  async function readRendererStorageItems(
    keys: readonly unknown[] = [],
    { strict = false } = {},
  ): Promise<Record<string, unknown>> {
    const asked = keys.filter((key) => typeof key === 'string').filter((key) => key.trim());
    if (!asked.length) return {};
    try {
      const texts = await readTexts(asked);
      return Object.fromEntries(asked.map((key, index) => [key, parseAny(key, texts[index])]));
    } catch (error) {
      if (strict) throw new Error(NOT_READY);
      warn('[TAVRIN API] Failed reading renderer storage snapshot:', asked, error);
      return {};
    }
  }

  async function readRendererJsonStorage(
    key: string,
    fallback: readonly unknown[] = [],
  ): Promise<readonly unknown[]> {
    try {
      const [text] = await readTexts([key]);
      const value = text ? parse(key, text) : fallback;
      return Array.isArray(value) ? value : fallback;
    } catch (error) {
      warn('[QuickAdd] Failed reading storage key:', key, error);
      return fallback;
    }
  }

  /**
   * Answers whether it was written. With an expected value, throws `storage_conflict` unless that is
   * what is stored, and `storage_full` where there is no room.
   */
  async function writeRendererStorageItem(
    key: string,
    value: unknown,
    options: { expectedValue?: unknown } = {},
  ): Promise<boolean> {
    try {
      if (await changeText(key, value, options.expectedValue)) return true;
      await run(buildRendererStorageWriteScript(key, value, options));
      return true;
    } catch (error) {
      const message = readMessage(error);
      if (message === NOT_READY) return false;
      if ('expectedValue' in options) {
        throw new Error(isLackOfRoom(message) ? 'storage_full' : 'storage_conflict');
      }
      warn('[Settings] Failed writing storage key:', key, error);
      return false;
    }
  }

  /** Writes all keys or none. Throws a code when it could not. */
  async function writeRendererStorageBatch(
    writes: readonly StorageBatchWrite[],
    { canWrite = () => true }: { canWrite?: () => boolean } = {},
  ): Promise<true> {
    try {
      await run(buildRendererStorageBatchWriteScript(writes), () => {
        if (!canWrite()) throw new Error('writes_disabled');
      });
      return true;
    } catch (error) {
      const message = readMessage(error);
      const code = BATCH_FAILURES.find((code) => message.includes(code));
      throw new Error(code ?? (isLackOfRoom(message) ? 'storage_full' : 'storage_write_failed'));
    }
  }

  return {
    ensureMainWindow,
    readRendererStorageItem,
    readRendererStorageItems,
    readRendererJsonStorage,
    writeRendererStorageItem,
    writeRendererStorageBatch,
  };

  async function readTexts(keys: readonly string[]): Promise<(string | null)[]> {
    const before = keys.map((key) => known.get(key));
    const version = Math.random();
    const versions = before.map((text) => text?.version);
    const script = buildRendererStorageReadScript(keys, version, versions);
    const answers = await run(script);
    return (answers as (string | TextChange | null)[]).map((answer, index) => {
      const key = keys[index] ?? '';
      const { text: old = '', value } = before[index] ?? {};
      const isText = typeof answer === 'string' || !answer;
      const text = isText ? answer : applyChange(old, answer);
      if (text !== null) known.set(key, { version, text, value: text === old ? value : undefined });
      return text;
    });
  }

  function parse(key: string, text: string): unknown {
    const newest = known.get(key);
    // Another answer may have come meanwhile.
    if (newest?.text !== text) return JSON.parse(text);
    newest.value ??= JSON.parse(text);
    return newest.value;
  }

  function parseAny(key: string, text: string | null = null): unknown {
    try {
      return text === null ? null : parse(key, text);
    } catch {
      return text;
    }
  }

  /** A task among thousands is on the screen much sooner when only its own text travels. */
  async function changeText(key: string, value: unknown, expected: unknown): Promise<boolean> {
    const before = known.get(key);
    const isKnown = before && expected !== undefined && before.value === expected;
    const text = isKnown && JSON.stringify(value);
    if (!text) return false;
    const version = Math.random();
    const change = findChange(before.text, text);
    const isChanged = await run(
      buildRendererStorageChangeScript(key, version, before.version, change),
    );
    if (isChanged !== true) return false;
    known.set(key, { version, text, value });
    return true;
  }

  /** To be asked at once: while the application closes, there is time for one question only. */
  function findLoadedWindow(): ShellWindow | null {
    const window = getMainWindow();
    return window && !window.isDestroyed() && hasLoaded(window) ? window : null;
  }

  async function run(script: string, check = () => {}): Promise<unknown> {
    const caught = `(() => {
      try { localStorage.length; } catch { return null; }
      try { return { value: ${script} }; } catch (error) { return { error: error.message }; }
    })()`;
    const answer =
      (await ask(findLoadedWindow() ?? (await ensureMainWindow()), caught, check)) ??
      // A page that is loaded anew takes the script with it.
      (await ask(await ensureMainWindow(), caught, check));
    if (!answer) throw new Error(NOT_READY);
    if (answer.error !== undefined) throw new Error(answer.error);
    return answer.value;
  }

  async function ask(
    window: ShellWindow | null,
    script: string,
    check: () => void,
  ): Promise<Answer | null> {
    if (!window) throw new Error(NOT_READY);
    check();
    // A page that had hung would write late what was given up, and perhaps done again meanwhile.
    const latest = clock.now() + RENDERER_TIMEOUT_MS - LONGEST_SCRIPT_MS;
    const inTime = `Date.now() < ${latest} ? ${script} : null`;
    return waitForFirst<Answer | null>((settle) => {
      const giveUp = () => settle({ error: NOT_READY });
      window.page.run(inTime).then(
        (answer) => settle(answer as Answer),
        () => settle(null),
      );
      return [window.on('closed', giveUp), clock.after(RENDERER_TIMEOUT_MS, giveUp)];
    });
  }
}

/** What a script threw comes as its message, apart from what happened to the page. */
type Answer = { value?: unknown; error?: string };

const NOT_READY = 'app_not_ready';

/** What a page begins at the last moment still has to answer in time. */
const LONGEST_SCRIPT_MS = 1000;

const BATCH_FAILURES = [
  NOT_READY,
  'writes_disabled',
  'storage_conflict',
  'storage_recovery_conflict',
  'storage_recovery_invalid',
];

const isLackOfRoom = (message: string) => /quota/i.test(message);

const readMessage = (error: unknown) => (error instanceof Error ? error.message : String(error));

/** That the application is starting or closing is no failure. */
function warn(message: string, subject: unknown, error: unknown) {
  if (readMessage(error) !== NOT_READY) console.warn(message, subject, error);
}
