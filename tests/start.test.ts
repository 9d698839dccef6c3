/*
 * Runs the dashboard as a whole in a browser: tasks shared by two windows, an edit cut off by a
 * reload, and accessibility in both themes. Records put into storage beforehand provide the
 * starting state where a test needs one.
 */
import { expect, test } from 'vitest';
import { getTagColorClasses } from '../app/src/records/task/stickyStyle';
import { findAccessibilityFaults } from './accessibility';
import { openApplication } from './application';
import { isLoaded } from './page/isLoaded';

test('a task added in one window can be ticked in another, and both survive a reload', async () => {
  const { openWindow } = await openApplication();
  const [here, there] = [await openWindow(), await openWindow()];

  await here.getByPlaceholder('Capture a thought').fill('Water the plants @tomorrow');
  await here.keyboard.press('Enter');
  await there.getByRole('checkbox', { name: 'Water the plants' }).click();

  // Waits for the tick to arrive from the other window before the reload, which would otherwise
  // hide that it never came by itself.
  await here.getByRole('checkbox', { name: 'Water the plants', checked: true }).waitFor();
  await here.reload();
  await here.getByRole('checkbox', { name: 'Water the plants', checked: true }).waitFor();
});

test('a reload during an edit keeps what was typed', async () => {
  const { openWindow } = await openApplication({
    records: { 'nefo-tasks': [{ id: 1, text: 'Water' }] },
  });
  const page = await openWindow();
  await page.getByRole('button', { name: 'Water' }).press('Enter');
  await page.getByRole('button', { name: 'Edit task' }).press('Enter');
  // Typed behind "Water", which makes "Water the plants". No Enter follows, so the reload meets an
  // open edit.
  await page.getByRole('textbox', { name: 'Edit task' }).pressSequentially(' the plants');
  await page.reload();
  await page.getByRole('checkbox', { name: 'Water the plants' }).waitFor();
});

test.each(['light', 'dark'])('the %s dashboard passes the accessibility check', async (theme) => {
  // Takes the class from the application's own function, so that the check sees the colours of a
  // real note.
  const colorClass = getTagColorClasses('bg-yellow-100');
  const records = {
    'nefo-darkmode-v3': theme,
    'nefo-tasks': [
      { id: 1, text: 'Finish the report', dueDate: '2026-09-19', colorClass },
      { id: 2, text: '给植物浇水', done: true },
    ],
  };
  const { openWindow } = await openApplication({ records });
  const page = await openWindow();
  await page.locator('[data-calendar-module]').waitFor();
  // `isLoaded` runs inside the page, so it cannot use anything from outside its own body.
  await page.waitForFunction(isLoaded);
  expect(await findAccessibilityFaults(page)).toEqual([]);
});
