import { type BrowserContext, chromium, type Page } from 'playwright';
import { build, type InlineConfig, preview } from 'vite';
import { BROWSER } from '../tests/browser';
import { isLoaded } from '../tests/page/isLoaded';
import { openProfile } from '../tests/profile';
import { assistant } from './assistant';
import { BOARD_PRESSES, LARGE_BOARD_PRESSES } from './board';
import { desktop } from './desktop';
import { dock } from './dock';
import { firstScreen } from './firstScreen';
import { heavyUser } from './heavyUser';
import { knownLinks } from './knownLinks';
import { lateParts } from './lateParts';
import { longPlay, playersFirst } from './longPlay';
import { longUse } from './longUse';
import { BY_HAND, FRAME_MS, pressToPaint, storeAndPaint } from './paint';
import { quickAdd } from './quickAdd';
import { printHeader, printRows, type Row } from './rows';
import { scrolling } from './scrolling';
import { site } from './site';
import { sync } from './sync';
import { taskApi } from './taskApi';
import { runningTools } from './tools';
import { updates } from './updates';
import { widgets } from './widgets';

const RUNS = 21;
const RECORDS = heavyUser(Date.now());

/** An action of the user. Its floor is the time for reading, changing and storing its `lists`. */
export type Press = {
  what: string;
  lists: string[];
  goal?: number;
  prepare?: (page: Page) => Promise<void>;
  press: (page: Page) => Promise<void>;
};

const PRESSES: Press[] = [
  {
    what: 'a keystroke in the composer',
    lists: [],
    press: (page) => page.keyboard.press('a'),
  },
  {
    what: 'adding a task',
    lists: ['nefo-tasks'],
    prepare: (page) =>
      page.locator('[data-board-mention=input]').fill('Call the landlord @tomorrow'),
    press: (page) => page.keyboard.press('Enter'),
  },
  {
    what: 'ticking a task',
    lists: ['nefo-tasks'],
    press: (page) => page.locator('[role=checkbox]').first().click(BY_HAND),
  },
  {
    what: 'deleting a task',
    lists: ['nefo-tasks', 'nefo-cancelled-tasks'],
    // The buttons of a task appear when the pointer is on it.
    prepare: (page) => page.locator('[data-braindump-task-id]').first().hover(),
    press: (page) =>
      page.locator('[data-braindump-task-id] [aria-label=Delete]').first().click(BY_HAND),
  },
  {
    what: 'changing the month',
    lists: [],
    goal: 50,
    prepare: openLargeCalendar,
    press: (page) => page.getByRole('button', { name: 'Next month' }).last().click(BY_HAND),
  },
];

/** A page without a screen, which calls the rules below all screens. Built like all other pages. */
const RULES_PAGE: InlineConfig = {
  root: 'bench/rules',
  publicDir: '../../app/public',
  build: { outDir: '../../.cache/bench', emptyOutDir: true },
};

/** Answers its rows, or prints them itself as soon as they are known. */
type Measure = (newProfile: NewProfile, origin: string) => Promise<Row[] | undefined>;

/** In the order of the table. Each can be measured alone by its name. */
const PARTS: Record<string, Measure> = {
  starts: measureStarts,
  lateParts,
  site,
  desktop: () => inSilence(() => desktop(RECORDS)),
  quickAdd: () => inSilence(() => quickAdd(RECORDS)),
  assistant: () => inSilence(() => assistant(RECORDS)),
  widgets: () => inSilence(() => widgets(RECORDS)),
  dock: () => inSilence(() => dock(RECORDS)),
  updates,
  taskApi: () => taskApi(RECORDS),
  dashboard: (newProfile) => measurePresses(newProfile, '/', [...PRESSES, ...LARGE_BOARD_PRESSES]),
  board: (newProfile) => measurePresses(newProfile, '/board', BOARD_PRESSES),
  knownLinks,
  scrolling,
  longUse: async (newProfile) => longUse(await newProfile()),
  longPlay: async (newProfile) => longPlay(await newProfile(playersFirst())),
  tools: (_, origin) => runningTools(origin, RECORDS),
};

/** These call the rules on a page without a screen. */
const RULES_PARTS: Record<string, Measure> = { rules: measureRules, sync };

/** Measures the built application with a heavy user's records, or the `chosen` parts of it. */
export default async function main(chosen: string[]) {
  const known = [...Object.keys(PARTS), ...Object.keys(RULES_PARTS)];
  const unknown = chosen.filter((name) => !known.includes(name));
  if (unknown.length) throw new Error(`No ${unknown} among these parts: ${known.join(', ')}`);
  // The tool that runs this file sets the development mode, which the build would adopt.
  process.env.NODE_ENV = 'production';
  printHeader();
  await measureParts({}, PARTS, chosen);
  await measureParts(RULES_PAGE, RULES_PARTS, chosen);
}

async function measureParts(
  config: InlineConfig,
  parts: Record<string, Measure>,
  chosen: string[],
) {
  const names = Object.keys(parts).filter((name) => !chosen.length || chosen.includes(name));
  if (!names.length) return;
  await withBuild(config, async (newProfile, origin) => {
    for (const name of names) printRows((await parts[name]?.(newProfile, origin)) ?? []);
  });
}

/** The desktop application also logs to the console, which would disturb the table. */
async function inSilence<Answer>(run: () => Promise<Answer>): Promise<Answer> {
  const { log } = console;
  console.log = () => {};
  try {
    return await run();
  } finally {
    console.log = log;
  }
}

export type NewProfile = (records?: Record<string, unknown>) => Promise<BrowserContext>;

async function withBuild(
  config: InlineConfig,
  measure: (newProfile: NewProfile, origin: string) => Promise<void>,
) {
  await build({ ...config, logLevel: 'warn' });
  const server = await preview({ ...config, logLevel: 'warn' });
  const args = [...(BROWSER.args ?? []), '--js-flags=--expose-gc'];
  const browser = await chromium.launch({ ...BROWSER, args });
  try {
    const origin = new URL(server.resolvedUrls?.local[0] ?? '').origin;
    await measure((records = RECORDS) => openProfile(browser, origin, { records }), origin);
  } finally {
    await browser.close();
    await server.close();
  }
}

async function measureStarts(newProfile: NewProfile) {
  const rows: Row[] = [];
  for (let run = 0; run < 5; run++) {
    const { usable, code, memory, longestTask } = await firstScreen(await newProfile());
    const slow = await firstScreen(await newProfile(), 4);
    // The first access to page storage in a new page costs the most.
    const floor = await openFloor(await newProfile());
    rows.push(
      {
        what: 'first screen usable',
        measured: usable,
        floor: await floor(Object.keys(RECORDS)),
        goal: 1000,
      },
      { what: 'at a quarter of the speed', measured: slow.usable, goal: 2500 },
      { what: 'longest task after it', measured: longestTask, goal: 50 },
      { what: 'code sent for it, compressed', measured: code / 1000, goal: 200, unit: 'kB' },
      { what: 'memory after it', measured: memory / 1000, unit: 'kB' },
    );
  }
  return rows;
}

async function measurePresses(
  newProfile: NewProfile,
  path: string,
  presses: Press[],
): Promise<undefined> {
  const floor = await openFloor(await newProfile());
  const page = await (await newProfile()).newPage();
  await page.goto(path);
  await page.waitForFunction(isLoaded);
  await page.locator('[data-board-mention]').first().click();
  for (const { what, lists, goal, prepare, press } of presses) {
    const rows: Row[] = [];
    for (let run = 0; run < RUNS; run++) {
      await prepare?.(page);
      const measured = await pressToPaint(page, () => press(page));
      // Measured in turn, so that other work of the machine slows down both.
      const least = await floor(lists);
      const frames = lists.length ? 2 : 1;
      rows.push({ what, measured, floor: least, goal: goal ?? least + frames * FRAME_MS });
    }
    printRows(rows);
  }
}

/** The large calendar also shows the titles of tasks in its month view. */
async function openLargeCalendar(page: Page) {
  const calendars = page.locator('[data-calendar-module]');
  if ((await calendars.count()) > 1) return;
  await calendars.locator('.module-title-toggle').click();
  await calendars.nth(1).waitFor();
}

/** The least that any application would need: reading and writing the same records, and a frame. */
async function openFloor(profile: BrowserContext) {
  const page = await profile.newPage();
  await page.goto('/icon48.png');
  // An idle page would draw at once, while a page that is in use waits for its next frame.
  await page.evaluate(() => {
    const draw = () => requestAnimationFrame(draw);
    draw();
  });
  return (lists: string[]) => page.evaluate(storeAndPaint, lists);
}

/** Each run uses a new page, since users mostly wait for something that happens the first time. */
async function measureRules(newProfile: NewProfile) {
  const profile = await newProfile();
  const rows: Row[] = [];
  for (let run = 0; run < RUNS; run++) {
    const page = await profile.newPage();
    await page.goto('/');
    rows.push(...(await page.evaluate(() => window.measureRules())));
    await page.close();
  }
  return rows;
}
