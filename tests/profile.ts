import type { Browser, BrowserContextOptions } from 'playwright';
import { LANGUAGE, TIME_ZONE } from './moment';

export type Start = BrowserContextOptions & {
  /** What page storage holds before the first page opens: values by storage key. */
  records?: Record<string, unknown>;
};

/** One user's browser profile: all its pages share one page storage. */
export async function openProfile(browser: Browser, origin: string, start: Start = {}) {
  const { records, ...options } = start;
  const profile = await browser.newContext({
    baseURL: origin,
    timezoneId: TIME_ZONE,
    locale: LANGUAGE,
    ...options,
  });
  if (records) {
    // A picture: a page of this origin that runs none of the application's code.
    const page = await profile.newPage();
    await page.goto('/icon48.png');
    await page.evaluate((values) => {
      for (const [key, value] of Object.entries(values)) {
        localStorage.setItem(key, JSON.stringify(value));
      }
      // Closing the page loses what is not stored yet. This read waits until everything is.
      sessionStorage.getItem('');
    }, records);
    await page.close();
  }
  return profile;
}
