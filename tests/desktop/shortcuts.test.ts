/*
 * Checks shortcuts from both ends: keys are recorded in the help of the main window, then pressed
 * as the system would deliver them, and the windows show what came of it. The second test sends
 * the notes' shortcut both as keys and through the bridge. Time is passed on between presses,
 * because a press that follows another too soon does not count.
 */
import { expect, test } from 'vitest';
import { openDesktop } from './openDesktop';
import { findShortcutRows } from './shortcutRows';

test('new keys for a shortcut work at once and after a restart, and refused keys change nothing', async () => {
  const desktop = await openDesktop();
  const { page } = await desktop.window('index.html');
  await page.getByRole('button', { name: 'Help', exact: true }).click();
  await page.getByText('Custom Shortcuts').click();
  const { row, record } = findShortcutRows(page);

  desktop.refuse('Alt+K');
  await record('Calendar', 'Alt+K');
  await row('Calendar').getByText('This shortcut is unavailable right now.').waitFor();
  // The system gives these keys only to the desktop application, not to the page.
  await record('Calendar', 'Alt+N', desktop.press);
  await row('Calendar').getByText('already assigned to "Desktop Notes"').waitFor();
  await record('Next Tag', 'Alt+N', desktop.press);
  await row('Next Tag').getByText('already assigned to "Desktop Notes"').waitFor();
  // Pressing Alt+N while a row was recording must not have opened the notes as well.
  expect(desktop.windows()).toHaveLength(1);
  await record('Next Tag', 'Alt+X');
  await row('Next Tag').getByRole('button', { name: 'Alt + X' }).waitFor();
  await record('Open Main Window', 'Alt+M');
  await row('Open Main Window').getByRole('button', { name: '⌥M' }).waitFor();

  expect(await desktop.press('Alt+A')).toBe(false);
  expect(await desktop.press('Alt+M')).toBe(true);
  await desktop.pass(100);
  // Two plain toggles would cancel each other out. Pressed again after only 100, the shortcut must
  // still leave the window hidden.
  await desktop.press('Alt+M');
  expect(desktop.windows()).toMatchObject([{ visible: false }]);
  // The refused Alt+K and the taken Alt+N have not cost the calendar its old keys.
  expect(await desktop.press('Alt+C')).toBe(true);
  await desktop.window('type=calendar');
  await desktop.quit();

  const tomorrow = await openDesktop({ folder: desktop.folder, openedAtLogin: true });
  expect(await tomorrow.press('Alt+M')).toBe(true);
  await tomorrow.window('index.html');
});

test('the notes’ shortcut shows and hides them, and a note can be opened by its number', async () => {
  const desktop = await openDesktop();
  const { page } = await desktop.window('index.html');
  await desktop.press('Alt+N');
  const notes = await desktop.window('type=notes');
  // Long enough for the next press to count as a new one.
  await desktop.pass(300);
  await desktop.press('Alt+N');
  await desktop.pass(100);
  await expect.poll(() => notes.visible).toBe(false);
  const ask = (noteSlot: number) =>
    page.evaluate(
      (noteSlot) =>
        window.desktopBridge?.desktopRunShortcutAction?.({ id: 'notesShortcut', noteSlot }),
      noteSlot,
    );
  await desktop.pass(300);
  // Note 7 does not exist, so this counts as the shortcut itself. Its second press comes too soon.
  expect(await Promise.all([ask(7), ask(7)])).toMatchObject([{ success: true }, false]);
  // A note that exists is opened, not toggled: the request succeeds right after the others, and
  // the notes stay visible.
  expect(await ask(6)).toMatchObject({ success: true });
  expect(notes.visible).toBe(true);
});
