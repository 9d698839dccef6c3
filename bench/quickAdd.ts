import { mkdtempSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { pathToFileURL } from 'node:url';
import type { Desktop } from '../app/shell/runtime/startDesktop';
import { openDesktop } from './openDesktop';
import { FRAME_MS, getTime, pressToPaint } from './paint';
import type { Row } from './rows';

const RUNS = 11;

/** How soon the quick add window takes a letter, compared with a window that has only a field. */
export async function quickAdd(records: Record<string, unknown>): Promise<Row[]> {
  const { desktop } = await openDesktop(records);
  await desktop.pass(1000);

  const plain = pathToFileURL(join(mkdtempSync(join(tmpdir(), 'tavrin-')), 'plain.html'));
  writeFileSync(plain, '<input autofocus>');
  const rows: Row[] = [];
  for (let run = 0; run < RUNS; run++) {
    const floor = await open(desktop, 'plain.html', () => openPlain(desktop, plain.href));
    const measured = await open(desktop, 'quick-add.html', () => desktop.press('Alt+J'));
    rows.push({ what: 'quick add takes a letter', measured, floor, goal: floor + 100 });

    const { page } = await desktop.window('quick-add.html');
    await page.getByRole('row').nth(5).waitFor();
    const typed = await pressToPaint(page, () => page.keyboard.press('e'));
    rows.push({ what: 'a keystroke in quick add', measured: typed, goal: FRAME_MS });
    await page.keyboard.press('Escape');
    await desktop.pass(1000);
  }
  await desktop.quit();
  return rows;
}

/** Measures until the window is visible and has painted its field, which must have the focus then. */
async function open(desktop: Desktop, address: string, press: () => unknown) {
  const start = getTime();
  await press();
  const { page } = await desktop.window(address);
  const shown = getTime();
  // Asked before the field is looked for, as Playwright's search would hold up the first frame.
  const painted = await page.evaluate(waitForPaint);
  await page.locator('input:focus').press('a');
  return Math.max(shown, painted) - start;
}

/** Runs in the page, and answers when it first painted something. */
function waitForPaint(): Promise<number> {
  return new Promise((resolve) => {
    const observer = new PerformanceObserver((list) => {
      const [first] = list.getEntries();
      resolve(performance.timeOrigin + (first?.startTime ?? 0));
    });
    observer.observe({ type: 'paint', buffered: true });
  });
}

function openPlain({ shell }: Desktop, address: string) {
  const options = { width: 700, height: 82, page: { allowAutoplay: false } };
  const window = shell.runtime.windows.create(options);
  window.on('readyToShow', window.show);
  window.on('blur', window.close);
  void window.page.load(address);
}
