import { type BrowserContext, type BrowserContextOptions, chromium, type Page } from 'playwright';
import { afterAll, beforeAll, expect, inject, onTestFinished } from 'vitest';
import { BROWSER } from './browser';
import { LANGUAGE, NOW, TIME_ZONE } from './moment';

let browser: Awaited<ReturnType<typeof chromium.launch>>;
beforeAll(async () => {
  browser = await chromium.launch(BROWSER);
});
afterAll(() => browser.close());

type Start = BrowserContextOptions & {
  /** What page storage holds before the first page opens: values by storage key. */
  records?: Record<string, unknown>;
};

/**
 * One profile of the built application. Its windows share their storage as a user's windows do,
 * and the test fails when one of them throws or asks for an address outside this machine.
 */
export async function openApplication({ records = {}, ...options }: Start = {}) {
  const origin = inject('origin');
  const localStorage = Object.entries(records).map(([name, value]) => ({
    name,
    value: JSON.stringify(value),
  }));
  const profile = await browser.newContext({
    baseURL: origin,
    timezoneId: TIME_ZONE,
    locale: LANGUAGE,
    storageState: { cookies: [], origins: [{ origin, localStorage }] },
    ...options,
  });
  await profile.clock.setFixedTime(NOW);
  const faults = collectFaults(profile, origin);
  onTestFinished(async () => {
    await profile.close();
    expect(faults).toEqual([]);
  });

  return {
    async openWindow(path = '/'): Promise<Page> {
      const page = await profile.newPage();
      await page.goto(path);
      return page;
    },
  };
}

function collectFaults(profile: BrowserContext, origin: string): string[] {
  const faults: string[] = [];
  profile.on('weberror', (fault) => void faults.push(String(fault.error())));
  profile.on('request', (request) => {
    const { protocol, origin: asked } = new URL(request.url());
    if (protocol.startsWith('http') && asked !== origin) faults.push(request.url());
  });
  return faults;
}
