/*
 * Checks that tasks survive whatever happens to the window or process that holds them. The first
 * test writes from the application's side while the main window starts, hides, reloads, hangs or
 * is gone, then compares the whole list. The second cuts the page off from its storage and expects
 * the application to load it again. The last runs the application in a separate process, ends it
 * with a signal and opens its folder anew.
 */
import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { mkdtempSync, readFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { setTimeout } from 'node:timers/promises';
import { expect, onTestFinished, test } from 'vitest';
import { openDesktop } from './openDesktop';

const TASKS = 'nefo-tasks';
type Task = { id: number; text: string; done: boolean };

test('the desktop application adds tasks in every state of the main window, and loses none', async () => {
  const desktop = await openDesktop({
    records: { [TASKS]: [{ id: 1, text: 'Tea', done: false }] },
  });
  const { shell } = desktop;
  const read = async () =>
    (await shell.readRendererStorageItem(TASKS, [], { strict: true })) as Task[];
  // Appends to the list as it stands and hands that list along as the expected value. The id
  // follows from the length, so with one task stored the new one gets 2; this stays unique because
  // the test deletes nothing.
  async function add(text: string) {
    const tasks = await read();
    const added = { id: tasks.length + 1, text, done: false };
    await shell.writeRendererStorageItem(TASKS, [...tasks, added], { expectedValue: tasks });
  }

  await add('while it starts');
  const window = await desktop.window('index.html');
  await window.page.getByText('while it starts').waitFor();

  await window.close();
  await add('while it is hidden');

  // Not awaited, so that the next task is added while the page is still loading.
  shell.mainWindow?.page.reload();
  await Promise.all([add('while it loads anew'), desktop.pass(60_000)]);

  // Blocks the page's only thread for half a second. The call is not awaited, as the task has to
  // be added during that time.
  void window.page.evaluate(() => {
    const end = performance.now() + 500;
    while (performance.now() < end);
  });
  await add('while it is busy');

  // Without this preference, closing ends the window instead of hiding it, which the empty list of
  // windows confirms.
  shell.updateDesktopPreferences({ minimizeToTray: false });
  await window.close();
  expect(desktop.windows()).toEqual([]);
  await add('when it is gone');
  // The write has brought a window back, and it must not show itself to the user.
  expect(desktop.windows()).toMatchObject([{ visible: false }]);

  desktop.activate();
  const again = await desktop.window('index.html');
  // A text may stand in several places on the page, and waiting for more than one match would
  // throw.
  for (const { text } of await read()) await again.page.getByText(text).first().waitFor();
  expect((await read()).map(({ text }) => text)).toEqual([
    'Tea',
    'while it starts',
    'while it is hidden',
    'while it loads anew',
    'while it is busy',
    'when it is gone',
  ]);
});

test('the main window loads again if the browser has cut it off from page storage', async () => {
  const tasks = [{ id: 1, text: 'Buy milk', done: false }];
  const { shell, window } = await openDesktop({ records: { [TASKS]: tasks } });
  const { page } = await window('index.html');
  await page.getByText('Buy milk').waitFor();

  const session = await page.context().newCDPSession(page);
  await session.send('Page.enable');
  // From the next load on, the page finds the session's storage under the name localStorage, and
  // so none of the tasks.
  const source = `Object.defineProperty(window, 'localStorage', { value: sessionStorage })`;
  const script = await session.send('Page.addScriptToEvaluateOnNewDocument', { source });
  page.on('framenavigated', async (frame) => {
    // The page gets its real storage back only after passing through an address of the browser
    // itself. A plain reload would run the script again and stay cut off.
    if (frame.url().startsWith('chrome:')) {
      await session.send('Page.removeScriptToEvaluateOnNewDocument', script);
    }
  });
  shell.mainWindow?.page.reload();
  await page.waitForEvent('load');
  expect(await shell.readRendererJsonStorage(TASKS)).toEqual(tasks);
  await page.getByText('Buy milk').waitFor();
});

// SIGKILL leaves a process no chance to write anything at its end, so the tasks must be stored by
// then. SIGTERM can be handled, and that must not lose them either.
test.each(['SIGKILL', 'SIGTERM'])(
  'ten tasks are kept when %s ends the application a few seconds after the last',
  async (signal) => {
    const folder = mkdtempSync(join(tmpdir(), 'tavrin-'));
    const thoughts = Array.from({ length: 10 }, (_, index) => `Thought ${index}`);
    const user = ['scripts/run.mjs', 'tests/desktop/thinkingUser.ts', folder, ...thoughts];
    const application = spawn('node', user, { stdio: ['ignore', 'pipe', 'inherit'] });
    onTestFinished(() => void application.kill());
    let said = '';
    // Output may arrive in pieces, so it is gathered and searched as a whole.
    application.stdout.on('data', (text) => {
      said += text;
    });
    await expect.poll(() => said, { timeout: 50_000 }).toContain('All are added');
    // This is the promise version from node:timers, which hides the global function of the same
    // name in this file.
    await setTimeout(3000);
    const browser = JSON.parse(readFileSync(join(folder, 'running-processes.json'), 'utf8'));
    // The browser's processes get the same signal, so that none of them lives on to finish the
    // writing.
    for (const pid of [application.pid, ...browser]) process.kill(pid, signal);
    await once(application, 'exit');

    const { shell } = await openDesktop({ folder });
    const tasks = (await shell.readRendererStorageItem(TASKS, [])) as Task[];
    expect(tasks.map(({ text }) => text)).toEqual(thoughts);
  },
);
