/*
 * Tests the archive in a real browser, through the whole brain dump rather than the archive
 * component alone. The tasks are put into `localStorage` before rendering, the tests act through
 * roles and visible texts, and results are read from the page or from storage again. Several tests
 * write to storage while a text is being edited, to play the part of another window. Every test
 * starts from the same three tasks.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { cdp, page, userEvent } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import { drawn } from '../../../../../tests/page/drawn';
import { StoredBrainDump } from '../../../../../tests/page/StoredBrainDump';
import type { Task, TaskListKey } from '../../../records/task/task';
import { writeText } from '../../../storage/storedText';
import { installImeGuard } from '../../../utils/installImeGuard';

/**
 * The first test expects this moment to be "Today", so the clock must stand on 18 September 2026
 * when it starts.
 */
const archivedAt = '2026-09-18T07:00:00.000Z';
const store = (key: TaskListKey, tasks: Partial<Task>[]) =>
  localStorage.setItem(key, JSON.stringify(tasks));
/**
 * A key that was not written yet reads as an empty list.
 */
const stored = (key: string) => JSON.parse(localStorage.getItem(key) ?? '[]');

const search = page.getByRole('textbox', { name: 'Search through the past...' });
const button = (name: string) => page.getByRole('button', { name, exact: true });
/**
 * The name matches as a part of the label, so `note('')` finds all notes.
 */
const note = (text: string) => page.getByRole('button', { name: `Edit task: ${text}` });
/**
 * The texts of all visible notes in page order. Steps count as notes too, so a task with one step
 * gives two entries.
 */
const notes = () =>
  note('')
    .elements()
    .map((element) => element.ariaLabel?.replace('Edit task: ', ''));

// The address is reset because a link in it would limit the archive to one task. What the guard
// returns goes back to Vitest, which calls a returned function after the test.
beforeEach(() => {
  history.replaceState(null, '', '/');
  store('nefo-archived-tasks', [
    { id: 1, text: 'Water the plants', archivedAt, done: true, liked: true },
    { id: 2, text: 'Trip', archivedAt, done: true, subtasks: [{ id: 21, text: 'Tickets' }] },
  ]);
  store('nefo-cancelled-tasks', [{ id: 3, text: 'Paint the fence', cancelledAt: archivedAt }]);
  return installImeGuard();
});

test('at midnight, the day that has ended is no longer called "Today"', async () => {
  await render(<StoredBrainDump />);
  await button('View Archive').click();
  await expect.element(page.getByRole('heading', { name: 'Today' })).toBeVisible();
  // The clock jumps to the next day, and the focus event gives the page a reason to look at it
  // again.
  vi.setSystemTime(new Date('2026-09-19T07:00:00+02:00'));
  window.dispatchEvent(new Event('focus'));
  await expect.element(page.getByRole('heading', { name: '09.18' })).toBeVisible();
});

test('the archive can be searched, and the last five searches are kept', async () => {
  await render(<StoredBrainDump />);
  await button('View Archive').click();
  await expect.element(search).toHaveFocus();
  // Capitals find the step "Tickets", so case does not matter and steps are searched. The count
  // below is 1 because it counts tasks, although two notes are shown.
  await userEvent.keyboard('TICKET');
  await expect.element(page.getByText('Victorious 1 times! Impressive!')).toBeVisible();
  expect(notes()).toEqual(['Trip', 'Tickets']);

  // The character is still being composed, so Enter only confirms it and must not store a search.
  const word = { text: '票', selectionStart: 1, selectionEnd: 1 };
  await cdp().send('Input.imeSetComposition', word);
  await userEvent.keyboard('{Enter}');
  expect(stored('nefo-recent-archive-searches')).toEqual([]);

  // After `plant ` the list is `plant, d, c, b, a`, stored without the space. `f` pushes out `a`,
  // and the second `b` moves from the end to the front.
  for (const term of ['a', 'b', 'c', 'd', 'plant ', 'f', 'b']) {
    await search.fill(term);
    await userEvent.keyboard('{Enter}');
  }
  expect(stored('nefo-recent-archive-searches')).toEqual(['b', 'f', 'plant', 'd', 'c']);
  // The name of a chip is its search and its count. The first press searches for it, the second
  // clears the field.
  await button('plant 1').click();
  await expect.poll(notes).toEqual(['Water the plants']);
  await button('plant 1').click();
  await expect.element(search).toHaveValue('');

  await button('Favorites 1').click();
  await expect.poll(notes).toEqual(['Water the plants']);
  // Closing has to return the focus to the button that opened the archive, or keyboard users would
  // lose their place.
  await button('Close').click();
  await expect.element(button('View Archive')).toHaveFocus();
});

test('an archived task can be edited and gets another step', async () => {
  await render(<StoredBrainDump initialView="archived" />);
  // The double click lands at the left edge of the text, so what is typed next goes in front of
  // it. Enter then leads on to a field for a new step.
  await page.getByText('Water the plants').dblClick({ position: { x: 1, y: 10 } });
  await userEvent.keyboard('Today: {Enter}');
  const step = page.getByRole('textbox', { name: 'Break it down...' });
  await userEvent.keyboard('And the herbs{Enter}');
  await expect.element(note('And the herbs')).toBeInTheDocument();
  expect(stored('nefo-archived-tasks')[0]).toMatchObject({
    text: 'Today: Water the plants',
    subtasks: [{ text: 'And the herbs' }],
  });

  // Pressing a step opens the field for another one. While it is empty, both Escape and a press
  // elsewhere close it.
  await page.getByText('Tickets').click();
  await expect.element(step).toBeVisible();
  await userEvent.keyboard('{Escape}');
  await expect.element(step).not.toBeInTheDocument();
  await expect.element(note('Tickets')).toBeInTheDocument();

  await page.getByText('Tickets').click();
  await search.click();
  await expect.element(step).not.toBeInTheDocument();
});

// Ids differ from those of the other tests, and each tab gets its own list, so the draft must be
// found by the id in its key.
test.each([
  ['Completed', 'nefo-archived-tasks', 7],
  ['Cancelled', 'nefo-cancelled-tasks', 8],
] as const)(
  'a half-written step stays in sight under "%s", also in a later window',
  async (tab, key, id) => {
    store(key, [{ id, text: 'Summer', archivedAt, done: true }]);
    // A draft as a closed page leaves it behind. It must show up again without taking the focus.
    const left = { [`nefo-new-step-draft:${id}`]: 'Pack' };
    localStorage.setItem('nefo-closed-page-1', JSON.stringify(left));
    await render(<StoredBrainDump initialView="archived" />);
    await button(tab).click();
    const step = page.getByRole('textbox', { name: 'Break it down...' });
    await expect.element(step).toHaveTextContent('Pack');
    await expect.element(step).not.toHaveFocus();

    // Enter turns "Pack" into a step and "Book" begins the next one. Since the field is not empty,
    // pressing elsewhere or closing the archive must keep it.
    await step.click();
    await userEvent.keyboard('{Enter}Book');
    await search.click();
    await expect.element(step).toHaveTextContent('Book');
    await button('Close').click();
    await button('View Archive').click();
    await step.click();
    // Escape does not discard the written "Book": the Enter after it still adds it, ahead of
    // "Pay".
    await userEvent.keyboard('{Escape}{Enter}Pay{Enter}');
    await expect
      .poll(() => stored(key)[0].subtasks)
      .toMatchObject([{ text: 'Pack' }, { text: 'Book' }, { text: 'Pay' }]);
    await search.click();
    await expect.element(step).not.toBeInTheDocument();
  },
);

test('an archived text stays open for editing when another window moves its task to another day', async () => {
  await render(<StoredBrainDump initialView="archived" />);
  await page.getByText('Water the plants').dblClick({ position: { x: 1, y: 10 } });
  await userEvent.keyboard('Never ');
  const [plants, trip] = stored('nefo-archived-tasks');
  // The task moves from 18 to 16 September, and so under another day, while its text is open. The
  // typing that follows must still reach the same field.
  writeText(
    'nefo-archived-tasks',
    JSON.stringify([trip, { ...plants, archivedAt: '2026-09-16T07:00:00.000Z' }]),
  );
  await expect.element(page.getByText('09.16')).toBeVisible();
  await userEvent.keyboard('again: {Enter}');
  await expect.element(note('Never again: Water the plants')).toBeVisible();
});

// Each row names the list where the edited task must end up and the fields that the other window
// changed. After the deletion it has the new id 9 and is recognised by `previousTaskIds`. After
// the permanent deletion nothing is written for it, so finishing the edit must bring it back into
// the archive.
test.each<[string, TaskListKey, Partial<Task>[]]>([
  ['restores', 'nefo-tasks', [{ id: 1 }]],
  ['deletes', 'nefo-cancelled-tasks', [{ id: 9, previousTaskIds: ['1'] }]],
  ['deletes for good', 'nefo-archived-tasks', []],
])(
  'the user can go on writing in an archived task that another window %s',
  async (_what, key, moved) => {
    await render(<StoredBrainDump initialView="archived" />);
    await page.getByText('Water the plants').dblClick({ position: { x: 1, y: 10 } });
    await userEvent.keyboard('Never ');
    const [plants, trip] = stored('nefo-archived-tasks');
    const tasks = moved.map((fields) => ({ ...plants, ...fields }));
    // The new place is written before the old one is emptied, so the task is in neither list only
    // when it is deleted for good.
    if (tasks.length) writeText(key, JSON.stringify(tasks));
    writeText('nefo-archived-tasks', JSON.stringify([trip]));
    await drawn();
    await userEvent.keyboard('again: {Enter}And the herbs{Enter}');
    await expect
      .poll(() => stored(key)[0])
      .toMatchObject({
        text: 'Never again: Water the plants',
        subtasks: [{ text: 'And the herbs' }],
      });
  },
);

test('archived tasks can be cancelled, restored, deleted for good and done again', async () => {
  await render(<StoredBrainDump initialView="archived" />);
  // Acts on the first task in view, so the order of the notes decides which one is meant.
  const choose = async (action: string) => {
    await page.getByRole('button', { name: 'More' }).first().click();
    await page.getByRole('menuitem', { name: action }).click();
  };
  // Under "Completed", deleting only moves the task to the cancelled ones, where it stands first.
  await choose('Delete');
  await expect.poll(notes).toEqual(['Trip', 'Tickets']);
  await button('Cancelled').click();
  await expect.poll(notes).toEqual(['Water the plants', 'Paint the fence']);
  await choose('Restore to Active');
  // The task had been finished, so it is restored to the archive.
  await expect.poll(notes).toEqual(['Trip', 'Tickets', 'Water the plants']);

  // Restoring has switched to the tab with the restored task, so the test has to go back. "Paint
  // the fence" is the last one there, and the list ends up empty.
  await button('Cancelled').click();
  await choose('Delete Permanently');
  await expect.element(page.getByText('No records found')).toBeVisible();
  await button('Completed').click();
  // "Trip" is first in the archive again. Doing it again closes the archive, so the search field
  // must be gone.
  await choose('Do it again');
  await expect.element(button('Trip')).toBeVisible();
  await expect.element(search).not.toBeInTheDocument();
});

test('a link shows one archived task, and a button all others', async () => {
  history.replaceState(null, '', '/?task=2');
  await render(<StoredBrainDump />);
  await expect.poll(notes).toEqual(['Trip', 'Tickets']);
  // Pressing the tab that is already chosen also drops the link, from the view and from the
  // address.
  await button('Completed').click();
  await expect.poll(notes).toEqual(['Water the plants', 'Trip', 'Tickets']);
  expect(location.search).toBe('');
});

test('a request to write closes the archive and saves what is edited there', async () => {
  const screen = await render(<StoredBrainDump initialView="archived" />);
  await page.getByText('Water the plants').dblClick({ position: { x: 1, y: 10 } });
  await userEvent.keyboard('Never ');
  // No Enter was pressed, so the edit must be stored by the closing itself.
  await screen.rerender(<StoredBrainDump initialView="archived" pendingFocus />);
  await expect.element(page.getByRole('textbox', { name: 'Capture a thought' })).toHaveFocus();
  expect(stored('nefo-archived-tasks')[0].text).toBe('Never Water the plants');
});
