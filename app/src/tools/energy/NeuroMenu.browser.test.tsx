/*
 * Drives the rendered energy module in a browser with presses, drags and typed keys, then checks
 * the page, the mocked callbacks and the lists in `localStorage`. A test that needs certain menus
 * stores them before it calls `open`; the others start with the preset menu at position 0, and
 * their first own menu follows at position 1. Changes from another window are imitated by
 * `writeText` while the module is open. Checks use `poll` where the result may arrive a little
 * after the input.
 */
import { StrictMode } from 'react';
import { expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import { drawn } from '../../../../tests/page/drawn';
import { fillStorage } from '../../../../tests/page/fillStorage';
import { finger } from '../../../../tests/page/finger';
import type { EnergyMenu } from '../../records/energy/energyMenu';
import { writeText } from '../../storage/storedText';
import { keepWriting } from '../../writing/keepWriting';
import NeuroMenu, { type NeuroMenuProps } from './NeuroMenu';

keepWriting();

/**
 * A missing key gives null, so `menus()[0]` can only be read once a list has been stored.
 */
const stored = (key: string) => JSON.parse(localStorage.getItem(key) ?? 'null');
const menus = (): EnergyMenu[] => stored('nefo-neuro-menu-v5');
/**
 * The default also applies to undefined: `titles(menus()[1])` gives the titles of the first menu
 * if there is no second one.
 */
const titles = (menu = menus()[0]) => menu?.items.map(({ title }) => title);
/**
 * Without `exact`, 'Add' would also match 'Add Section' and 'Add New Menu'.
 */
const button = (name: string) => page.getByRole('button', { name, exact: true });

/**
 * The given props come last and so replace the defaults. `StrictMode` runs effects twice in
 * development, which brings out an effect that does not clean up after itself.
 */
async function open(props: Partial<NeuroMenuProps> = {}) {
  const playSound = Object.assign(vi.fn(), { stopAll: vi.fn() });
  // Both callbacks report success unless a test says otherwise, as the module notes an action only
  // after true.
  const onAddToTodo = vi.fn<NeuroMenuProps['onAddToTodo']>(() => true);
  const onArchiveCompleted = vi.fn<NeuroMenuProps['onArchiveCompleted']>(() => true);
  const screen = await render(
    <div style={{ height: 600 }}>
      <NeuroMenu
        enableBingo
        playSound={playSound}
        onAddToTodo={onAddToTodo}
        onArchiveCompleted={onArchiveCompleted}
        {...props}
      />
    </div>,
    { wrapper: StrictMode },
  );
  const heard = () => playSound.mock.calls.map(([name]) => name);
  return { ...screen, heard, onAddToTodo, onArchiveCompleted };
}

test('a press adds an action to the tasks, and a long press adds it as done', async () => {
  const { onAddToTodo } = await open();
  await button('Hype Playlist').click();
  // The title is the only argument here, while a long press also passes the state of the task.
  expect(onAddToTodo.mock.calls).toEqual([['Hype Playlist']]);

  const { x, y } = button('Pet a Cat/Dog').element().getBoundingClientRect();
  await finger.press(x + 20, y + 10);
  // The finger is still down, so the length of the press has to add the action, not the lift.
  await expect.poll(() => onAddToTodo.mock.calls.length).toBe(2);
  await finger.lift();
  await expect.element(page.getByRole('status')).toHaveTextContent('Noted: Pet a Cat/Dog');
  // `others` catches a third call, which would come if the lift after a long press counted as a
  // click too.
  const [, [title, task] = [], ...others] = onAddToTodo.mock.calls;
  expect(title).toBe('Pet a Cat/Dog');
  expect(task).toEqual({ done: true, completedAt: task?.updatedAt, updatedAt: expect.any(String) });
  expect(others).toEqual([]);
});

test('Surprise Me draws an action', async () => {
  const { onAddToTodo, heard } = await open();
  await button('Surprise Me').click();
  await expect.element(page.getByText('Deciding...')).toBeVisible();
  // Enter is sent only once this button has the focus, as the draw has to end first.
  await expect.element(button("Let's do this!")).toHaveFocus();
  // The draw is random, so the expected title is read from the dialog. The name hides the imported
  // `drawn` within this test.
  const drawn = page.getByRole('dialog').getByRole('status').element().textContent;
  await userEvent.keyboard('{Enter}');
  expect(onAddToTodo.mock.calls).toEqual([[drawn]]);
  expect(heard()).toEqual(['click', 'success', 'recharge']);
  await expect.element(button('Surprise Me')).toHaveFocus();
});

test('preset actions can be renamed, sorted, deleted and restored', async () => {
  await open();
  await button('Edit').click();
  // Opens this title, and the press on the next one closes it unchanged. The last check of
  // `customTitle` depends on that.
  await button('Watch a funny clip').click();
  await button('Clear Desk Surface').click();
  // In an open field a drag selects text, and must not move the action.
  await userEvent.dragAndDrop(page.getByRole('textbox'), button('Hype Playlist'));
  expect(menus()[0]?.items[1]?.title).toBe('Clear Desk Surface');
  // The spaces around the title are dropped when it is saved.
  await userEvent.fill(page.getByRole('textbox'), ' Make tea ');
  await userEvent.keyboard('{Enter}');
  await expect.element(button('Make tea')).toBeVisible();
  expect(menus()[0]?.items[1]).toMatchObject({ title: 'Make tea', customTitle: true });
  // A field that was opened and closed without a change does not count as a new title.
  expect(menus()[0]?.items[11]).not.toHaveProperty('customTitle', true);

  // The menu begins with 5 Jumping Jacks, Make tea and Hype Playlist. Dropped on the third, the
  // first action takes its place, and the other two move up by one.
  await userEvent.dragAndDrop(button('5 Jumping Jacks'), button('Hype Playlist'));
  const ordered = ['Make tea', 'Hype Playlist', '5 Jumping Jacks'];
  await expect.poll(() => titles()?.slice(0, 3)).toEqual(ordered);
  await userEvent.dragAndDrop(button('5 Jumping Jacks'), button('Pet a Cat/Dog'));
  expect(titles()?.slice(0, 3)).toEqual(ordered);

  await button('Delete: Hype Playlist').click();
  expect(titles()).not.toContain('Hype Playlist');
  // The pressed button went away with its action, so the focus passes to the action that followed.
  await expect.element(button('5 Jumping Jacks')).toHaveFocus();
  // The action has to return to its old place between the other two, not to the end.
  await button('Undo').click();
  expect(titles()?.slice(0, 3)).toEqual(ordered);
});

test('a half-written title stays open during a press on a control, and is saved by one on another title', async () => {
  await open();
  await button('Add New Menu').click();
  await button('Add Section').click();
  await userEvent.keyboard('Calm{Enter}{Escape}');
  await button('Calm').click();
  // Opening a title by a press lets the typed text replace it, so 'Qui' takes the place of 'Calm'.
  // The press on 'Add Section' leaves the field open, and 'et' completes the word to 'Quiet'.
  await userEvent.keyboard('Qui');
  await button('Add Section').click();
  await userEvent.keyboard('et');
  // This press is on another title, so it saves 'Quiet' and opens the new section's name for
  // 'Loud'.
  await button('New Section').last().click();
  await userEvent.keyboard('Loud{Enter}');
  await expect.element(button('Quiet')).toBeVisible();
  await expect.element(button('Loud')).toBeVisible();
});

test('users make menus of their own, and a deleted one stays deleted', async () => {
  await open();
  await button('Add New Menu').click();
  await userEvent.keyboard('Evening');
  await button('Add Section').click();
  await button('New Section').click();
  await userEvent.fill(page.getByRole('textbox', { name: 'Rename' }), 'Quiet');
  await button('Add').click();
  await expect.element(button('Quiet')).toBeVisible();
  await userEvent.keyboard('Read{Enter}');
  // Enter in an empty field adds no action, which is why only two titles are stored in the end.
  await userEvent.keyboard('{Enter}{Escape}');
  await button('Add').click();
  await userEvent.keyboard('Knit');
  await button('Add Section').click();
  await button('Add').click();
  await expect.element(page.getByRole('textbox', { name: 'New item' })).toHaveValue('');
  // There are two sections by now, so four more make six, and then the button for adding them
  // disappears.
  for (const _ of [3, 4, 5, 6]) await button('Add Section').click();
  await expect.element(button('Add Section')).not.toBeInTheDocument();

  // Keeps the menu as it was before the clock is set back, for the comparison of the times below.
  const [, own] = menus();
  expect(own).toMatchObject({ title: 'Evening', type: 'custom', isDraft: false });
  // Six different ids show that sections added in quick succession do not share one.
  expect(new Set(own?.categories.map(({ id }) => id)).size).toBe(6);
  // As if another device had changed it last, whose clock is ahead.
  vi.setSystemTime(Date.now() - 3_600_000);
  await button('Save').click();
  // Saving the menu also saves the text in the open field.
  await expect.poll(() => titles(menus()[1])).toEqual(['Read', 'Knit']);
  // A block without actions is only shown while the menu is edited.
  await expect.poll(() => page.getByRole('heading', { level: 3 }).elements().length).toBe(1);
  await button('Edit').click();
  await button('Delete Section').first().click();
  await button('Confirm').click();
  // Both actions belonged to the deleted section and go with it.
  await expect.poll(() => titles(menus()[1])).toEqual([]);
  const { updatedAt = '' } = menus()[1] ?? {};
  // The clock now runs an hour behind the stored time, so a plain reading of it would give an
  // earlier `updatedAt`. The new time has to come after the stored one all the same. ISO times can
  // be compared as text.
  expect(updatedAt > (own?.updatedAt ?? '')).toBe(true);

  // With the preset and 'Evening' this makes three menus, the most that `MenuDots` allows.
  await button('Add New Menu').click();
  await expect.element(button('Add New Menu')).not.toBeInTheDocument();
  await button('Evening').click();
  // The record of the deletion fits into the full storage, as the menu is removed first.
  fillStorage();
  await button('Delete menu').click();
  // Escape takes back the question and returns the focus to the button, so Enter can ask again.
  await userEvent.keyboard('{Escape}');
  await expect.element(button('Delete menu')).toHaveFocus();
  await userEvent.keyboard('{Enter}');
  await button('Confirm').click();
  await expect.element(button('Edit')).toHaveFocus();
  await expect.element(page.getByText('Dopamine Snacks')).toBeVisible();
  // The untitled third menu moves up to the second place.
  expect(menus().map(({ title }) => title)).toEqual(['Dopamine Snacks', '']);
  // Deletions are recorded by storage key and then by the id of the menu, with the time as the
  // value.
  const { [own?.id ?? '']: deletedAt } = stored('nefo-deleted-ids')['nefo-neuro-menu-v5'];
  expect(deletedAt > updatedAt).toBe(true);
});

test('what one types on after Enter becomes the next action, and after "Add Section" its name', async () => {
  await open();
  await button('Add New Menu').click();
  await button('Add Section').click();
  await userEvent.keyboard('Quiet hours{Enter}');
  await userEvent.keyboard('Ice bath{Enter}');
  await userEvent.keyboard('Tango dance{Enter}');
  await button('Ice bath').click();
  // Enter after a renamed action leads on to a new one at the end of the section, so 'Nap' is
  // stored behind 'Tango dance'.
  await userEvent.keyboard('Cold shower{Enter}');
  await userEvent.keyboard('Nap{Enter}');
  // The next field waits behind the button, which works as ever.
  await button('Add').click();
  // The first Enter stores 'Read'. The second one meets an empty field, which closes and gives the
  // focus back to the button.
  await userEvent.keyboard('Read{Enter}{Enter}');
  await expect.element(button('Add')).toHaveFocus();
  expect(menus()[1]?.categories.map(({ title }) => title)).toEqual(['Quiet hours']);
  expect(titles(menus()[1])).toEqual(['Cold shower', 'Tango dance', 'Nap', 'Read']);
});

test('whoever leaves a title by Tab and comes back goes on there', async () => {
  await open();
  await button('Add New Menu').click();
  await button('Add Section').click();
  await userEvent.keyboard('Quiet{Enter}Read{Enter}{Escape}');
  for (const title of ['Quiet', 'Read']) {
    await button(title).click();
    // Two steps with Tab lead away from the field, and two with Shift lead back. The text has to
    // go on where it stopped, so 'Quiet' becomes 'Quiet a' and then 'Quiet a lot'; if the title
    // were selected anew, ' lot' would replace it.
    await userEvent.keyboard('{End} a{Tab>2/}{Shift>}{Tab>2/}{/Shift} lot{Enter}{Escape}');
  }
  await expect.poll(() => titles(menus()[1])).toEqual(['Read a lot']);
  expect(menus()[1]?.categories.map(({ title }) => title)).toEqual(['Quiet a lot']);
});

test('a section comes back if another window deletes it while the user writes in it', async () => {
  await open();
  await button('Add New Menu').click();
  await button('Add Section').click();
  const [preset, own] = menus();
  await button('Add').click();
  await userEvent.keyboard('Knit');
  // 'Knit' has not been confirmed with Enter when the list without the section arrives. Section
  // and action both have to survive.
  writeText('nefo-neuro-menu-v5', JSON.stringify([preset, { ...own, categories: [] }]));
  await expect.poll(() => titles(menus()[1])).toEqual(['Knit']);
  await expect.element(button('Knit')).toBeVisible();

  // The user's own deletion counts, whatever is half-written there.
  await button('Add').click();
  await userEvent.keyboard('Read');
  await button('Delete Section').click();
  await button('Confirm').first().click();
  await expect.element(button('Knit')).not.toBeInTheDocument();
  expect(menus()[1]).toMatchObject({ categories: [], items: [] });
});

test('a menu comes back if another window deletes it while the user writes in it', async () => {
  const menu = (id: string) => ({ id, type: 'custom', title: id, categories: [], items: [] });
  const [first, second, third] = ['First', 'Second', 'Third'].map(menu);
  localStorage.setItem('nefo-neuro-menu-v5', JSON.stringify([first, second, third]));
  await open();
  await button('Second').click();
  await button('Edit').click();
  await page.getByRole('textbox').click();
  await userEvent.keyboard('{End} br');
  // The other window deletes two menus and renames the third, so the test can tell which of its
  // changes last.
  const left = [{ ...third, title: 'Fourth' }];
  writeText('nefo-neuro-menu-v5', JSON.stringify(left));
  await drawn();
  await userEvent.keyboard('eak');
  // Only the menu being written in returns, behind the one that was left. 'First' stays deleted,
  // and 'Fourth' keeps its new title.
  await expect.poll(() => menus().map(({ title }) => title)).toEqual(['Fourth', 'Second break']);

  // The user's own deletion counts, whatever is half-written there.
  await button('Add Section').click();
  await button('Add').click();
  await userEvent.keyboard('Read');
  await button('Delete menu').click();
  await button('Confirm').first().click();
  await expect.poll(() => menus().map(({ title }) => title)).toEqual(['Fourth']);
  await expect.element(page.getByRole('heading', { name: 'Fourth' })).toBeVisible();
});

test('one goes on writing in a menu while another window chooses another one, or the bingo card', async () => {
  await open();
  await button('Add New Menu').click();
  await userEvent.keyboard('Even');
  // The selection and the mode are stored, so another window can change them. Position 0 would
  // lead to the preset and away from the open title.
  writeText('nefo-energy-selected-menu', '0');
  writeText('nefo-energy-standalone-mode', '"bingo"');
  await drawn();
  await userEvent.keyboard('ing');
  // Both halves of the word have to end up in the same title.
  await expect.poll(() => menus()[1]?.title).toBe('Evening');
});

test('the menu that older versions kept for the cycle tracker is removed for good', async () => {
  const menu = (id: string) => ({ id, type: 'custom', title: id });
  const list = ['custom-1', 'custom-cycle-energy-v1', 'custom-2'].map(menu);
  localStorage.setItem('nefo-neuro-menu-v5', JSON.stringify(list));
  // Position 2 is 'custom-2' in the stored list. After the removal only positions 0 and 1 are
  // left, and the first menu is shown.
  localStorage.setItem('nefo-energy-selected-menu', '2');
  await open();
  await expect.element(page.getByRole('heading', { name: 'custom-1' })).toBeVisible();
  expect(menus().map(({ id }) => id)).toEqual(['custom-1', 'custom-2']);
  expect(Object.keys(stored('nefo-deleted-ids')['nefo-neuro-menu-v5'])).toEqual([
    'custom-cycle-energy-v1',
  ]);
});

test('a damaged menu is shown as far as possible, and its record is kept until the user changes it', async () => {
  // This record has no type and no categories, its title is a number, and its action has an object
  // for a title.
  const damaged = { id: 'custom-1', title: 7, items: [{ id: 1, title: { a: 1 }, category: 2 }] };
  const mine = { id: 'custom-2', type: 'custom', title: 'Mine', categories: [], items: [] };
  localStorage.setItem('nefo-neuro-menu-v5', JSON.stringify([damaged, 'lost', mine]));
  await open();
  await expect.element(page.getByRole('heading', { name: '7' })).toBeVisible();
  await button('Mine').click();
  await button('Edit').click();
  await userEvent.fill(page.getByRole('textbox'), 'Evening');
  // A change to one menu leaves the damaged record as it was stored. The entry that is no menu at
  // all is kept too, but moves to the end.
  await expect.poll(menus).toMatchObject([damaged, { title: 'Evening' }, 'lost']);
});

test('lit tiles are saved to the archive, and can be saved again if that failed', async () => {
  const { onArchiveCompleted, heard } = await open({ initialMode: 'bingo' });
  const tiles = page.getByRole('group', { name: 'Bingo' }).getByRole('button', { pressed: false });
  await expect.poll(() => tiles.elements().length).toBe(9);
  // The locator finds only tiles that are not lit, and looks anew at each use. The titles are
  // therefore read before the first press changes the result.
  const [first, second, third] = tiles.elements().map(({ textContent }) => textContent ?? '');
  for (const tile of [first, second, third]) await button(tile ?? '').click();
  // The first three of nine tiles fill a row, which makes one line.
  await expect.element(page.getByText('Bingo! 1 lines · Completed 3/9')).toBeVisible();
  // The third press completes the line and plays its own sound in place of the click.
  expect(heard()).toEqual(['click', 'click', 'recharge']);

  onArchiveCompleted.mockReturnValueOnce(false);
  await button('Save completed actions (3)').click();
  // The button still counts three actions after the refusal, so the same press can be repeated.
  await button('Save completed actions (3)').click();
  const [refused, taken] = onArchiveCompleted.mock.calls;
  expect(taken).toEqual(refused);
  expect(taken?.[0].map(({ text }) => text)).toEqual([first, second, third]);
  await expect.element(page.getByRole('link', { name: 'BrainDump' })).toBeVisible();
  // Leaves out the three sounds of the tiles. Two presses gave one sound, as the refused attempt
  // stays silent.
  expect(heard().slice(3)).toEqual(['save']);

  await button('New card').click();
  await expect.element(button('Keep this card')).toHaveFocus();
  await userEvent.keyboard('{Escape}');
  await expect.element(button('New card')).toHaveFocus();
  await button('New card').click();
  // The button behind the dialog has the same name, so the search is limited to the dialog.
  await page.getByRole('dialog').getByRole('button', { name: 'New card' }).click();
  // Nine unlit tiles mean that a new card has replaced the one with three lit.
  await expect.poll(() => tiles.elements().length).toBe(9);
  expect(stored('nefo-energy-standalone-mode')).toBe('bingo');
});

test('the bingo card of a menu with too few actions says how many are missing', async () => {
  // Ten actions with different ids, but 'Action 8' occurs three times. That leaves eight distinct
  // titles, one fewer than the nine tiles need.
  const items = [1, 2, 3, 4, 5, 6, 7, 8, 8, 8].map((number, index) => ({
    id: 100 + index,
    title: `Action ${number}`,
    category: 'a',
  }));
  const menu = { id: 'custom-1', type: 'custom', title: 'Mine', categories: [], items };
  localStorage.setItem('nefo-neuro-menu-v5', JSON.stringify([menu]));
  await open({ initialMode: 'bingo' });
  await expect
    .element(page.getByText('Add 1 more distinct action to create a nine-tile card.'))
    .toBeVisible();
  await button('Back to menu to add actions').click();
  // The button 'Save' exists only while editing, so the way back leads straight into the edit
  // mode.
  await expect.element(button('Save')).toBeVisible();
});
