/*
 * Loads each built extension into a real browser with a fresh profile, opens the application in
 * that extension's own way and adds a task. Page errors and violations of the content security
 * policy are gathered all along and must be none at the end.
 */
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join, resolve } from 'node:path';
import { chromium } from 'playwright';
import { expect, onTestFinished, test } from 'vitest';
import { BROWSER } from './browser';

const FOLDER = resolve('.cache/tests');

test.each(['extension', 'newtab-extension'])(
  'a browser loads the %s and opens Tavrin',
  async (name) => {
    const folder = join(FOLDER, name);
    const profile = await mkdtemp(join(tmpdir(), 'tavrin-'));
    // Playwright turns extensions off by default, so that argument is dropped, and any channel
    // from the shared options is cleared. Extensions need a persistent context, hence the
    // temporary profile.
    const browser = await chromium.launchPersistentContext(profile, {
      ...BROWSER,
      channel: undefined,
      ignoreDefaultArgs: ['--disable-extensions'],
      args: [
        ...(BROWSER.args ?? []),
        '--headless=new',
        `--disable-extensions-except=${folder}`,
        `--load-extension=${folder}`,
      ],
    });
    onTestFinished(async () => {
      await browser.close();
      await rm(profile, { recursive: true, force: true });
    });
    const faults: string[] = [];
    // Listens before a page opens, so that faults during the first load count too.
    browser.on('weberror', (fault) => void faults.push(String(fault.error())));
    browser.on('console', (message) => {
      if (/content security policy/i.test(message.text())) faults.push(message.text());
    });

    // Starts to wait before anything opens a page, or the event could pass unheard.
    const opened = browser.waitForEvent('page');
    if (name === 'extension') {
      // The worker may already be running, and then its event would not come again.
      const worker = browser.serviceWorkers()[0] ?? (await browser.waitForEvent('serviceworker'));
      // The browser sends this event when the user clicks the extension's button.
      await worker.evaluate('chrome.action.onClicked.dispatch({})');
    } else {
      await (await browser.newPage()).goto('chrome://newtab');
    }
    const page = await opened;
    await page.getByRole('textbox').first().fill('Water the plants');
    await page.keyboard.press('Enter');
    await page.getByRole('checkbox', { name: 'Water the plants' }).waitFor();
    await page.getByRole('button', { name: 'Help' }).click();
    const picture = page.getByRole('dialog').getByRole('img', { name: 'TAVRIN' });
    // An image that failed to load still has an element, but its natural width is 0.
    const isShown = () => picture.evaluate((image: HTMLImageElement) => image.naturalWidth > 0);
    await expect.poll(isShown).toBe(true);
    expect(faults).toEqual([]);
  },
);
