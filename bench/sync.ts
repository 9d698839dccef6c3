/*
 * Lets a laptop and a phone sync through a backend that runs in this process. In every run the
 * laptop uploads its records, the phone downloads them while keys are pressed, and one edit then
 * travels from the laptop to the phone. `open` answers the pages' requests and adds their sizes to
 * `sent`, which `measure` resets before a step and reads after it. Measured steps must therefore
 * not overlap.
 */
import { gzipSync } from 'node:zlib';
import type { BrowserContext, Page } from 'playwright';
import { startBackend } from '../dev/backend/startBackend';
import type { NewProfile } from './main';
import { FRAME_MS, pressToPaint } from './paint';
import type { Row } from './rows';
import type { Measured } from './rules/openSync';

const RUNS = 5;

/** How much two devices of a heavy user exchange, how long it takes, and how it delays the page. */
export async function sync(newProfile: NewProfile): Promise<Row[]> {
  const backend = await startBackend();
  const rows: Row[] = [];
  let sent = 0;
  for (let run = 0; run < RUNS; run++) {
    // Another account for each run, so that the first upload does not meet records of the run
    // before.
    const email = `${run}@x.example`;
    await backend.signIn(email);
    const laptop = await open(await newProfile());
    await measure('first upload', () => laptop.evaluate((email) => window.openSync(email), email));
    const phone = await open(await newProfile({}));
    // Taken before the download starts, as the floor for the keystrokes during it.
    const floor = await pressKey(phone);
    // Not awaited here, so that typing can go on beside it.
    const download = measure('first download', () =>
      phone.evaluate((email) => window.openSync(email), email),
    );
    await typeMeanwhile(phone, floor, download);
    // After its first upload, a device once downloads everything in the cloud.
    await laptop.evaluate(() => window.syncOnce('pull'));
    await laptop.evaluate(() => window.editTask());
    await measure('sending one edit', () => laptop.evaluate(() => window.syncOnce('push')));
    await measure('receiving one edit', () => phone.evaluate(() => window.syncOnce('pull')));
    for (const page of [laptop, phone]) await page.context().close();
  }
  await backend.close();
  return rows;

  async function open(profile: BrowserContext) {
    // Set before the page is opened, so that its first requests are answered here too.
    await profile.route('**/backend/**', async (route) => {
      const request = route.request();
      const [method, body] = [request.method(), request.postData()];
      const headers = await request.allHeaders();
      const answer = await backend.handler(new Request(request.url(), { method, headers, body }));
      const text = await answer.text();
      // Servers compress their answers, but browsers do not compress requests.
      sent += Buffer.byteLength(body ?? '') + gzipSync(text).length;
      const { status } = answer;
      await route.fulfill({ status, headers: Object.fromEntries(answer.headers), body: text });
    });
    const page = await profile.newPage();
    await page.goto('/');
    return page;
  }

  async function typeMeanwhile(page: Page, floor: number, sync: Promise<void>) {
    let isOver = false;
    // Ends the loop after a failure as well. The error then surfaces where `ending` is awaited.
    const ending = sync.finally(() => {
      isOver = true;
    });
    // At least one key is pressed even if the sync is already over, since `finally` calls back
    // only later.
    while (!isOver) {
      const measured = await pressKey(page);
      rows.push({ what: 'a keystroke meanwhile', measured, floor, goal: floor + 2 * FRAME_MS });
    }
    await ending;
  }

  async function measure(what: string, act: () => Promise<Measured>) {
    sent = 0;
    const { time, longestTask } = await act();
    rows.push(
      { what, measured: time },
      { what: `${what}, on the way`, measured: sent / 1000, unit: 'kB' },
      { what: `${what}, longest task`, measured: longestTask, goal: 50 },
    );
  }
}

const pressKey = (page: Page) => pressToPaint(page, () => page.keyboard.press('a'));
