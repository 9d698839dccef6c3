/*
 * Checks in a browser what a card or a task lists as related, and what ticking, opening and
 * repairing do there. Each test passes its own task lists to `renderWith`, which derives the
 * contexts from them with the real indexing functions, while the cards and the two callbacks are
 * shared. The expected rows are compared as plain text, one string for each list item.
 */
import type { ReactNode } from 'react';
import { expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import type { BoardItem } from '../../records/card/boardItem';
import { createBoardBacklinkIndexer } from '../../records/reference/boardBacklinks';
import { joinReferenceTasks } from '../../records/reference/referenceTasks';
import type { Task } from '../../records/task/task';
import { BoardItemsContext } from '../../references/BoardItemsContext';
import {
  BoardBacklinkIndexContext,
  ReferenceTasksContext,
  TaskToggleContext,
} from '../../references/taskContexts';
import { RenameReferenceContext } from '../../services/storedReferences';
import { TaskTextWithReferences } from '../pieces/TaskTextWithReferences';
import { RelatedLinks } from './RelatedLinks';

/**
 * Card 8 links to card 7, so it must be listed as related when card 7 is shown.
 */
const CARDS: BoardItem[] = [
  { id: 7, type: 'text', content: 'Quiet libraries' },
  { id: 8, type: 'text', content: 'Opening hours of [Quiet libraries](tavrin://board/7)' },
];
/**
 * The first test expects "Tomorrow" for this due date, so it holds only while the clock stands one
 * day before it.
 */
const STEP: Task = {
  id: 11,
  text: 'Ask [Quiet libraries](tavrin://board/7)',
  dueDate: '2026-09-19',
};
const MOVE: Task = { id: 1, text: 'Plan the move', subtasks: [STEP] };
/**
 * Has one link of each kind: card 99 is not among `CARDS`, so that link is broken, while task 1 is
 * `MOVE`.
 */
const LOST: Task = {
  id: 2,
  text: 'Read [Old notes](tavrin://board/99) for [the move](tavrin://task/1)',
};

/**
 * Returning true matters: the row shows its tick only if the toggle reports success.
 */
const toggle = vi.fn(() => true);
const rename = vi.fn(() => true);

type Lists = { active?: Task[]; archived?: Task[]; cancelled?: Task[] };

/**
 * The index and the joined tasks must come from the same lists, because a card's related tasks are
 * read from both.
 */
function renderWith({ active = [], archived = [], cancelled = [] }: Lists, links: ReactNode) {
  const backlinks = createBoardBacklinkIndexer()(active, archived, cancelled);
  return render(
    <BoardItemsContext value={CARDS}>
      <ReferenceTasksContext value={joinReferenceTasks(active, archived, cancelled)}>
        <BoardBacklinkIndexContext value={backlinks}>
          <TaskToggleContext value={toggle}>
            <RenameReferenceContext value={rename}>{links}</RenameReferenceContext>
          </TaskToggleContext>
        </BoardBacklinkIndexContext>
      </ReferenceTasksContext>
    </BoardItemsContext>,
  );
}

/**
 * A task and its related steps share one list item, so their texts run together without a space.
 */
const rows = () =>
  page
    .getByRole('listitem')
    .elements()
    .map(({ textContent }) => textContent);

test('a card shows the tasks and steps that link to it, and they can be ticked there', async () => {
  await renderWith({ active: [MOVE, LOST] }, <RelatedLinks itemId={7} compact />);
  expect(rows()).toEqual([
    'Plan the moveAsk Quiet librariesTomorrow',
    'Opening hours of Quiet libraries',
  ]);
  // The count is of rows, not list items: task 1, its step 11 and card 8 make 3, although only two
  // items are listed.
  await expect.element(page.getByRole('heading')).toHaveTextContent('Related3');
  const box = page.getByRole('checkbox', { name: 'Ask Quiet libraries' });
  await box.click();
  // The arguments are the id of the parent task, the path to the step inside it, and the stored
  // state, which is null for a task in the active list.
  expect(toggle).toHaveBeenCalledWith(1, [11], null);
  // The tick shows at once, before the lists have changed.
  await expect.element(box).toBeChecked();
});

// Here the task itself holds the link to card 7 and has no steps, so its own row is the one that
// is tested.
test.each<[string, Lists]>([
  ['History', { archived: [{ ...MOVE, text: STEP.text, subtasks: [] }] }],
  ['Cancelled', { cancelled: [{ ...MOVE, text: STEP.text, subtasks: [] }] }],
])(
  'a related task that was put away has an icon instead of a check box: %s',
  async (state, lists) => {
    await renderWith(lists, <RelatedLinks itemId={7} compact />);
    await expect.element(page.getByRole('img', { name: state })).toBeVisible();
    expect(page.getByRole('checkbox').query()).toBeNull();
  },
);

test('a task shows the cards and tasks that it links to or that link to it, and its broken links can be repaired', async () => {
  // The listener is removed after one event, so it does not catch previews that later tests open.
  const preview = vi.fn((event: CustomEvent<{ id: string }>) => event.preventDefault());
  window.addEventListener('task:preview', preview, { once: true });
  // The broken link stands in a sub-task, which shows that the search for links goes below the
  // task itself.
  const reading: Task = { id: 3, text: 'Read', subtasks: [LOST] };
  await renderWith({ active: [MOVE, reading] }, <RelatedLinks task={reading} standalone />);
  expect(rows()).toEqual(['Plan the move', 'Old notes Unavailable']);

  await page.getByRole('link', { name: 'View details: Plan the move' }).click();
  expect(preview.mock.lastCall?.[0].detail).toEqual({ id: '1' });

  await page.getByRole('link', { name: 'Old notes' }).click();
  await page.getByRole('button', { name: 'Convert to text' }).click();
  // The record to change is the step that holds the link, not the task on show. Null in place of a
  // card turns the link into text.
  expect(rename).toHaveBeenCalledWith(LOST, '99', null);
});

test('a link to another program on this device opens in the browser, and is no related card', async () => {
  // Keeps real windows from opening and records the addresses.
  const open = vi.spyOn(window, 'open').mockReturnValue(null);
  const text =
    'Ticket [Trac](http://localhost:1/board/12) of [Mia](http://localhost:1/brain-dump?task=5)';
  const ticket: Task = { id: 3, text };
  await renderWith(
    { active: [ticket] },
    <>
      <TaskTextWithReferences text={text} task={ticket} />
      <RelatedLinks task={ticket} />
    </>,
  );
  await page.getByRole('link', { name: 'Trac' }).click();
  await page.getByRole('link', { name: 'Mia' }).click();
  expect(open.mock.calls.map(([address]) => address)).toEqual([
    'http://localhost:1/board/12',
    'http://localhost:1/brain-dump?task=5',
  ]);
  // Card 12 does not exist here, so without the check for other local addresses it would be listed
  // as a deleted card.
  expect(rows()).toEqual([]);
});

test('nothing is drawn for a task without links', async () => {
  const { container } = await renderWith(
    { active: [MOVE] },
    <RelatedLinks task={{ id: 3, text: 'Rest' }} />,
  );
  // The count is 0, so not even the heading or the frame is drawn.
  expect(container.textContent).toBe('');
});
