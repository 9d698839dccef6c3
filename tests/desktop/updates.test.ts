/*
 * Takes an application through a repair and back again. A release is built in a temporary folder
 * with one changed page, the application runs from its files, and the tray and dialogs start the
 * update. The helper replaces the files after the process has ended, so each stage waits for the
 * change on disk before the application is opened again.
 */
import { type ChildProcess, spawn } from 'node:child_process';
import { mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, onTestFinished, test, vi } from 'vitest';
import { createRelease } from '../../dev/updates/createRelease';
import { openDesktop } from './openDesktop';

// Runs before the imports, so that modules which read the variable while loading already see it.
vi.hoisted(() => vi.stubEnv('VITE_UPDATE_ENTRY', 'yes'));

const PAGE = 'Contents/Resources/dist/index.html';

test('the user can install a repair and undo it, and keeps all data', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'tavrin-'));
  const html = readFileSync('.cache/tests/index.html', 'utf8');
  // The repair differs by one attribute on the html element, which can be found both in the file
  // and in the open page.
  const { app, server } = await createRelease({
    folder,
    pages: '.cache/tests',
    changes: { [PAGE]: html.replace('<html', '<html data-repaired') },
  });
  onTestFinished(() => {
    server.close();
    rmSync(folder, { recursive: true });
  });

  // Pages come from inside the application, which the repair changes, while the data has a folder
  // of its own. Opening again therefore shows new pages with the old tasks.
  const open = () =>
    openDesktop({
      folder: join(folder, 'data', 'Tavrin'),
      pages: join(app, 'Contents/Resources/dist'),
      fetch,
    });
  /** Checks for a repair, answers the dialogs and ends the process, which the helper waits for. */
  async function update(desktop: Awaited<ReturnType<typeof open>>, ...answers: number[]) {
    // Hides Node's own process within this function, so the kill below ends the sleeping one and
    // not the test.
    const process = playProcess();
    // Answers are lined up before the check starts, one for each dialog, as the position of a
    // button.
    for (const answer of answers) desktop.answerDialog(answer);
    await desktop.chooseInTray('Check for Updates…');
    await desktop.ended;
    process.kill();
  }
  const isRepaired = () => readFileSync(join(app, PAGE), 'utf8').includes('data-repaired');

  const old = await open();
  const { page } = await old.window('index.html');
  await page.locator('[data-board-mention=input]').fill('Buy milk');
  await page.keyboard.press('Enter');
  await page.getByText('Buy milk').waitFor();
  await update(old, 0);
  expect(old.dialogs()).toMatchObject([{ message: 'A repair is available' }]);
  await expect.poll(isRepaired).toBe(true);

  const repaired = await open();
  const again = await repaired.window('index.html');
  // One search proves both: the page is the repaired one, and the task is still there.
  await again.page.locator('[data-repaired]').getByText('Buy milk').waitFor();
  // The first 1 picks "Undo last repair", as "Done" is 0. The second agrees to the question that
  // follows.
  await update(repaired, 1, 1);
  expect(repaired.dialogs()).toMatchObject([
    { message: 'You have the latest repair', buttons: ['Done', 'Undo last repair'] },
    { message: 'Undo the last repair and restart?' },
  ]);
  await expect.poll(isRepaired).toBe(false);
});

/** The application runs in the test's own process, so another process ends in its place. */
function playProcess(): ChildProcess {
  // Outlasts the update unless it is killed. The cleanup also ends it when the test fails before
  // that.
  const process = spawn('sleep', ['600']);
  onTestFinished(() => void process.kill());
  vi.stubEnv('TAVRIN_PLAYED_PROCESS', String(process.pid));
  return process;
}
