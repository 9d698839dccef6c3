/*
 * Types into notes windows and checks where the words arrive: in the task list, in storage and in
 * the notes of the next start. The notes window and the main window are separate pages that share
 * their storage, so the tests write in one and read through the other.
 */
import { expect, test } from 'vitest';
import { openDesktop } from './openDesktop';

/**
 * This runs inside the page, so it can use nothing else from this file. A missing key reads as an
 * empty list.
 */
const readStored = (key: string) => JSON.parse(localStorage.getItem(key) ?? '[]');

test('a note opens by its shortcut, becomes tasks only once, and keeps its last words at quitting', async () => {
  const desktop = await openDesktop();
  const main = await desktop.window('index.html');
  expect(await desktop.press('Alt+N')).toBe(true);
  const { page } = await desktop.window('type=notes');
  await page.getByRole('textbox', { name: 'Note text' }).click();
  await page.keyboard.type('Buy milk\nCall Anna');

  const sendToList = async () => {
    await page.getByRole('button', { name: 'Note actions' }).click();
    await page.getByRole('menuitem', { name: 'Send to BrainDump' }).click();
    await page.getByText('Sent', { exact: true }).waitFor();
    // Closes the menu, so that the next click on its button opens it again.
    await page.keyboard.press('Escape');
  };
  await sendToList();
  // Opening the sent note must bring the minimized main window back and must not go through the
  // browser.
  main.minimize();
  await page.getByRole('button', { name: 'Note actions' }).click();
  await page.getByRole('menuitem', { name: 'Open', exact: true }).click();
  await main.page.getByRole('dialog').getByText('Buy milk').waitFor();
  expect([main.visible, desktop.openedAddresses()]).toEqual([true, []]);
  await main.page.keyboard.press('Escape');
  await sendToList();
  await main.page.getByText('Buy milk').first().waitFor();
  const tasks = await main.page.evaluate(readStored, 'nefo-tasks');
  // The note was sent twice with its two lines, and the list must still hold exactly two tasks.
  expect(tasks).toMatchObject([{ text: 'Buy milk' }, { text: 'Call Anna' }]);

  await page.getByRole('textbox', { name: 'Note text' }).click();
  await page.keyboard.type(' tonight, in mid-sent');
  // Quitting follows the last key at once. The words must be saved on the way out.
  await desktop.quit();

  const tomorrow = await openDesktop({ folder: desktop.folder });
  await tomorrow.window('index.html');
  await tomorrow.press('Alt+N');
  const { page: again } = await tomorrow.window('type=notes');
  await expect
    .poll(() => again.getByRole('textbox', { name: 'Note text' }).textContent())
    .toContain('tonight, in mid-sent');
});

test('a note can be opened by its number, and sending it to Reminders fails outside macOS', async () => {
  const desktop = await openDesktop({ platform: 'win32' });
  const main = await desktop.window('index.html');
  // Slots count from 0, so slot 4 is the button "Note 5" and the entry at index 4 in storage.
  await main.page.evaluate(() =>
    window.desktopBridge?.desktopRunShortcutAction?.({ id: 'notesShortcut', noteSlot: 4 }),
  );
  const { page } = await desktop.window('type=notes');
  await page.getByRole('button', { name: 'Note 5', pressed: true }).waitFor();
  await page.keyboard.type('Tea');
  // The bridge is called directly with the target, so the test does not depend on what the menu
  // offers.
  const note = { slot: 4, target: 'reminders', text: 'Tea' } as const;
  const answer = await page.evaluate(
    (note) => window.desktopBridge?.desktopNotesSend?.(note),
    note,
  );
  expect(answer).toEqual({ success: false, error: 'reminders_unavailable' });
  // The browser passes changes of page storage to other windows with a delay.
  const readNote = async () =>
    (await main.page.evaluate(readStored, 'nefo-desktop-notes-v1'))[4]?.text;
  await expect.poll(readNote).toBe('Tea');
});
