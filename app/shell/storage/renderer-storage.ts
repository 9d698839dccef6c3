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
 * Reads and writes page storage through the page of the main window, since the shell has no copy of
 * the user's data. If there is no main window, it is created hidden.
 */
export function createRendererStorage({
  clock,
  getMainWindow,
  createMainWindow,
  showMainWindow,
}: RendererStorageDeps) {
  /**
   * The texts that the page remembers, too. Parsing a long list takes its time, so a parsed value
   * is kept as well.
   */
  const known = new Map<string, KnownText & { value?: unknown }>();

  /** Answers null if the window's page could not be made ready. */
  async function ensureMainWindow({ showWindow = false } = {}): Promise<ShellWindow | null> {
    if (!getMainWindow() || getMainWindow()?.isDestroyed()) createMainWindow({ showWindow });
    const window = await waitForRenderer(getMainWindow(), clock);
    // Another window may have taken its place in the meantime.
    if (!window || window !== getMainWindow()) return null;
    if (showWindow) showMainWindow();
    return window;
  }

  /**
   * With `strict`, the fallback stands only for a missing value, and a failure throws. Otherwise it
   * stands for both.
   */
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

  /** Reads several keys at once. A text that is no JSON is answered as it is. */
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
   * Answers whether the value was written. If an expected value is given, throws `storage_conflict`
   * if another one is stored, and `storage_full` if there is no room.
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

  /** Writes all keys or none. If it fails, throws a code. */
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
    // A newer answer may have arrived in the meantime.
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

  /**
   * Sends only the difference if the page remembers the old text: a new task among thousands is on
   * the screen much sooner.
   */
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

  /**
   * The main window, if it can be asked at once. While the application closes, there is no time to
   * ask first whether it is ready.
   */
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
      // If the page was loaded anew, the script got lost and is sent again.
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
    // The shell gives up a page that hangs, and may do the work again. So the script does nothing
    // if it starts too late.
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

/** If the script throws, `error` is its message. So that is told apart from a page that has gone. */
type Answer = { value?: unknown; error?: string };

const NOT_READY = 'app_not_ready';

/** A script that starts at the last moment still has this long to answer. */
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

/** Logs a failure, unless the application is only starting or closing. */
function warn(message: string, subject: unknown, error: unknown) {
  if (readMessage(error) !== NOT_READY) console.warn(message, subject, error);
}
