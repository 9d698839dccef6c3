import type { BrowserContext, Page } from 'playwright';
import { isLoaded } from '../tests/page/isLoaded';
import type { NewProfile } from './main';
import type { Row } from './rows';

const RUNS = 5;
/** A module may wait as long for the one before it. */
const PATIENCE_MS = 1000;

/** What comes after the first screen, for a user who does not wait for it. */
export async function lateParts(newProfile: NewProfile): Promise<Row[]> {
  const rows: Row[] = [];
  for (let run = 0; run < RUNS; run++) {
    const [first, later] = await dragTwice(await newProfile());
    rows.push({
      what: 'the first drag takes hold',
      measured: first,
      floor: later,
      goal: later + 100,
    });
    const floor = await loadModules(await newProfile());
    const measured = await loadModules(await newProfile(), (page) =>
      page.route('**/FocusPill*.js', () => {}),
    );
    rows.push({
      what: 'modules after one that hangs',
      measured,
      floor,
      goal: floor + PATIENCE_MS,
    });
  }
  return rows;
}

/** A task that has just appeared, and the same one when the page is complete. */
async function dragTwice(profile: BrowserContext) {
  const page = await profile.newPage();
  await page.goto('/');
  const first = await drag(page);
  await page.waitForFunction(isLoaded);
  const later = await drag(page);
  await profile.close();
  return [first, later] as const;
}

/** From the press until the task shows that it is held. */
async function drag(page: Page): Promise<number> {
  const task = page.locator('[data-braindump-task-id]').first();
  await task.hover();
  const { x = 0, y = 0 } = (await task.boundingBox()) ?? {};
  const start = performance.now();
  await page.mouse.down();
  const held = page
    .locator('[data-braindump-task-id].outline-dashed')
    .waitFor({ state: 'attached' });
  await page.mouse.move(x + 20, y + 20, { steps: 5 });
  // The hand goes on until something happens.
  const hand = setInterval(() => page.mouse.move(x + 20 + (performance.now() % 9), y + 20), 16);
  await held;
  clearInterval(hand);
  const measured = performance.now() - start;
  await page.keyboard.press('Escape');
  await page.mouse.up();
  return measured;
}

/** From the start until each module but the timer is there. */
async function loadModules(profile: BrowserContext, prepare?: (page: Page) => unknown) {
  const page = await profile.newPage();
  prepare?.(page);
  await page.goto('/');
  const measured = await page.waitForFunction(() => {
    const cards = [
      ...document.querySelectorAll('[data-dashboard-card]:not([data-dashboard-card=timer])'),
    ];
    const isThere =
      cards.length > 0 && cards.every((card) => !card.querySelector('[data-loading]'));
    return isThere && performance.now();
  });
  const time = Number(await measured.jsonValue());
  await profile.close();
  return time;
}
