import { type Browser, type BrowserContext, chromium, type Page } from 'playwright';
import { build, preview } from 'vite';
import { BROWSER } from '../tests/browser';
import { openProfile } from '../tests/profile';
import { firstScreen } from './firstScreen';
import { heavyUser } from './heavyUser';
import { pressToPaint, storeAndPaint } from './paint';

const RUNS = 21;

/** What a user does, and the lists that must at least be read, changed and stored for it. */
type Press = {
  what: string;
  lists: string[];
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
    prepare: (page) => page.locator('textarea').fill('Call the landlord @tomorrow'),
    press: (page) => page.keyboard.press('Enter'),
  },
  {
    what: 'ticking a task',
    lists: ['nefo-tasks'],
    press: (page) => page.locator('[role=checkbox]').first().click(),
  },
];

/** Measures the built application with a heavy user's records and prints what it found. */
export default async function main() {
  // The tool that runs this file works in development mode, and the build would follow it.
  process.env.NODE_ENV = 'production';
  await build({ logLevel: 'warn' });
  const server = await preview({ logLevel: 'warn' });
  const browser = await chromium.launch(BROWSER);
  try {
    const origin = new URL(server.resolvedUrls?.local[0] ?? '').origin;
    await measure(browser, origin);
  } finally {
    await browser.close();
    await server.close();
  }
}

async function measure(browser: Browser, origin: string) {
  const records = heavyUser(Date.now());
  const newProfile = () => openProfile(browser, origin, { records });
  printRow('', 'measured', 'floor');

  const starts = [];
  const floors = [];
  for (let run = 0; run < 5; run++) {
    starts.push(await firstScreen(await newProfile()));
    // The first touch of page storage in a page is what costs most.
    floors.push(await measureFloor(await newProfile(), Object.keys(records), 1));
  }
  const usable = starts.map((start) => start.usable);
  printRow('first screen usable', ms(median(usable)), ms(median(floors)));
  printRow('code sent for it, compressed', kilobytes(starts[0]?.code ?? 0));
  printRow('memory after it', kilobytes(starts[0]?.memory ?? 0));

  const page = await (await newProfile()).newPage();
  await page.goto('/');
  await page.locator('textarea').click();
  for (const { what, lists, prepare, press } of PRESSES) {
    const times = [];
    for (let run = 0; run < RUNS; run++) {
      await prepare?.(page);
      times.push(await pressToPaint(page, () => press(page)));
    }
    printRow(what, ms(median(times)), ms(await measureFloor(await newProfile(), lists)));
  }
}

/** The least that any application would need: the same records once through storage, and a frame. */
async function measureFloor(profile: BrowserContext, lists: string[], runs = RUNS) {
  const page = await profile.newPage();
  await page.goto('/icon48.png');
  const times = [];
  for (let run = 0; run < runs; run++) times.push(await page.evaluate(storeAndPaint, lists));
  await profile.close();
  return median(times);
}

function median(values: number[]): number {
  return values.toSorted((a, b) => a - b)[values.length >> 1] ?? Number.NaN;
}

const ms = (value: number) => `${value.toFixed(1)} ms`;
const kilobytes = (bytes: number) => `${Math.round(bytes / 1000)} kB`;

function printRow(what: string, value: string, floor = '') {
  console.log(`${what.padEnd(32)}${value.padStart(12)}${floor.padStart(12)}`);
}
