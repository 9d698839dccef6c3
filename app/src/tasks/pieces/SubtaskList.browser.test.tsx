/*
 * Checks the step list in a real browser, together with the hooks that hold and store edited
 * texts. The first two tests render `Steps`, which provides the drafts, around `List`, which
 * connects the editing state to `SubtaskList`. The last one renders nothing and drives two draft
 * stores directly, with localStorage between them.
 */
import { expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import type { Task, TaskId } from '../../records/task/task';
import { whenTurn } from '../../storage/leftDrafts';
import { SubtaskList } from './SubtaskList';
import { createTextDrafts, type StoreDraft, type TextDraft } from './textDrafts';
import { TextDraftsContext, useTextDrafts } from './useTextDrafts';
import { useTextEditing } from './useTextEditing';

/**
 * The second step holds a reference, so its label must be 'Call Mira', without brackets or target.
 */
const STEPS: Task[] = [
  { id: 1, text: 'Pack the boxes' },
  { id: 2, text: 'Call [Mira](tavrin://task/9)', done: true },
];
const TASK: Task = { id: 9, text: 'Move house', subtasks: STEPS };
const toggle = vi.fn();
const remove = vi.fn();
/**
 * Returning true reports the text as stored.
 */
const save = vi.fn((_id: TaskId, _text: string) => true);

/**
 * The provider is a component of its own, because a component cannot read a context value that it
 * provides itself.
 */
function Steps() {
  const drafts = useTextDrafts('list', [TASK], ({ record, text }) => save(record.id, text));
  return (
    <TextDraftsContext value={drafts}>
      <List />
    </TextDraftsContext>
  );
}

function List() {
  const { subtaskEditing } = useTextEditing(TASK, { text: 'task', step: 'subtask' });
  return (
    <SubtaskList
      {...subtaskEditing}
      subtasks={STEPS}
      onToggle={toggle}
      onDelete={remove}
      getItemProps={() => ({ draggable: true })}
    />
  );
}

test('a step is ticked, deleted, and edited where it was clicked', async () => {
  await render(<Steps />);
  await expect.element(page.getByRole('checkbox', { name: 'Call Mira' })).toBeChecked();
  await page.getByRole('checkbox', { name: 'Pack the boxes' }).click();
  // `nth` counts from 0, so this deletes the second step, the one with id 2.
  await page.getByRole('button', { name: 'Delete' }).nth(1).click();
  expect([toggle.mock.calls, remove.mock.calls]).toEqual([[[1]], [[2]]]);

  // One pixel from the left edge is before the first letter, so what is typed next must land in
  // front of the old text.
  await page.getByText('Pack the boxes').click({ position: { x: 1, y: 10 } });
  const rows = page.getByRole('listitem').elements() as HTMLElement[];
  // Rows cannot be dragged while a text is edited, so that the pointer can select in it.
  expect(rows.map(({ draggable }) => draggable)).toEqual([false, false]);
  await expect.element(page.getByRole('button', { name: 'Delete' })).not.toBeInTheDocument();
  await userEvent.keyboard('First: {Enter}');
  expect(save.mock.calls).toEqual([[1, 'First: Pack the boxes']]);
  expect(rows.map(({ draggable }) => draggable)).toEqual([true, true]);
});

test('a step can be edited by keyboard, with the caret behind its text, and has the focus afterwards', async () => {
  await render(<Steps />);
  const step = page.getByRole('button', { name: 'Edit task: Pack the boxes' });
  // The button ignores the pointer, so it is focused directly. Enter then fires a click that
  // bubbles to the handler around it.
  (step.element() as HTMLElement).focus();
  await userEvent.keyboard('{Enter}');
  await userEvent.keyboard(' today{Enter}');
  expect(save).toHaveBeenLastCalledWith(1, 'Pack the boxes today');
  // The button was unmounted during the edit, and the locator finds the new one. Its name still
  // has the old text, because `STEPS` never changes.
  await expect.element(step).toHaveFocus();
});

test('what a closed window has left of a text is stored later if the task is open in another module', async () => {
  const store = vi.fn<StoreDraft>(() => true);
  const calendar = createTextDrafts('nefo-edited-draft:calendar', store);
  const list = createTextDrafts('nefo-edited-draft:list', store);
  // Without a second argument the text equals `opened`, which makes a draft with no change in it.
  const draft = (record: Task, text = record.text): TextDraft => ({
    taskId: record.id,
    part: 'text',
    record,
    opened: record.text,
    text,
    caret: null,
  });
  const left = draft(TASK, 'Move house in May');
  const drafts = { 'nefo-edited-draft:list': JSON.stringify([left]) };
  localStorage.setItem('nefo-closed-page-1', JSON.stringify(drafts));
  const findLeft = async () => {
    list.takeOver();
    await whenTurn();
    list.takeOver();
  };
  calendar.open(draft(TASK));
  await findLeft();
  list.open(draft({ id: 5, text: 'Call Mira' }));
  list.save(5, true);
  calendar.save(TASK.id, true);
  await findLeft();
  // Exactly one call: the two unchanged drafts were not stored, and the left text was stored only
  // after the calendar had closed the task.
  expect(store.mock.calls).toEqual([[left, true]]);
});
