/*
 * Measures what each page of the site costs a phone-sized window: the bytes it receives and how
 * far its layout shifts. Every path gets a new page, on which the counting starts before the path
 * is opened.
 */
import { expect, test } from 'vitest';
import { openApplication } from '../application';
import { PAGES } from './sitePages';

test.each(['en', 'zh-CN'])(
  'a page in %s loads few bytes, and nothing on it moves while it loads',
  async (language) => {
    const { openWindow } = await openApplication({
      records: { 'nefo-language': language },
      viewport: { width: 390, height: 800 },
    });
    // `/embed` loads the whole application in a frame.
    const paths = PAGES.filter((path) => path !== '/embed');
    // One page at a time: on a busy connection, browsers load more pictures from below the screen.
    for (const path of paths) {
      const page = await openWindow('/icon48.png');
      const client = await page.context().newCDPSession(page);
      await client.send('Network.enable');
      // Files that pages share would otherwise count only for the first of them.
      await client.send('Network.setCacheDisabled', { cacheDisabled: true });
      let sent = 0;
      client.on('Network.loadingFinished', ({ encodedDataLength }) => {
        // Counts the bytes as they were transferred, so compressed files count with their
        // compressed size.
        sent += encodedDataLength;
      });
      await page.goto(path, { waitUntil: 'networkidle' });
      const shift = await page.evaluate(
        () =>
          new Promise<number>((resolve) => {
            new PerformanceObserver((list) => {
              resolve(
                list
                  .getEntries()
                  .reduce(
                    (sum, entry) => sum + (entry as PerformanceEntry & { value: number }).value,
                    0,
                  ),
              );
            }).observe({ type: 'layout-shift', buffered: true });
            // Without any shift the observer is never called, so this answers 0 after 200 ms. If
            // the observer was first, the later call has no effect.
            setTimeout(resolve, 200, 0);
          }),
      );
      // Comparing the path as well makes a failure name its page. 99,999 bytes pass, 100,000 do
      // not.
      expect({ path, isLight: sent < 100_000, shift }).toEqual({ path, isLight: true, shift: 0 });
      await page.close();
    }
  },
);
