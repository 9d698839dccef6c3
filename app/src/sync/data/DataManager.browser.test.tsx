/*
 * Drives the real data dialog in a browser, with records put into localStorage before it opens.
 * The tests cover the storage map with its questions before a deletion, its search and its damaged
 * entries, then the export menu and the cancelling of an import. They check the visible page as
 * well as what is left in localStorage, since either could be right while the other is wrong.
 */
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import { openSecondWindow } from '../../../../tests/page/secondWindow';
import { SyncProvider } from '../SyncProvider';
import DataManager from './DataManager';

const TRASH = 'nefo-trash-bin';
const store = (key: string, value: unknown) => localStorage.setItem(key, JSON.stringify(value));
const trashed = (text: string) => ({
  sourceKey: 'nefo-tasks',
  deletedAt: '2026-09-17T08:00:00Z',
  content: { id: text, text },
});
/**
 * Reads what is stored and not what is shown, so a test can tell a real deletion from a row that
 * merely vanished.
 */
const trashedTexts = () =>
  JSON.parse(localStorage.getItem(TRASH) ?? '[]').map(
    ({ content }: ReturnType<typeof trashed>) => content.text,
  );

const dialog = page.getByRole('dialog', { name: 'Storage & Backups' });
const button = (name: string | RegExp) => page.getByRole('button', { name });
/**
 * Where list items are nested, the outer one contains the text as well. The last match in document
 * order is then the innermost.
 */
const row = (text: string) => page.getByRole('listitem').filter({ hasText: text }).last();
const focused = () => document.activeElement?.getAttribute('aria-label');

const playSound = Object.assign(() => undefined, { stopAll() {} });
const open = () =>
  render(
    <DataManager
      onClose={() => {}}
      playSound={playSound}
      compressImages
      setCompressImages={() => {}}
    />,
    { wrapper: SyncProvider },
  );
/**
 * Records must be stored before this call, since it waits until the entry of the trash bin is
 * visible.
 */
const openStorage = async () => {
  await open();
  await page.getByRole('radio', { name: 'Storage Map' }).click();
  await expect.element(button(/^Trash Bin/)).toBeVisible();
};

beforeEach(() => page.viewport(1280, 900));

test('a question stays with its entry while another window changes the list', async () => {
  store(TRASH, [trashed('Tea'), trashed('Cups')]);
  await openStorage();
  await button(/^Trash Bin/).click();
  await row('Cups').getByRole('button', { name: 'Delete Permanently' }).click();

  // A browser sends the `storage` event only to other windows of the same origin, so the write has
  // to come from a second one.
  const { localStorage: theirs } = openSecondWindow();
  // Milk at the front moves Cups from position 1 to 2. A question remembered by its position would
  // now stand at Tea.
  theirs.setItem(TRASH, JSON.stringify([trashed('Milk'), trashed('Tea'), trashed('Cups')]));
  await expect.element(row('Milk')).toBeVisible();
  expect(button('Confirm').elements()).toHaveLength(1);
  await row('Cups').getByRole('button', { name: 'Confirm' }).click();
  expect(trashedTexts()).toEqual(['Milk', 'Tea']);
  await expect.element(row('Cups')).not.toBeInTheDocument();
});

test('the keyboard alone can delete a list, but never by pressing Enter twice', async () => {
  store('nefo-tasks', [{ id: 1, text: 'Tea' }]);
  store('nefo-cycle', { cycleLength: 28 });
  await openStorage();
  button(/^Current Tasks/)
    .element()
    .focus();
  // Enter on the delete button opens the question with the focus on Cancel. A second Enter
  // therefore cancels, and the focus returns to the button.
  await userEvent.keyboard('{Tab}{Enter}');
  expect(focused()).toBe('Cancel');
  await userEvent.keyboard('{Enter}');
  expect(focused()).toBe('Delete');
  // This time Escape answers the question. It must close the question alone, since the next step
  // still needs the button in the dialog.
  await userEvent.keyboard('{Enter}{Escape}');
  expect(focused()).toBe('Delete');
  await userEvent.keyboard('{Enter}');
  await expect.element(page.getByRole('alert')).toHaveTextContent('“Current Tasks”');
  // The button that confirms comes just before Cancel in the tab order, so a deletion takes a
  // deliberate step back.
  await userEvent.keyboard('{Shift>}{Tab}{/Shift}{Enter}');
  expect(localStorage.getItem('nefo-tasks')).toBeNull();
  await expect.element(button(/^Current Tasks/)).not.toBeInTheDocument();
  // The focused button disappears together with its entry. The focus must then move to something
  // inside the dialog, or the keyboard user would be lost.
  expect(dialog.element().contains(document.activeElement)).toBe(true);
});

test('a search looks into open lists, and is empty again when its tab is opened anew', async () => {
  store('nefo-tasks', [
    { id: 1, text: 'Tea' },
    { id: 2, text: 'Cups' },
  ]);
  // The stored text breaks off in the middle of an entry, so it cannot be parsed as JSON.
  store('nefo-damaged-nefo-tasks', ['{"id":3,"text":"Sau']);
  await openStorage();
  const search = page.getByPlaceholder('Filter by key...');
  await search.fill('cups');
  // The list of tasks is still closed, so the search does not look at its entries. The same word
  // finds one match once the list is open.
  await expect.element(page.getByText('No data found')).toBeVisible();
  await search.fill('');
  await button(/^Current Tasks/).click();
  await search.fill('cups');
  await expect.element(page.getByText('Found 1 matches')).toBeVisible();
  await expect.element(row('Cups')).toBeVisible();
  // `elements()` does not wait, which is fine here because the filtered list has been awaited just
  // above.
  expect(row('Tea').elements()).toEqual([]);

  // A text that could not be read is still shown here, to copy or to delete it.
  await search.fill('');
  await button(/^Unreadable: Current Tasks/).click();
  await expect.element(row('Sau')).toBeVisible();

  // The list opens also with damaged entries, which a backup may bring.
  store(TRASH, [
    'Saucer',
    { sourceKey: 5, content: null },
    { content: { id: 3, text: { toString: 1 } } },
  ]);
  // The third damaged entry has a text whose `toString` is a number, so turning it into a string
  // would throw a TypeError.
  await search.fill('');
  await button(/^Trash Bin/).click();
  await expect.element(page.getByText('Data Breakdown (3 items)')).toBeVisible();

  await page.getByRole('radio', { name: 'Cloud Sync' }).click();
  await page.getByRole('radio', { name: 'Storage Map' }).click();
  await expect.element(search).toHaveValue('');
});

test('the menu shows that the text was copied before it closes, and stays after a failure', async () => {
  onTestFinished(() => void vi.restoreAllMocks());
  vi.spyOn(console, 'error').mockReturnValue();
  const alert = vi.spyOn(window, 'alert').mockReturnValue();
  // Only the first call is rejected. The second attempt gets its own answer below.
  const write = vi.spyOn(navigator.clipboard, 'writeText').mockRejectedValueOnce(new Error('no'));
  await open();
  await button('Export').click();
  const copy = button(/^Copy Markdown/);
  await copy.click();
  await expect.poll(() => alert.mock.calls).toEqual([['Export failed: no']]);

  write.mockResolvedValue();
  await copy.click();
  await expect.poll(() => write.mock.calls.length).toBe(2);
  // The order of these two lines is the point: the item must still be visible after the copy is
  // written, and go only afterwards.
  await expect.element(copy).toBeVisible();
  await expect.element(copy).not.toBeInTheDocument();
});

test('a backup replaces nothing before the user has chosen so', async () => {
  store('nefo-tasks', [{ id: 1, text: 'Tea' }]);
  await open();
  // The list in this backup is empty, so an import that replaced the data too early would remove
  // Tea.
  const file = new File(['{"nefo-tasks":[]}'], 'tavrin-backup.json');
  const chooser = dialog.getByLabelText('Import').last();
  await userEvent.upload(chooser, file);
  await expect.element(page.getByText('tavrin-backup.json')).toBeVisible();
  await button('Cancel').click();
  await expect.element(page.getByRole('alertdialog')).not.toBeInTheDocument();
  expect(localStorage.getItem('nefo-tasks')).toContain('Tea');
  // The browser reports the same file again only if the field is empty by then.
  await expect.element(chooser).toHaveValue('');
});
