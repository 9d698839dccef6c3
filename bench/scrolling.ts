import type { BrowserContext, Locator, Page } from 'playwright';
import type { Task } from '../app/src/records/task/task';
import { heavyUser } from './heavyUser';
import type { NewProfile } from './main';
import type { Row } from './rows';

const RUNS = 5;
const TASKS = 500;
const HELD_MS = 3000;
const ROW = { unit: 'frames', goal: 50 } as const;

/** Goes down a long page of the task list, first with the wheel and then with a task in the hand. */
export async function scrolling(newProfile: NewProfile): Promise<Row[]> {
  const rows: Row[] = [];
  for (let run = 0; run < RUNS; run++) rows.push(...(await goDown(await newProfile(longPage()))));
  rows.push(await goDownBoard(await newProfile()));
  return rows;
}

/** The heavy user's records, with so many tasks on the page that the list shows first. */
function longPage(): Record<string, unknown> {
  const records = heavyUser(Date.now());
  const tasks = (records['nefo-tasks'] as Task[]).map((task, index) => ({
    ...task,
    partition: index < TASKS ? 'brain-dump-primary' : 'brain-dump-secondary',
  }));
  return { ...records, 'nefo-tasks': tasks, 'nefo-brain-dump-page': 'brain-dump-primary' };
}

async function goDown(profile: BrowserContext): Promise<Row[]> {
  const still = await profile.newPage();
  await still.goto('/icon48.png');
  const page = await profile.newPage();
  await page.goto('/brain-dump', { waitUntil: 'networkidle' });
  const list = page.locator('[data-braindump-list]');
  const scrolled = await turnWheel(page, list, 3000);
  const { x, y, width, height } = await getBox(list);
  const middle = x + width / 2;

  await list.evaluate((list) => list.scrollTo(0, 0));
  const task = await getBox(page.locator('[data-braindump-task-id]').first());
  await page.mouse.move(task.x + task.width / 2, task.y + task.height / 2);
  await page.mouse.down();
  const dragged = await countFrames(page, async () => {
    await page.mouse.move(middle, y + height - 10, { steps: 30 });
    // The list goes on while the task is held at its end, and a hand is never quite still.
    const end = Date.now() + HELD_MS;
    while (Date.now() < end) await page.mouse.move(middle + (Date.now() % 100), y + height - 10);
  });
  const isScrolled = await list.evaluate(({ scrollTop }) => scrollTop > 0);
  if (!isScrolled) throw new Error('The list does not follow a drag.');
  await page.mouse.up();

  await still.bringToFront();
  const floor = await countFrames(still, () => still.waitForTimeout(2000));
  await profile.close();
  return [
    { ...ROW, what: 'scrolling 500 tasks', measured: scrolled, floor },
    { ...ROW, what: 'dragging over them', measured: dragged, floor },
  ];
}

/** All of its cards once, at a pace at which nobody reads any more. */
async function goDownBoard(profile: BrowserContext): Promise<Row> {
  const page = await profile.newPage();
  await page.goto('/board', { waitUntil: 'networkidle' });
  const list = page.locator('[data-board-list-surface] [data-scroll-axis]');
  const measured = await turnWheel(page, list, 6000);
  await profile.close();
  return { ...ROW, goal: 59, what: 'scrolling 770 cards', measured };
}

/** Down to the end, with so many pixels a second. Answers the frames. */
async function turnWheel(page: Page, list: Locator, speed: number): Promise<number> {
  const { x, y, width, height } = await getBox(list);
  const client = await page.context().newCDPSession(page);
  const wheel = { x: x + width / 2, y: y + height / 2, yDistance: -speed, speed };
  // Found only once: to search through all cards for it again would take a frame of its own.
  const isAtEnd = await list.evaluateHandle(
    (list) => () => list.scrollTop + list.clientHeight >= list.scrollHeight - 1,
  );
  return countFrames(page, async () => {
    while (!(await isAtEnd.evaluate((check) => check()))) {
      await client.send('Input.synthesizeScrollGesture', { ...wheel, gestureSourceType: 'mouse' });
    }
  });
}

/** Those of the slowest second: one late frame is hardly seen, while a second of them is felt. */
export async function countFrames(page: Page, work: () => Promise<void>): Promise<number> {
  const frames = await page.evaluateHandle(() => {
    const times: number[] = [];
    const count = (time: number) => {
      times.push(time);
      requestAnimationFrame(count);
    };
    requestAnimationFrame(count);
    return times;
  });
  await work();
  return frames.evaluate((times) => {
    const lastStart = (times.at(-1) ?? 0) - 1000;
    const starts = times.filter((time) => time <= lastStart);
    return Math.min(
      ...starts.map((start) => times.filter((time) => time > start && time <= start + 1000).length),
    );
  });
}

async function getBox(element: Locator) {
  await element.waitFor();
  const box = await element.boundingBox();
  if (!box) throw new Error('The task list has no place on the page.');
  return box;
}
