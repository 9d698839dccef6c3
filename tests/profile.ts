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
    // Any file of the origin will do that runs no code of ours.
    const page = await profile.newPage();
    await page.goto('/icon48.png');
    await page.evaluate((values) => {
      for (const [key, value] of Object.entries(values)) {
        localStorage.setItem(key, JSON.stringify(value));
      }
      // A page that closes loses what has not left it yet, and this question waits for all of it.
      sessionStorage.getItem('');
    }, records);
    await page.close();
  }
  return profile;
}
