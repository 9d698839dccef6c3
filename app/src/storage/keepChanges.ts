import { BOARD_KEY } from '../utils/boardSync';
import { createUuid } from '../utils/createUuid';
import { followMovedTasks } from './followMovedTasks';
import { followTrashedCards } from './followTrashedCards';
import { isOfFormerTime } from './formerUser';
import { holdLock } from './holdLock';
import { getLastText } from './parsedText';
import { quietStorage, WRITTEN_KEY } from './quietStorage';
import { IMPORT_KEY } from './replaceTexts';
import { reportLocalFailure } from './reportLocalFailure';
import {
  findChanges,
  forgetChanges,
  forgetMoved,
  hasRemoved,
  type Notes,
  noteChanges,
  restoreChanges,
  takeMissed,
} from './storedChanges';
import { readWithParts, stringifyWithParts } from './storedParts';
import { parseOr, readText, writeText } from './storedText';
import type { News, openUnwritten } from './unwrittenChanges';

type Kept = {
  notes: Notes;
  /** What was heard since storage was last compared with the notes. */
  news: News[];
  /** When the last news came, by a clock that nobody can set. */
  heardAt: number;
  /** Whether some of it comes from a page that closed before the other windows opened. */
  isOnlyKnownHere?: boolean;
  timer?: ReturnType<typeof setTimeout>;
};

/** A page that closes leaves its latest news under a key that begins with this. */
const LEFT = 'tavrin-left-changes-';
/** Each window holds a lock whose name begins with this and tells since when it hears the news. */
const HEARING = 'tavrin-hearing-since-';
/** By then, windows that were closing when a new one opened are gone. */
const TAKE_AFTER_MS = 2000;

/** After this pause, each window sees what the others have stored. */
const REST_MS = 200;
/** Older changes are forgotten, so that two windows can't correct each other for ever. */
const KEEP_MS = 5000;
/** Where windows hear of each other late, changes are remembered for so many times the delay. */
const KEEP_PER_DELAY = 10;
const MINUTE_MS = 60_000;

/**
 * Browsers hand stored texts on with a delay. Two windows that write in the same moment start from the
 * same text, and one of the changes would be lost. So each window tells the others what it changed,
 * and the first to miss any of it in storage puts it back. If all of them close before that, the next
 * window does.
 */
export function keepChanges() {
  const channel = openChannel();
  if (!channel) return;
  const windowName = createUuid();
  const keys = new Map<string, Kept>();
  let isNew = true;
  let latest = 0;
  /** What this page leaves for the next window. Null until it closes. */
  let left: News[] | null = null;
  /** Where closed pages have left news that this one has heard, too. It may close itself before it has put them back. */
  const leftByOthers = new Set<string>();
  /** How long news took to come here. Each entry took longer than all news after it. */
  let delays: { ms: number; heardAt: number }[] = [];
  let unwritten: Awaited<ReturnType<typeof openUnwritten>> | undefined;
  /** What it has to know once it has loaded. Null if it won't load. */
  let early: Parameters<typeof noteWritten>[] | null = navigator.locks ? [] : null;

  channel.addEventListener('message', ({ data }: MessageEvent<News>) => {
    const at = Number.parseFloat(data.at);
    if (data.key) {
      noteDelay(Date.now() - at);
      hear(data);
    } else if (at < latest) tellTime();
    else latest = at;
  });
  tellTime();
  window.addEventListener('local-storage', ({ key, oldValue, newValue }) => {
    if (key === IMPORT_KEY) {
      keys.clear();
      forgetWritten();
    }
    if (!key || oldValue === newValue) return;
    // A program that writes from outside the page may not tell the former text, and a new key has none.
    tell(key, oldValue ?? getLastText(key) ?? null, newValue);
  });
  window.addEventListener('storage', ({ key, newValue }) => {
    if (key?.startsWith(LEFT) && newValue && !isNew) leftByOthers.add(key);
    // An import and a clearing of the whole storage tell no single changes, and nothing may be put back after them.
    if (key === null || key === IMPORT_KEY) keys.clear();
    else if (keys.has(key)) waitForRest(key);
  });
  window.addEventListener('pagehide', () => {
    left = [...keys.values()].flatMap(({ news }) => news);
    // A page that the browser keeps for its back button hears nothing meanwhile.
    keys.clear();
    leaveNews(left);
    void unwritten?.flush(true);
  });
  window.addEventListener('pageshow', () => {
    left = null;
    // The page goes on, also when its tab comes back to it. The next window would undo what it changes from now on.
    quietStorage.removeItem(LEFT + windowName);
  });
  // Pages without a secure origin have no locks, and can't tell whether another window has heard the news.
  if (navigator.locks) {
    void holdLock(`${HEARING}${Date.now()} ${windowName}`, () => new Promise(() => {}));
    setTimeout(takeLeftNews, TAKE_AFTER_MS);
  }

  function tell(key: string, oldText: string | null, newText: string | null) {
    const before = readWithParts(key, oldText);
    const after = readWithParts(key, newText);
    if (!before || !after) return;
    const changes = findChanges(before, after, Date.now());
    if (!changes.length) return;
    const news = { key, at: createStamp(), changes };
    channel?.postMessage(news);
    // Whoever clears something wants nothing of it back.
    if (newText === null) forgetWritten();
    else noteWritten(key, after, changes, news.at);
    if (!left) {
      hear(news);
      if (hasRemoved(changes)) forgetMoved(waitForRest(key).notes, before, news.at);
      return;
    }
    // Editors store their texts while the page closes, several of them in one millisecond.
    latest = Number.parseFloat(news.at);
    left.push(news);
    leaveNews(left);
    void unwritten?.flush(true);
  }

  function noteWritten(...change: Parameters<NonNullable<typeof unwritten>['note']>) {
    if (unwritten) unwritten.note(...change);
    else early?.push(change);
  }

  function forgetWritten() {
    early &&= [];
    // Takes no more room than before.
    if (quietStorage.getItem(WRITTEN_KEY)) quietStorage.setItem(WRITTEN_KEY, createUuid());
  }

  async function findLost(opened: number): Promise<News[]> {
    try {
      unwritten = await (await import('./unwrittenChanges')).openUnwritten(opened);
      return unwritten.lost;
    } catch {
      // The device is offline. The next page finds it.
      return [];
    } finally {
      for (const change of early ?? []) unwritten?.note(...change);
      early = null;
    }
  }

  function leaveNews(news: readonly News[]) {
    if (!navigator.locks || !news.length || isOfFormerTime()) return;
    try {
      quietStorage.setItem(LEFT + windowName, JSON.stringify(news));
    } catch {
      // Without room for it, the changes are as safe as in a window that crashes.
    }
  }

  async function takeLeftNews() {
    isNew = false;
    const names = Object.keys(localStorage).filter((name) => name.startsWith(LEFT));
    const news = names.flatMap((name) => parseOr<News[]>(readText(name), []));
    names.forEach(quietStorage.removeItem);
    const { held = [] } = await navigator.locks.query();
    const starts = held.flatMap(({ name = '' }) =>
      name.startsWith(HEARING) ? Number.parseFloat(name.slice(HEARING.length)) : [],
    );
    // A window that has heard the news itself knows more than this one, which could undo later changes.
    const since = Math.min(...starts);
    const lost = await findLost(since);
    const isLatest = ({ key, at }: News) => !lost.some((one) => one.key === key && one.at > at);
    const missed = news.filter((item) => since > Number.parseFloat(item.at) && isLatest(item));
    missed.push(...lost);
    // Several windows may have left the same news, and an added record must be heard of only once.
    for (const item of new Map(missed.map((item) => [item.at, item])).values()) {
      hear(item).isOnlyKnownHere = true;
    }
  }

  /**
   * A window that opens after the clock was set back is told the time of the others, or its changes would seem older
   * than theirs.
   */
  function tellTime() {
    channel?.postMessage({ key: '', at: createStamp(), changes: [] });
  }

  /** Later than all that this window has heard of, also when the clock was set back. */
  function createStamp() {
    return `${Math.max(Date.now(), latest + 0.001).toFixed(3)} ${windowName}`;
  }

  function noteDelay(ms: number) {
    delays = [...delays.filter((delay) => delay.ms > ms), { ms, heardAt: Date.now() }];
  }

  function hear(item: News): Kept {
    const { key, at, changes } = item;
    const kept = waitForRest(key);
    const { notes, news } = kept;
    kept.heardAt = performance.now();
    latest = Math.max(latest, Number.parseFloat(at));
    noteChanges(notes, changes, at);
    news.push(item);
    return kept;
  }

  function waitForRest(key: string): Kept {
    const kept: Kept = keys.get(key) ?? { notes: new Map(), news: [], heardAt: 0 };
    keys.set(key, kept);
    // Old notes must not undo an unannounced change, such as a default that a page stores.
    if (!kept.timer) forgetOldChanges(kept);
    clearTimeout(kept.timer);
    kept.timer = setTimeout(putBack, REST_MS * (1 + Math.random()), key);
    return kept;
  }

  function forgetOldChanges({ notes, heardAt }: Kept) {
    const slowest = delays.find(({ heardAt }) => heardAt > Date.now() - MINUTE_MS)?.ms ?? 0;
    const keepMs = Math.min(Math.max(KEEP_MS, slowest * KEEP_PER_DELAY), MINUTE_MS);
    // If the clock was set back since, the notes seem to come from the future.
    if (performance.now() - heardAt > keepMs) notes.clear();
    else forgetChanges(notes, String(Math.max(Date.now(), latest) - keepMs));
  }

  function putBack(key: string) {
    const kept = keys.get(key);
    if (!kept) return;
    kept.timer = undefined;
    // What the pages before have left is still to come. If this page closes earlier, the next one must not take that for
    // the latest news.
    if (!isNew) kept.news = [];
    leftByOthers.forEach(quietStorage.removeItem);
    leftByOthers.clear();
    const stored = readWithParts(key, readText(key));
    const restored = stored && restoreChanges(stored, kept.notes);
    const missed = takeMissed(kept.notes, windowName);
    forgetOldChanges(kept);
    try {
      if (restored && restored !== stored) {
        const text = stringifyWithParts(key, restored);
        if (kept.isOnlyKnownHere) {
          // Is told as a new change, or the others would take it away again.
          kept.notes.clear();
          writeText(key, text);
        } else {
          // On this news, the other windows wait for the text instead of writing the same.
          channel?.postMessage({ key, at: createStamp(), changes: [] });
          // Given as its own basis, the text doesn't count as a change by this window.
          writeText(key, text, 'local', text);
          noteWritten(key, restored, findChanges(stored, restored, Date.now()), createStamp());
        }
      }
      kept.isOnlyKnownHere = false;
      (key === BOARD_KEY ? followTrashedCards : followMovedTasks)(missed);
    } catch (error) {
      keys.delete(key);
      reportLocalFailure(error);
    }
  }
}

/** Some browsers give no channel to a page that another site embeds. */
function openChannel(): BroadcastChannel | null {
  try {
    return new BroadcastChannel('tavrin-changes');
  } catch {
    return null;
  }
}
