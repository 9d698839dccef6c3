/*
 * Uploads the same small backup over different local records and checks how it comes in: without a
 * question, merged, or as a replacement. Each row names the button to press, or null where the
 * import must run by itself.
 */
import { expect, onTestFinished, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import { SyncProvider } from '../SyncProvider';
import DataManager from './DataManager';

const playSound = Object.assign(() => undefined, { stopAll() {} });
const backup = {
  'nefo-tasks': [{ id: 2 }],
  'nefo-cycle': { startDate: '2026-09-01' },
  'nefo-neuro-menu-v5': [],
};
/**
 * A preset menu dated to the start of 1970 counts as untouched, so the first row expects no
 * question. The last row adds a menu with an id of its own, and there the question appears.
 */
const firstMenu = { id: 'preset-hormones', updatedAt: new Date(0).toISOString() };

test.each<[string, Record<string, unknown>, string | null, string | null]>([
  [
    'at once where nothing is written yet',
    { 'nefo-tasks': [], 'nefo-cycle': { cycleLength: 28 }, 'nefo-neuro-menu-v5': [firstMenu] },
    null,
    'true',
  ],
  ['beside what is here', { 'nefo-tasks': [{ id: 1 }] }, 'Merge Data', 'true'],
  ['in the place of everything', { 'nefo-tasks': [{ id: 1 }] }, 'Replace Local Data', null],
  [
    'after a question where it replaces a cycle log',
    { 'nefo-cycle': { startDate: '2026-08-04' } },
    'Merge Data',
    'true',
  ],
  [
    'after a question where it replaces menus of one’s own',
    { 'nefo-neuro-menu-v5': [firstMenu, { id: 'custom-7' }] },
    'Merge Data',
    'true',
  ],
])('a backup comes in %s', async (_way, records, choice, muted) => {
  // A navigation would unload the page together with the running test, so it is cancelled.
  const stay = (event: NavigateEvent) => event.preventDefault();
  navigation.addEventListener('navigate', stay);
  onTestFinished(() => navigation.removeEventListener('navigate', stay));
  // The backup does not contain this key. It survives a merge and is gone after a replacement.
  localStorage.setItem('nefo-muted', 'true');
  for (const [key, value] of Object.entries(records)) {
    localStorage.setItem(key, JSON.stringify(value));
  }

  await render(
    <DataManager
      playSound={playSound}
      compressImages
      setCompressImages={() => {}}
      onClose={() => {}}
    />,
    { wrapper: SyncProvider },
  );
  const file = new File([JSON.stringify(backup)], 'tavrin-backup.json');
  await userEvent.upload(page.getByLabelText('Import').last(), file);
  if (choice) await page.getByRole('button', { name: choice }).click();
  await expect.poll(() => localStorage.getItem('nefo-import-success')).toBe('true');
  const tasks: { id: number }[] = JSON.parse(localStorage.getItem('nefo-tasks') ?? '');
  // Task 1 stays only in a merge that had it before, which gives ids 1 and 2. The other rows end
  // with task 2 alone.
  const kept = choice === 'Merge Data' && records['nefo-tasks'] ? [1] : [];
  expect(tasks.map(({ id }) => id).sort()).toEqual([...kept, 2]);
  expect(localStorage.getItem('nefo-muted')).toBe(muted);
});
