/*
 * Times two things against a floor: storing the tasks from the shell instead of in the page, and
 * starting the desktop application instead of a bare Chromium. All launches share one temporary
 * folder, filled by the first start, so each must end before the next begins.
 */
import { mkdtempSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { pathToFileURL } from 'node:url';
import { chromium, type Page } from 'playwright';
import { startDesktop } from '../app/shell/runtime/startDesktop';
import { BROWSER } from '../tests/browser';
import type { Row } from './rows';

/** Compares the desktop application with a plain browser, with the same page and records. */
export async function desktop(records: Record<string, unknown>): Promise<Row[]> {
  const folder = mkdtempSync(join(tmpdir(), 'tavrin-'));
  const first = await startDesktop({ folder, records });
  const { page } = await first.window('index.html');
  await type(page);
  const rows: Row[] = [];
  for (let run = 0; run < 21; run++) {
    const start = performance.now();
    await first.shell.writeRendererStorageItem('nefo-tasks', records['nefo-tasks']);
    const measured = performance.now() - start;
    // The page times itself, so the trip of the call and its argument into the page is not in the
    // floor.
    const floor = await page.evaluate(storeTasks, records['nefo-tasks']);
    rows.push({ what: 'storing all tasks from the shell', measured, floor });
  }
  await first.quit();

  for (let run = 0; run < 5; run++) {
    const measured = await time(async () => {
      const desktop = await startDesktop({ folder });
      await type((await desktop.window('index.html')).page);
      return desktop.quit;
    });
    const floor = await time(async () => {
      const browser = await chromium.launchPersistentContext(join(folder, 'pages'), BROWSER);
      const page = browser.pages()[0] ?? (await browser.newPage());
      // Returns once the navigation is committed, so the typing that follows decides when the page
      // counts as ready, not its load event. The relative path requires running from the
      // repository's root.
      await page.goto(pathToFileURL('app/dist/index.html').href, { waitUntil: 'commit' });
      await type(page);
      return () => browser.close();
    });
    // The goal moves with the floor: if the browser takes 400 ms, the application may take 500.
    rows.push({ what: 'desktop application takes typing', measured, floor, goal: floor + 100 });
  }
  return rows;
}

/**
 * `fill` waits until the field is visible and editable, which makes it the sign of a usable page.
 */
const type = (page: Page) => page.locator('[data-board-mention=input]').first().fill('Buy milk');

/**
 * Playwright sends this function's source to the page, so it can use nothing from this module.
 */
function storeTasks(tasks: unknown): number {
  const start = performance.now();
  localStorage.setItem('nefo-tasks', JSON.stringify(tasks));
  return performance.now() - start;
}

/** Measures `work`, without the function that it returns for ending it. */
async function time(work: () => Promise<() => Promise<unknown>>): Promise<number> {
  const start = performance.now();
  const end = await work();
  const passed = performance.now() - start;
  await end();
  return passed;
}
