/*
 * Opens the pages of the site in both themes and gathers their accessibility faults. `tryPages`
 * hands out the paths, and each attempt adds to one shared list, so a failure shows the faults of
 * all pages together.
 */
import { expect, test } from 'vitest';
import { findAccessibilityFaults } from '../accessibility';
import { openApplication } from '../application';
import { PAGES } from './sitePages';

/** Tries four pages at a time, since most of the time is spent waiting for pages to load. */
async function tryPages(paths: readonly string[], attempt: (path: string) => Promise<void>) {
  // A copy, since `shift` empties it and both themes need `PAGES`.
  const rest = [...paths];
  const tryNext = async () => {
    // The four loops share `rest`. No two get the same path, because `shift` takes it before any
    // waiting starts. A loop ends when nothing is left.
    for (let path = rest.shift(); path; path = rest.shift()) await attempt(path);
  };
  await Promise.all(Array.from({ length: 4 }, tryNext));
}

test.each(['light', 'dark'])('all %s pages pass the accessibility check', async (theme) => {
  const records = { 'nefo-darkmode-v3': theme };
  const { openWindow } = await openApplication({
    locale: 'en-GB',
    records,
    reducedMotion: 'reduce',
  });
  const faults: string[] = [];
  await tryPages(PAGES, async (path) => {
    const page = await openWindow(path);
    await page.waitForLoadState('networkidle');
    faults.push(...(await findAccessibilityFaults(page)).map((fault) => `${path}: ${fault}`));
    await page.close();
  });
  expect(faults).toEqual([]);
});
