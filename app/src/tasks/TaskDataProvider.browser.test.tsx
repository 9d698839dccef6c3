/*
 * Runs the provider in a real browser page on lists written to localStorage, and checks ticking,
 * sounds and renders through two small consumers. Card draws the tasks that link to board 7, and
 * AllTasks draws the joined list. Their button names carry the state, so finding a button by name
 * also checks that state.
 */
import { use } from 'react';
import { expect, test, vi } from 'vitest';
import { render } from 'vitest-browser-react';
import { fillStorage } from '../../../tests/page/fillStorage';
import {
  BoardBacklinkIndexContext,
  ReferenceTasksContext,
  TaskToggleContext,
} from '../references/taskContexts';
import { DueDateBadge } from './DueDateBadge';
import { TaskDataProvider } from './TaskDataProvider';

const LINK = '[the post](tavrin://board/7)';

test('a card can tick the tasks that link to it, and does not render again when others are ticked', async () => {
  store('nefo-tasks', [
    { id: 1, text: `Read ${LINK}` },
    { id: 2, text: 'Trip', subtasks: [{ id: 21, text: `Print ${LINK}` }] },
    { id: 3, text: 'Buy milk' },
  ]);
  // The null entry checks that an unusable item in a stored list does not stop the others from
  // showing.
  store('nefo-archived-tasks', [null, { id: 4, text: `Share ${LINK}`, done: true }]);
  const playSound = vi.fn();
  const drawn = vi.fn();
  const screen = await render(
    <TaskDataProvider playSound={playSound}>
      <Card onDraw={drawn} />
      <AllTasks />
    </TaskDataProvider>,
  );
  const press = (name: string) => screen.getByRole('button', { name }).click();

  await press('Read active');
  await press('Read completed');
  await press('Print active');
  await expect.element(screen.getByRole('button', { name: 'Print completed' })).toBeVisible();
  await press('Share archived');
  // Four presses give three sounds: ticking Read, unticking it, and ticking the step Print. Share
  // is an archived task without a path, so its toggle returns false and stays silent.
  expect(playSound.mock.calls).toEqual([['success'], ['deduct'], ['click']]);

  drawn.mockClear();
  await press('Buy milk');
  await expect.element(screen.getByRole('button', { name: 'Buy milk, done' })).toBeVisible();
  // Buy milk has no link to the board, so both context values that Card reads must keep their
  // identity when it is ticked.
  expect(drawn).not.toHaveBeenCalled();

  playSound.mockClear();
  vi.spyOn(console, 'error').mockReturnValue();
  // With storage full the tick cannot be saved, and a sound would claim that it was.
  fillStorage();
  await press('Read active');
  expect(playSound).not.toHaveBeenCalled();
});

test('a due date is shown relative to today', async () => {
  // 13:00 UTC reads as 15:00, so this needs a zone two hours ahead of UTC and a clock on the day
  // before.
  const screen = await render(<DueDateBadge date="2026-09-19T13:00:00.000Z" />);
  await expect.element(screen.getByRole('time')).toHaveTextContent('Tomorrow 15:00');
});

function Card({ onDraw }: { onDraw: () => void }) {
  const toggle = use(TaskToggleContext);
  const links = use(BoardBacklinkIndexContext).get('7') ?? [];
  onDraw();
  return links.map(({ task, state, parentId, path, storedState }) => (
    <button key={task.id} type="button" onClick={() => toggle?.(parentId, path, storedState)}>
      {task.text.split(' ')[0]} {state}
    </button>
  ));
}

function AllTasks() {
  const toggle = use(TaskToggleContext);
  return use(ReferenceTasksContext).map(({ id, text, done }) => (
    <button key={id} type="button" onClick={() => toggle?.(id)}>
      {text}
      {done && ', done'}
    </button>
  ));
}

function store(key: string, list: unknown[]) {
  localStorage.setItem(key, JSON.stringify(list));
}
