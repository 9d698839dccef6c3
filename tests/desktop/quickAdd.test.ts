/*
 * Tests the small window that takes a new task and hands it to the main window, which stores it.
 * The tests put the main window in states where it cannot take the task at once: hidden, loading,
 * closed, showing another page, or with full storage. They then check the stored list for lost or
 * doubled tasks. The shell's clock is moved by hand with pass, so that new attempts come without
 * real waiting. The last two tests are about the window itself: its place, its unsent text, and
 * keys pressed before its code has loaded.
 */
import { expect, test } from 'vitest';
import type { DesktopOptions } from '../../app/shell/runtime/startDesktop';
import { IME_SETTLE_MS } from '../../app/src/utils/installImeGuard';
import { findAccessibilityFaults } from '../accessibility';
import { fillStorage } from '../page/fillStorage';
import { openDesktop } from './openDesktop';

async function start(options: DesktopOptions = {}) {
  const desktop = await openDesktop(options);
  const main = await desktop.window('index.html');
  // The main window comes to the front once more after its start. It would take the focus.
  await desktop.pass(300);
  return { desktop, main };
}

test('quick add saves a task while the main window is hidden, loading or closed', async () => {
  const { desktop, main } = await start({ records: { 'nefo-darkmode-v3': 'dark' } });
  const storedTexts = async () => {
    // Reading goes through the shell and not through a page, so it also serves when the main
    // window is closed.
    const tasks = await desktop.shell.readRendererJsonStorage('nefo-tasks');
    return (tasks as { text: string }[]).map(({ text }) => text);
  };
  async function add(text: string) {
    await desktop.press('Alt+J');
    const { page } = await desktop.window('quick-add.html');
    await page.locator('#task-input:focus').fill(text);
    await page.keyboard.press('Enter');
    // The row reads "in progress" once the task is saved. A task that still waits has another
    // label.
    await page.getByRole('row', { name: text }).getByText('进行中').waitFor();
    return page;
  }

  await main.close();
  expect(main.visible).toBe(false);
  const page = await add('While hidden');
  expect(await findAccessibilityFaults(page)).toEqual([]);
  await page.keyboard.press('Escape');
  await expect.poll(storedTexts).toEqual(['While hidden']);

  // The reload is not awaited, so the task is sent while the page is still loading.
  void main.page.reload();
  await (await add('While loading')).keyboard.press('Escape');
  await expect.poll(storedTexts).toEqual(['While hidden', 'While loading']);

  // With this preference off, closing removes the window instead of hiding it. Nothing is left to
  // store the next task.
  desktop.shell.updateDesktopPreferences({ minimizeToTray: false });
  await main.close();
  expect(desktop.windows()).toEqual([]);
  const last = await add('While gone');
  await expect.poll(storedTexts).toEqual(['While hidden', 'While loading', 'While gone']);
  await last.getByRole('row', { name: 'While gone' }).getByRole('checkbox').click();
  const readLast = async () => (await desktop.shell.readRendererJsonStorage('nefo-tasks')).at(-1);
  await expect.poll(readLast).toMatchObject({ done: true });
  // Only visible windows count, because a hidden main window may have come back to store the task.
  expect(desktop.windows().filter(({ visible }) => visible)).toHaveLength(1);
});

test('quick add keeps a task until the main window answers, also over a restart', async () => {
  const { desktop, main } = await start();
  const { page } = main;
  const address = page.url();
  async function addAndLeave(text: string) {
    // On the blank page, nothing of the application is left to answer quick add.
    await page.goto('about:blank');
    await desktop.press('Alt+J');
    const quickAdd = await desktop.window('quick-add.html');
    await quickAdd.page.locator('#task-input:focus').fill(text);
    await quickAdd.page.keyboard.press('Enter');
    await quickAdd.page.keyboard.press('Escape');
    await expect.poll(desktop.windows).toHaveLength(1);
  }
  await addAndLeave('Buy tea @2026-12-24');
  // The task must outlast a long time without an answer. The 5000 after the page's return leave
  // time for another attempt.
  await desktop.pass(15_000);
  await page.goto(address);
  await desktop.pass(5000);
  await page.getByText('Buy tea').first().waitFor();
  await addAndLeave('Buy milk');
  // The second task is still unanswered here, so it has to reach the next start through the
  // folder.
  await desktop.quit();

  const tomorrow = await start({ folder: desktop.folder });
  await tomorrow.main.page.getByText('Buy milk').first().waitFor();
  const tasks = await tomorrow.desktop.shell.readRendererJsonStorage('nefo-tasks');
  // Exactly two entries means that repeated attempts added nothing twice. The date has moved out
  // of the text into its own field, and the pattern leaves room for a local midnight that is still
  // the day before in UTC.
  expect(tasks).toMatchObject([
    { text: 'Buy tea', dueDate: expect.stringMatching(/^2026-12-2[34]/) },
    { text: 'Buy milk' },
  ]);
});

test('quick add shows a task as waiting until the full storage has room for it', async () => {
  const { desktop, main } = await start();
  await main.page.evaluate(fillStorage);
  await desktop.press('Alt+J');
  const { page } = await desktop.window('quick-add.html');
  // The text is 8 + 20 × 9 = 188 characters long, so that a small rest of free storage cannot hold
  // it.
  await page.locator('#task-input:focus').fill(`Buy tea ${'and milk '.repeat(20)}`);
  await page.keyboard.press('Enter');
  await page.getByRole('row', { name: 'Buy tea' }).getByText('等待保存').waitFor();
  await page.getByPlaceholder('暂时存不下，稍后自动添加').waitFor();

  // Removes one of the entries that fillStorage made, which gives the waiting task its room. The
  // name must match the one used there.
  await main.page.evaluate(() => localStorage.removeItem('4194304-1'));
  await desktop.pass(5000);
  await page.getByRole('row', { name: 'Buy tea' }).getByText('进行中').waitFor();
  expect(await desktop.shell.readRendererJsonStorage('nefo-tasks')).toHaveLength(1);
});

test('the same keys open and close quick add, and it opens at its last place, with a text that the user only looked away from', async () => {
  const { desktop } = await start();
  await desktop.press('Alt+J');
  const quickAdd = await desktop.window('quick-add.html');
  expect(quickAdd).toMatchObject({ title: '快速新增任务', focused: true, alwaysOnTop: true });
  // The window is centred across the display: (1440 - 700) / 2 = 370.
  expect(quickAdd.bounds).toEqual({ x: 370, y: 97, width: 700, height: 82 });
  quickAdd.setBounds({ ...quickAdd.bounds, x: 20, y: 800 });
  await quickAdd.page.keyboard.type('Tea');
  // The window grows with its content but stays on the display.
  await expect.poll(() => quickAdd.bounds.height).toBeGreaterThan(82);
  // At y 800, a window of height 82 ends at 882. Once it has grown it would pass the lower edge at
  // 900, so it must move up to end there.
  expect(quickAdd.bounds.y + quickAdd.bounds.height).toBe(900);
  await desktop.pass(300);
  await desktop.press('Alt+J');
  expect(desktop.windows()).toHaveLength(1);

  await desktop.pass(300);
  await desktop.press('Alt+J');
  const next = await desktop.window('quick-add.html');
  // Closing with the keys drops the text. Losing the focus, as further below, keeps it.
  expect(await next.page.locator('#task-input').inputValue()).toBe('');
  const { x, y } = next.bounds;
  await next.page.keyboard.type('Milk');
  // The window closes when the user turns to another one. Its text waits for the next opening.
  desktop.activate();
  await expect.poll(desktop.windows).toHaveLength(1);
  await desktop.quit();

  const { desktop: tomorrow } = await start({ folder: desktop.folder });
  await tomorrow.press('Alt+J');
  const last = await tomorrow.window('quick-add.html');
  expect(last.bounds).toMatchObject({ x, y });
  await last.page.locator('#task-input:focus').waitFor();
  // The words land behind "Milk" without a click, so the field has the focus and its caret stands
  // at the end.
  await last.page.keyboard.type(' and tea');
  expect(await last.page.locator('#task-input').inputValue()).toBe('Milk and tea');
});

test('quick add takes words, Enter and its closing before its code has loaded', async () => {
  const { desktop, main } = await start();
  let load = () => {};
  // The function given to the promise runs at once, so load is already the real one when it is
  // called below.
  const loaded = new Promise<void>((resolve) => {
    load = resolve;
  });
  // Holds back the window's main code until load is called. It has to be in place before the
  // window opens.
  await main.page.context().route('**/openQuickAdd-*.js', async (route) => {
    await loaded;
    await route.continue();
  });
  await desktop.press('Alt+J');
  const first = await desktop.window('quick-add.html');
  await first.page.locator('#task-input:focus').waitFor();
  await first.page.keyboard.type('Tea');
  await first.page.keyboard.press('Enter');
  await first.page.keyboard.type('Mil');
  // The first window closes without ever getting its code. Its sent task and the unsent "Mil" must
  // both reach the second one.
  desktop.activate();
  await expect.poll(desktop.windows).toHaveLength(1);

  await desktop.pass(300);
  await desktop.press('Alt+J');
  const { page } = await desktop.window('quick-add.html');
  const field = page.locator('#task-input:focus');
  await field.press('End');
  await page.keyboard.type('k');
  await page.keyboard.press('Enter');
  const session = await page.context().newCDPSession(page);
  const compose = { text: 'ni', selectionStart: 2, selectionEnd: 2 };
  await session.send('Input.imeSetComposition', compose);
  // The code arrives in the middle of a composition. The row for "ni" shows that it has taken over
  // the field.
  load();
  await page.getByRole('row', { name: 'ni' }).first().waitFor();
  // The word that is being composed goes on in the same field.
  await session.send('Input.insertText', { text: '你' });
  await expect.poll(() => field.inputValue()).toBe('你');
  await expect
    .poll(() => desktop.shell.readRendererJsonStorage('nefo-tasks'))
    .toMatchObject([{ text: 'Tea' }, { text: 'Milk' }]);
  // Right after a composition, Escape still belongs to the input method.
  await page.waitForTimeout(2 * IME_SETTLE_MS);
  await page.keyboard.press('Escape');
  await expect.poll(desktop.windows).toHaveLength(1);
});
