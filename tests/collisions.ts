import { type Browser, type BrowserContext, chromium, type Page } from 'playwright';
import { BROWSER } from './browser';
import { openProfile } from './profile';

export type Scenario = {
  /** How many tasks the list holds at first. */
  size: number;
  /** How often each window writes in one round. */
  writes: number;
  /** The longest pause between two writes of a window, in milliseconds. */
  pause: number;
  /** What the first window does right after its last write. */
  leaves?: 'reloads' | 'closes';
};

type Write = {
  kind: 'add' | 'text' | 'color' | 'remove' | 'move';
  name: string;
  /** The new text or color, or the names of all tasks in their new order. */
  result: string;
  start: number;
  end: number;
};

type Task = { id: number; text: string; colorClass?: string };

const KEY = 'nefo-tasks';
const PATHS = ['/', '/brain-dump', '/calendar'] as const;
const REST_MS = 500;
/** On a busy machine, a write may take seconds to reach the other windows. */
const LONGEST_MS = 10_000;
/** Writes count as simultaneous within this time, since clocks count in milliseconds. */
const SAME_MS = 2;

/** Starts a browser with a process for each window. Windows in one process see writes at once. */
export const launchProcesses = () =>
  chromium.launch({ ...BROWSER, args: [...(BROWSER.args ?? []), '--process-per-tab'] });

/** Lets three windows change one list at once, in several rounds, and returns all faults. */
export async function collide(
  browser: Browser,
  origin: string,
  { size, writes, pause, leaves }: Scenario,
  rounds: number,
): Promise<{ writes: number; faults: string[] }> {
  const tasks = Array.from({ length: size }, (_, id) => ({ id: id + 1, text: `task${id + 1}` }));
  const profile = await openProfile(browser, origin, { records: { [KEY]: tasks } });
  // No time limit, since many windows take minutes to open on one core.
  profile.setDefaultTimeout(0);
  const windows = await Promise.all(PATHS.map((path) => openWindow(profile, path)));
  const findings = { writes: 0, faults: [] as string[] };

  let before: readonly Task[] = tasks;
  for (let round = 0; round < rounds; round++) {
    const options = { key: KEY, start: Date.now() + 50, writes, pause };
    const writing = windows.map((page, index) =>
      page.evaluate(writeTasks, { ...options, name: `${round}-${index}` }),
    );
    const made = (await Promise.all(writing)).flat();
    if (leaves === 'reloads') await windows[0]?.reload();
    if (leaves === 'closes') {
      await windows[0]?.close();
      windows[0] = await openWindow(profile, PATHS[0]);
    }

    const deadline = Date.now() + LONGEST_MS;
    let lists = await readAtRest(windows);
    while (findFaults(before, made, lists).length && Date.now() < deadline) {
      lists = await readAtRest(windows);
    }
    findings.writes += made.length;
    findings.faults.push(...findFaults(before, made, lists));
    before = lists[0] ?? [];
  }
  await profile.close();
  return findings;
}

async function openWindow(profile: BrowserContext, path: string) {
  const page = await profile.newPage();
  await page.goto(path);
  return page;
}

/** Runs in the page and writes to page storage directly, as the desktop application does. */
export async function writeTasks(options: {
  key: string;
  name: string;
  start: number;
  writes: number;
  pause: number;
}): Promise<Write[]> {
  const { key, name, start, writes, pause } = options;
  const now = () => performance.timeOrigin + performance.now();
  const wait = (time: number) => new Promise((resolve) => setTimeout(resolve, time));
  const pick = (length: number) => Math.floor(Math.random() * length);
  const nameOf = ({ text }: Task) => text.split(' ')[0] ?? '';

  await wait(start - now() - 5);
  while (now() < start);
  const made: Write[] = [];
  for (let index = 0; index < writes; index++) {
    if (index) await wait(pick(pause));
    const oldValue = localStorage.getItem(key) ?? '[]';
    const tasks: Task[] = JSON.parse(oldValue);
    const write = change(tasks, `${name}-${index}`);
    const newValue = JSON.stringify(tasks);
    localStorage.setItem(key, newValue);
    const event = { key, oldValue, newValue, storageArea: localStorage };
    const start = now();
    window.dispatchEvent(new StorageEvent('local-storage', event));
    made.push({ ...write, start, end: now() });
  }
  return made;

  function change(tasks: Task[], mark: string) {
    const place = pick(tasks.length);
    const chosen = tasks[place];
    const kind = (['add', 'add', 'text', 'color', 'remove', 'move'] as const)[pick(6)];
    if (!chosen || !kind || kind === 'add') {
      let id = Date.now();
      while (tasks.some((task) => task.id === id)) id++;
      tasks.splice(pick(2) ? place : tasks.length, 0, { id, text: mark });
      return { kind: 'add', name: mark, result: mark } as const;
    }
    const name = nameOf(chosen);
    if (kind === 'text' || kind === 'color') {
      const text = kind === 'text' ? `${name} ${mark}` : chosen.text;
      const colorClass = kind === 'color' ? mark : chosen.colorClass;
      tasks[place] = { ...chosen, text, colorClass };
      return { kind, name, result: kind === 'text' ? text : mark };
    }
    tasks.splice(place, 1);
    const target = pick(tasks.length);
    if (kind === 'move') tasks.splice(target < place ? target : target + 1, 0, chosen);
    return { kind, name, result: tasks.map(nameOf).join(' ') };
  }
}

/** Waits until the list no longer changes in any window, and returns the list of each. */
async function readAtRest(windows: readonly Page[]): Promise<Task[][]> {
  let last = '';
  for (let since = Date.now(); Date.now() - since < REST_MS; ) {
    const texts = await Promise.all(
      windows.map((page) => page.evaluate((key) => localStorage.getItem(key), KEY)),
    );
    const all = `[${texts}]`;
    if (all !== last) since = Date.now();
    last = all;
    await windows[0]?.waitForTimeout(50);
  }
  return JSON.parse(last);
}

const hasWords = (text: string, words: string) =>
  words.split(' ').every((word) => text.split(' ').includes(word));

function findFaults(
  before: readonly Task[],
  made: readonly Write[],
  lists: readonly Task[][],
): string[] {
  const [after = [], ...others] = lists;
  const isEqual = others.every((list) => JSON.stringify(list) === JSON.stringify(after));
  const faults = isEqual ? [] : ['unequal'];

  const nameOf = ({ text }: Task) => text.split(' ')[0] ?? '';
  const found = new Map<string, Task[]>();
  for (const task of after) found.set(nameOf(task), [...(found.get(nameOf(task)) ?? []), task]);
  const find = (kind: Write['kind'], name?: string) =>
    made.filter((write) => write.kind === kind && write.name === (name ?? write.name));
  /** The last change must win. If several were made at the same time, any of them may. */
  const isKept = (writes: readonly Write[], isResult: (result: string) => boolean) => {
    const last = writes.filter(({ end }) => !writes.some(({ start }) => start > end + SAME_MS));
    return !last.length || last.some(({ result }) => isResult(result));
  };

  const added = new Set(find('add').map(({ name }) => name));
  for (const name of [...before.map(nameOf), ...added]) {
    const [task, ...copies] = found.get(name) ?? [];
    if (find('remove', name).length) faults.push(...(task ? [`returned ${name}`] : []));
    else if (!task) faults.push(`lost ${name}`);
    else if (copies.length) faults.push(`doubled ${name}`);
    // Of texts that were changed at the same time, the words of all stay.
    else if (!isKept(find('text', name), (text) => hasWords(task.text, text)))
      faults.push(`lost text of ${name}`);
    else if (!isKept(find('color', name), (color) => color === task.colorClass))
      faults.push(`lost color of ${name}`);
  }
  const isOrder = (result: string) => {
    const order = result.split(' ').filter((name) => found.has(name) && !added.has(name));
    return (
      order.join() ===
      after
        .map(nameOf)
        .filter((name) => order.includes(name))
        .join()
    );
  };
  if (!isKept(find('move'), isOrder)) faults.push('lost order');
  return faults;
}
