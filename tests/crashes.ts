import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import { type BrowserContext, chromium, type Page } from 'playwright';
import { BROWSER } from './browser';
import { writeTasks } from './collisions';

const KEY = 'nefo-tasks';
/** So long a list that the browser soon writes page storage to the disk only every few minutes. */
const TASKS = Array.from({ length: 400 }, (_, id) => ({
  id: id + 1,
  text: `task${id + 1} ${'x'.repeat(700)}`,
}));
/** By then, changes outlast a crash. */
const SAFE_MS = 2000;
/** By then, the next page has put back what was lost. */
const BACK_MS = 4000;

/** Lets two windows write at once, crashes the browser, and answers how its next start differs. */
export async function crash(origin: string): Promise<{ isBehind: boolean; fault?: string }> {
  const folder = await mkdtemp(join(tmpdir(), 'tavrin-crash-'));
  const open = () => chromium.launchPersistentContext(folder, { ...BROWSER, baseURL: origin });
  try {
    const first = await open();
    const picture = await openWindow(first, '/icon48.png');
    await picture.evaluate(([key, tasks]) => localStorage.setItem(key, tasks), [
      KEY,
      JSON.stringify(TASKS),
    ] as const);
    await first.close();

    const second = await open();
    const windows = await Promise.all(['/', '/brain-dump'].map((path) => openWindow(second, path)));
    await wait(BACK_MS);
    const options = { key: KEY, start: Date.now() + 50, writes: 40, pause: Math.random() * 1000 };
    await Promise.all(
      windows.map((page, index) => page.evaluate(writeTasks, { ...options, name: `${index}` })),
    );
    await wait(SAFE_MS);
    const [page] = windows as [Page];
    const latest = await readTasks(page);
    const isGone = new Promise((resolve) => second.on('close', resolve));
    const session = await second.newCDPSession(page);
    session.send('Browser.crash').catch(() => {});
    await isGone;

    const third = await open();
    const next = await openWindow(third, '/');
    const isBehind = (await readTasks(next)) !== latest;
    await wait(BACK_MS);
    const found = await readTasks(next);
    await third.close();
    return { isBehind, fault: found === latest ? undefined : `${latest}\n${found}` };
  } finally {
    await rm(folder, { recursive: true, force: true, maxRetries: 5 });
  }
}

async function openWindow(context: BrowserContext, path: string) {
  const page = await context.newPage();
  await page.goto(path);
  return page;
}

/** The tasks in a few words each. */
const readTasks = (page: Page): Promise<string> =>
  page.evaluate((key) => {
    const tasks: { text: string; colorClass?: string }[] = JSON.parse(localStorage[key]);
    return tasks
      .map(({ text, colorClass = '' }) => `${text.replace(/ x+/, '')} ${colorClass}`)
      .join();
  }, KEY);
