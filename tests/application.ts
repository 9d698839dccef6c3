import { type BrowserContext, chromium, type Page, type Route } from 'playwright';
import { afterAll, beforeAll, expect, inject, onTestFinished } from 'vitest';
import { isPlayedOutside } from '../dev/playOutside';
import { BROWSER } from './browser';
import { NOW } from './moment';
import { openProfile, type Start } from './profile';

let browser: Awaited<ReturnType<typeof chromium.launch>>;
beforeAll(async () => {
  browser = await chromium.launch(BROWSER);
});
afterAll(() => browser.close());

/**
 * Opens the built application in a new browser profile. The test fails if a page throws, requests
 * an address outside this machine or breaks its content policy.
 */
export async function openApplication(start: Start = {}) {
  const origin = inject('origin');
  const profile = await openProfile(browser, origin, start);
  await profile.clock.setFixedTime(NOW);
  const faults = collectFaults(profile, origin);
  onTestFinished(async () => {
    await profile.close();
    expect(faults).toEqual([]);
  });

  return {
    faults,
    async openWindow(path = '/'): Promise<Page> {
      const page = await profile.newPage();
      await page.goto(path);
      return page;
    },
  };
}

/** Answers the request for a late part of the application, which waits until the test lets it go on. */
export function holdBack(page: Page, part: string) {
  return new Promise<Route>((resolve) => void page.route(`**/${part}*.js`, resolve));
}

/** The newest mail that the backend has sent to this address. */
export async function readMail(address: string): Promise<{ code: string; link: string }> {
  const response = await fetch(`${inject('origin')}/outside/mails`);
  const mails: { to: string; code: string; link: string }[] = await response.json();
  return mails.findLast(({ to }) => to === address) ?? { code: '', link: '' };
}

function collectFaults(profile: BrowserContext, origin: string): string[] {
  const faults: string[] = [];
  profile.on('weberror', (fault) => void faults.push(String(fault.error())));
  profile.on('console', (message) => {
    if (/content security policy/i.test(message.text())) faults.push(message.text());
  });
  profile.on('request', (request) => {
    const url = new URL(request.url());
    const isOwn = !url.protocol.startsWith('http') || url.origin === origin;
    if (!isOwn && !isPlayedOutside(url)) faults.push(url.href);
  });
  return faults;
}
