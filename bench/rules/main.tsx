/*
 * Times the app's rules for tasks, boards, merging and references on the records in this page's
 * localStorage. `measureRules` first mounts a small React component on the stored task list, then
 * runs the measurements one after the other, each giving rows for the table. The steps share the
 * storage and the mounted `Screen`, so a task added by an early step is also read by later ones.
 * The storage must be filled beforehand, with at least one card on the board.
 */
import { flushSync } from 'react-dom';
import { createRoot } from 'react-dom/client';
import { useAsyncStickyState } from '../../app/src/hooks/useAsyncStickyState';
import type { BoardItem } from '../../app/src/records/card/boardItem';
import { createBoardBacklinkIndexer } from '../../app/src/records/reference/boardBacklinks';
import {
  findTaskByAnyId,
  getBoardItemBacklinks,
  getBoardItemsLinkingTask,
  getTaskBacklinks,
} from '../../app/src/records/reference/referenceGraph';
import { joinReferenceTasks } from '../../app/src/records/reference/referenceTasks';
import { parseBrainDumpText } from '../../app/src/records/task/captureParser';
import type { Task } from '../../app/src/records/task/task';
import { keepChanges } from '../../app/src/storage/keepChanges';
import { parseShared } from '../../app/src/storage/parsedText';
import { mergeSyncedValues } from '../../app/src/sync/merge/mergeSyncedValues';
import { mergeBoardItems, stampBoardItems } from '../../app/src/utils/boardSync';
import { THINGS } from '../heavyUser';
import type { Row } from '../rows';
import { measureReferenceSearch } from './measureReferenceSearch';
import './openSync';

declare global {
  interface Window {
    /** Runs each rule once, in a page that was just opened. */
    measureRules: () => Promise<Row[]>;
  }
}

const TASKS = 'nefo-tasks';

// The array is evaluated from top to bottom, and the two asynchronous steps are awaited in place,
// so no measurements overlap. `tellOtherWindows` comes last because nothing here undoes its call
// of `keepChanges`.
window.measureRules = async () => {
  const screen = mountTaskList();
  return [
    changeTaskList(screen),
    changeTaskList(screen),
    parseTexts(),
    ...mergeBoards(),
    mergeDevices(),
    buildReferenceGraph(),
    await storeEqualText(screen),
    ...(await searchEverything()),
    tellOtherWindows(screen),
  ];
};

/**
 * Links the component with the measurements: `TaskList` writes both fields while it renders, and
 * the functions below read them.
 */
type Screen = { renders: number; add: (task: Task) => void };

/**
 * `flushSync` makes React render before this returns. Otherwise `add` would still be the empty
 * function, and the first change would measure nothing.
 */
function mountTaskList(): Screen {
  const screen: Screen = { renders: 0, add: () => {} };
  const root = createRoot(document.body.appendChild(document.createElement('div')));
  flushSync(() => root.render(<TaskList screen={screen} />));
  return screen;
}

/**
 * Shows only the number of tasks, so that the measured time is spent on the hook and not on
 * drawing a list.
 */
function TaskList({ screen }: { screen: Screen }) {
  const [tasks, update] = useAsyncStickyState<readonly Task[]>([], TASKS);
  screen.renders += 1;
  screen.add = (task) => update((stored) => [...stored, task]);
  return tasks.length;
}

function changeTaskList({ add }: Screen): Row {
  const task = { id: 1, text: 'Call the landlord' };
  // The floor is the bare work: parse the list, append one task, and write the whole text back. A
  // floor of 10 ms gives a goal of 15 ms.
  const floor = time(() => {
    const tasks = readList(TASKS);
    localStorage.setItem(TASKS, JSON.stringify([...tasks, task]));
  });
  // The text above was stored without an announcement, so the hook must also read all of it.
  const measured = time(() => flushSync(() => add(task)));
  return { what: 'changing the task list', measured, floor, goal: floor * 1.5 };
}

/** Compares a change that other windows must be told about with one that they need not know. */
function tellOtherWindows({ add }: Screen): Row {
  const change = () => time(() => flushSync(() => add({ id: Date.now(), text: 'Buy milk' })));
  // This change and the one after `keepChanges` are not recorded, so that the costs of a first
  // call spoil neither the floor nor the measured value.
  change();
  const floor = change();
  keepChanges();
  change();
  return { what: 'a change told to other windows', measured: change(), floor, goal: floor + 1 };
}

function parseTexts(): Row {
  // Index 8 takes the second ending, as 8 % 7 is 1. The index is also part of the text, so that
  // the parser does not get the same few texts again and again.
  const dates = ['', ' @明天', '', ' @tomorrow 8pm', ' @周五晚上8点', ' @12.25 @14:30', ' @home'];
  const texts = Array.from(
    { length: 10_000 },
    (_, index) => `${THINGS[index % THINGS.length]} ${index}${dates[index % dates.length]}`,
  );
  const measured = time(() => texts.map((text) => parseBrainDumpText(text)));
  return { what: 'parsing 10,000 task texts', measured, goal: 500 };
}

function mergeBoards(): Row[] {
  const here = stampBoardItems([], readList<BoardItem>('nefo-pasteboard'));
  const there = stampBoardItems(
    here,
    here.map((card) => ({ ...card, content: `${card.content}!`, pinned: !card.pinned })),
  );
  return [
    ['merging two equal boards', here] as const,
    ['merging two boards that differ', there] as const,
  ].map(([what, other]) => {
    // Cloned outside the timed call. In the first case both sides would otherwise be the very same
    // array, which two devices never have.
    const [left, right] = [structuredClone(here), structuredClone(other)];
    return { what, measured: time(() => mergeBoardItems(left, right)), goal: 50 };
  });
}

/** Merges the changes of another device, where one record in a hundred is different, as a sync does. */
function mergeDevices(): Row {
  const cards = stampBoardItems([], readList<BoardItem>('nefo-pasteboard'));
  const lists: [string, string][] = [
    ['nefo-pasteboard', JSON.stringify(cards)],
    ...[TASKS, 'nefo-archived-tasks', 'nefo-cancelled-tasks'].map((key): [string, string] => [
      key,
      localStorage.getItem(key) ?? '[]',
    ]),
  ];
  // The page has parsed its own lists before, while those of the other device arrive as texts.
  const here = Object.fromEntries(lists.map(([key, text]) => [key, parseShared(key, text)]));
  const updatedAt = new Date().toISOString();
  const there = Object.fromEntries(
    lists.map(([key, text]) => {
      const list: BoardItem[] = JSON.parse(text);
      // Changes the records at 0, 100, 200 and so on: three in a list of 250, and still one in a
      // list of 5.
      const changed = list.map((record, index) =>
        index % 100 ? record : { ...record, pinned: !record.pinned, updatedAt },
      );
      // Only the board is stamped against its previous list. The changed tasks carry just their
      // new `updatedAt`.
      return [key, key === 'nefo-pasteboard' ? stampBoardItems(list, changed) : changed];
    }),
  );
  const measured = time(() => mergeSyncedValues(here, there));
  return { what: 'merging two devices', measured, goal: 50 };
}

function buildReferenceGraph(): Row {
  const cards = readList<BoardItem>('nefo-pasteboard');
  const active = readList<Task>(TASKS);
  const archived = readList<Task>('nefo-archived-tasks');
  const cancelled = readList<Task>('nefo-cancelled-tasks');
  // Both casts rely on filled lists: without a card, `card.id` below would throw.
  const [task, card] = [active[0] as Task, cards[0] as BoardItem];
  // The first query of each kind reads all records.
  const measured = time(() => {
    // A new indexer for this call, so that it cannot reuse an index of its own from before.
    createBoardBacklinkIndexer()(active, archived, cancelled);
    const tasks = joinReferenceTasks(active, archived, cancelled);
    findTaskByAnyId(tasks, task.id);
    getTaskBacklinks(task, tasks);
    getBoardItemsLinkingTask(cards, task);
    getBoardItemBacklinks(cards, card.id);
  });
  return { what: 'building the reference graph', measured, goal: 50 };
}

function searchEverything(): Promise<Row[]> {
  return measureReferenceSearch(
    stampBoardItems([], readList<BoardItem>('nefo-pasteboard')),
    readList(TASKS),
    readList('nefo-archived-tasks'),
    readList('nefo-cancelled-tasks'),
  );
}

async function storeEqualText(screen: Screen): Promise<Row> {
  const before = screen.renders;
  const text = localStorage.getItem(TASKS) ?? '';
  // A window gets no storage event for its own writes, so they are made through a frame of the
  // same origin.
  const frame = document.body.appendChild(document.createElement('iframe'));
  const storage = frame.contentWindow?.localStorage;
  // The browser fires no event if the stored text is the same as before, so it is changed in between.
  storage?.setItem(TASKS, '[]');
  storage?.setItem(TASKS, text);
  // The events arrive in a later task, so listening after the writes is soon enough. The event for
  // '[]' is passed over, as its value differs from the text.
  await new Promise<void>((resolve) => {
    addEventListener('storage', ({ newValue }) => newValue === text && resolve());
  });
  // Gives a render that the event has caused one frame to happen and be counted.
  await new Promise(requestAnimationFrame);
  return {
    what: 'renders for an equal text',
    measured: screen.renders - before,
    goal: 0,
    unit: '',
  };
}

/**
 * Only for synchronous work: a promise returned by `run` would not be waited for. `gc` exists only
 * if the browser was started with it exposed, and is skipped otherwise.
 */
function time(run: () => void): number {
  // Collects garbage first, so that it does not interrupt the measurement.
  globalThis.gc?.();
  const start = performance.now();
  run();
  return performance.now() - start;
}

/**
 * Parses anew at every call, so callers get objects of their own. A missing key counts as an empty
 * list.
 */
function readList<Entry>(key: string): Entry[] {
  return JSON.parse(localStorage.getItem(key) ?? '[]');
}
