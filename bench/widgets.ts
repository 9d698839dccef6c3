import { setFlagsFromString } from 'node:v8';
import { runInNewContext } from 'node:vm';
import type { Page } from 'playwright';
import { openDesktop } from './openDesktop';
import { FRAME_MS, getTime } from './paint';
import type { Row } from './rows';

/** As many as in an hour. The first openings do not count, as they load code that is kept. */
const OPENINGS = 20;
const FIRST_OPENINGS = 10;

/** How soon a shortcut shows a widget, and how much memory the shell holds after many openings. */
export async function widgets(records: Record<string, unknown>): Promise<Row[]> {
  const { desktop, main } = await openDesktop(records);
  await desktop.pass(1000);
  await main.close();

  const rows: Row[] = [];
  let floor = 0;
  for (let opening = 0; opening < FIRST_OPENINGS + OPENINGS; opening++) {
    if (opening === FIRST_OPENINGS) floor = measureMemory();
    const start = performance.now();
    await desktop.press('Alt+F');
    const widget = await desktop.window('type=focus');
    await widget.page.getByRole('button').first().waitFor();
    rows.push({ what: 'a new widget by its shortcut', measured: performance.now() - start });

    await desktop.pass(1000);
    await desktop.press('Alt+F');
    await desktop.pass(1000);
    const isShown = await watchWidget(widget.page);
    const press = getTime();
    await desktop.press('Alt+F');
    const measured = (await isShown()) - press;
    rows.push({ what: 'a hidden widget by its shortcut', measured, goal: 2 * FRAME_MS });
    await widget.close();
    await desktop.pass(60_000);
  }
  const measured = measureMemory();
  rows.push({
    what: 'shell memory after an hour',
    measured,
    floor,
    goal: floor * 1.02,
    unit: 'kB',
  });
  await desktop.quit();
  return rows;
}

/** Waits until the widget is invisible. Returns a function that resolves when it is visible again. */
async function watchWidget(page: Page) {
  await page.waitForFunction(
    () => !document.querySelector('.widget-stage')?.checkVisibility({ opacityProperty: true }),
  );
  const watched = await page.evaluateHandle(() => {
    const shown = new Promise<number>((resolve) => {
      const look = () => {
        const stage = document.querySelector('.widget-stage');
        if (stage?.checkVisibility({ opacityProperty: true })) {
          resolve(performance.timeOrigin + performance.now());
        } else requestAnimationFrame(look);
      };
      look();
    });
    return { shown };
  });
  return () => watched.evaluate(({ shown }) => shown);
}

function measureMemory(): number {
  setFlagsFromString('--expose-gc');
  runInNewContext('gc')();
  return process.memoryUsage().heapUsed / 1000;
}
