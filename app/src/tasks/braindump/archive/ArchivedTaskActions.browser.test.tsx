/*
 * Checks in a real browser that the actions beside an archived task offer the right menu for each
 * state, call the matching callback and hand the focus back to the trigger. Elements are found by
 * role and visible label, and the callbacks are mocks shared by all tests.
 */
import { expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import type { Task } from '../../../records/task/task';
import { ArchivedTaskActions } from './ArchivedTaskActions';

const TASK: Task = { id: 7, text: 'Water the plants', completedAt: '2026-09-18T08:05:00+02:00' };

const actions = {
  onCopy: vi.fn(),
  onLike: vi.fn(),
  onReuse: vi.fn(),
  onRestore: vi.fn(),
  onDelete: vi.fn(),
};

test.each([
  ['completed', { Copy: 'onCopy', 'Do it again': 'onReuse', Delete: 'onDelete' }],
  ['cancelled', { 'Restore to Active': 'onRestore', 'Delete Permanently': 'onDelete' }],
] as const)('the menu of a %s task has the actions for such tasks', async (state, items) => {
  await render(<ArchivedTaskActions task={TASK} state={state} copied={false} {...actions} />);
  const more = page.getByRole('button', { name: 'More' });
  await more.click();
  const shown = page.getByRole('menuitem').elements();
  expect(shown.map(({ textContent }) => textContent)).toEqual([
    'View details',
    ...Object.keys(items),
  ]);

  for (const [name, action] of Object.entries(items)) {
    // The menu is already open for the first item, and another click on its toggling trigger would
    // close it. Once a choice has closed it, it is opened again.
    if (!page.getByRole('menu').query()) await more.click();
    await page.getByRole('menuitem', { name }).click();
    expect(actions[action]).toHaveBeenCalled();
    await expect.element(more).toHaveFocus();
  }
  expect(Boolean(page.getByRole('button', { name: 'Favorite' }).query())).toBe(
    state === 'completed',
  );
  // `onDelete` occurs in both cases, so a call left over from the first would satisfy the second.
  vi.clearAllMocks();
});

test('if the page cannot preview a task, its details open on a page of their own', async () => {
  let opened = '';
  navigation.addEventListener(
    'navigate',
    (event) => {
      // Cancelling the navigation keeps the test page in place while its target is recorded.
      event.preventDefault();
      opened = event.destination.url;
    },
    { once: true },
  );
  await render(<ArchivedTaskActions task={TASK} state="completed" copied={false} {...actions} />);
  await page.getByRole('button', { name: 'More' }).click();
  await page.getByRole('menuitem', { name: 'View details' }).click();
  await expect.poll(() => opened).toBe(`${location.origin}/brain-dump?task=7`);
});
