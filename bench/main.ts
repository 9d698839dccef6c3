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
import { FRAME_MS, pressToPaint, storeAndPaint } from './paint';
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
    press: (page) => page.locator('[role=checkbox]').first().click(),
  },
  {
    what: 'deleting a task',
    lists: ['nefo-tasks', 'nefo-cancelled-tasks'],
    // The buttons of a task appear when the pointer is on it.
    prepare: (page) => page.locator('[data-braindump-task-id]').first().hover(),
    press: (page) => page.locator('[data-braindump-task-id] [aria-label=Delete]').first().click(),
  },
  {
    what: 'changing the month',
    lists: [],
    goal: 50,
    prepare: openLargeCalendar,
    press: (page) => page.getByRole('button', { name: 'Next month' }).last().click(),
  },
];

/** A page without a screen, which calls the rules below all screens. Built like all other pages. */
const RULES_PAGE: InlineConfig = {
  root: 'bench/rules',
  publicDir: '../../app/public',
  build: { outDir: '../../.cache/bench', emptyOutDir: true },
};

/** Measures the built application with a heavy user's records, and prints the results. */
export default async function main() {
  // The tool that runs this file sets the development mode, which the build would adopt.
  process.env.NODE_ENV = 'production';
  printHeader();
  await withBuild({}, async (newProfile, origin) => {
    await measureStarts(newProfile);
    printRows(await lateParts(newProfile));
    printRows(await site(newProfile));
    for (const measure of [desktop, quickAdd, assistant, widgets, dock]) {
      printRows(await inSilence(() => measure(RECORDS)));
    }
    printRows(await updates());
    printRows(await taskApi(RECORDS));
    await measurePresses(newProfile, '/', [...PRESSES, ...LARGE_BOARD_PRESSES]);
    await measurePresses(newProfile, '/board', BOARD_PRESSES);
    printRows(await knownLinks(newProfile));
    printRows(await scrolling(newProfile));
    printRows(await longUse(await newProfile()));
    printRows(await longPlay(await newProfile(playersFirst())));
    printRows(await runningTools(origin, RECORDS));
  });
  await withBuild(RULES_PAGE, async (newProfile) => {
    await measureRules(newProfile);
    printRows(await sync(newProfile));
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
  printRows(rows);
}

async function measurePresses(newProfile: NewProfile, path: string, presses: Press[]) {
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
  printRows(rows);
}
