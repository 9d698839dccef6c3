import type { BrowserContext, Locator, Page } from 'playwright';
import type { Task } from '../app/src/records/task/task';
import { heavyUser } from './heavyUser';
import type { NewProfile } from './main';
import type { Row } from './rows';

const RUNS = 5;
const TASKS = 500;
const HELD_MS = 3000;
const ROW = { unit: 'frames', goal: 50 } as const;

/** Scrolls a long task list, first with the wheel and then while a task is dragged. */
export async function scrolling(newProfile: NewProfile): Promise<Row[]> {
  const rows: Row[] = [];
  for (let run = 0; run < RUNS; run++) rows.push(...(await goDown(await newProfile(longPage()))));
  rows.push(await goDownBoard(await newProfile()));
  return rows;
}

/** The heavy user's records, with this many tasks on the page that the list shows first. */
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
    // The list scrolls while the task is held at its lower edge. The small moves are those of a hand.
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

/** Scrolls through all cards, faster than anybody reads. */
async function goDownBoard(profile: BrowserContext): Promise<Row> {
  const page = await profile.newPage();
  await page.goto('/board', { waitUntil: 'networkidle' });
  const list = page.locator('[data-board-list-surface] [data-scroll-axis]');
  const measured = await turnWheel(page, list, 6000);
  await profile.close();
  return { ...ROW, goal: 59, what: 'scrolling 770 cards', measured };
}

/** Scrolls to the end at this speed in pixels per second. Returns the frames per second. */
async function turnWheel(page: Page, list: Locator, speed: number): Promise<number> {
  const { x, y, width, height } = await getBox(list);
  const client = await page.context().newCDPSession(page);
  const wheel = { x: x + width / 2, y: y + height / 2, yDistance: -speed, speed };
  // Looked up once, since searching all cards for the list each time would cost a frame.
  const isAtEnd = await list.evaluateHandle(
    (list) => () => list.scrollTop + list.clientHeight >= list.scrollHeight - 1,
  );
  return countFrames(page, async () => {
    while (!(await isAtEnd.evaluate((check) => check()))) {
      await client.send('Input.synthesizeScrollGesture', { ...wheel, gestureSourceType: 'mouse' });
    }
  });
}

/** The frames of the slowest second, as users notice a slow second but hardly a single late frame. */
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
