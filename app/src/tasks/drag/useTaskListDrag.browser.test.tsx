import { beforeEach, expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import { finger } from '../../../../tests/finger';
import type { Task } from '../../records/task/task';
import { useTaskListDrag } from './useTaskListDrag';

const TRIP: Task = {
  id: 2,
  text: 'Plan the trip',
  subtasks: ['Passport', 'Tickets', 'Snacks'].map((text, index) => ({ id: 20 + index, text })),
};
const PARTY: Task = { id: 4, text: 'Party', subtasks: [{ id: 40, text: 'Cake' }] };
const ROWS: Task[] = [{ id: 1, text: 'Buy milk' }, TRIP, { id: 3, text: 'Call mum' }, PARTY];

const done = vi.fn();
const operations = {
  moveTaskToPage: (id: unknown, to: string) => done('move', id, to),
  reorderVisibleTasks: (_: string, from: number, to: number) => done('reorder', from, to),
  reorderSubtasks: (id: unknown, from: number, to: number) => done('sort', id, from, to),
  demoteTask: (task: Task, parent: Task, index: number | null) =>
    done('demote', task.id, parent.id, index),
  promoteSubtask: (parent: Task, subtask: Task, target: unknown) =>
    done('promote', parent.id, subtask.id, target),
};
beforeEach(() => void done.mockClear());

type ListProps = { rows?: Task[]; isWidgetMode?: boolean; isSoloMode?: boolean };

function List({ rows = ROWS, isWidgetMode, isSoloMode = false }: ListProps) {
  const { listProps, draggedTaskId } = useTaskListDrag({
    rows,
    expandedTask: TRIP,
    page: 'all',
    isSoloMode,
    isWidgetMode,
    operations,
  });
  return (
    <>
      {['brain-dump-primary', 'all', 'brain-dump-secondary'].map((id) => (
        <button key={id} type="button" data-braindump-page-id={id} className="p-2">
          {id}
        </button>
      ))}
      <div {...listProps} className="h-100 overflow-auto">
        {rows.map((task) => (
          // biome-ignore lint/a11y: the clicks are counted.
          <div
            key={task.id}
            data-braindump-task-id={task.id}
            draggable={task !== TRIP}
            onClick={() => done('open', task.id)}
            className="p-2"
          >
            <p>{task.text}</p>
            {task === TRIP &&
              TRIP.subtasks?.map(({ id, text }) => (
                <p
                  key={id}
                  draggable
                  data-braindump-subtask-task-id={TRIP.id}
                  data-braindump-subtask-id={id}
                  className="p-2"
                >
                  {text}
                </p>
              ))}
          </div>
        ))}
      </div>
      <p data-calendar-date="2026-09-19">Saturday</p>
      <p>{draggedTaskId === null ? 'at rest' : 'dragging'}</p>
    </>
  );
}

const centre = (text: string) => {
  const { x, y, width, height } = page
    .getByText(text, { exact: true })
    .element()
    .getBoundingClientRect();
  return [x + width / 2, y + height / 2] as const;
};
const floating = () => document.querySelector('[data-touch-drag-preview]');

async function dragByFinger(from: string, to: string) {
  await finger.press(...centre(from));
  await vi.waitFor(() => expect(floating()).not.toBeNull(), { interval: 10 });
  await finger.move(...centre(to));
  await finger.lift();
}
const dragByMouse = (from: string, to: string) =>
  page.getByText(from, { exact: true }).dropTo(page.getByText(to, { exact: true }));

test.each([
  ['Buy milk', 'Call mum', ['reorder', 0, 2]],
  ['Buy milk', 'brain-dump-secondary', ['move', 1, 'brain-dump-secondary']],
  ['Buy milk', 'brain-dump-primary', null],
  ['Buy milk', 'all', null],
  ['Buy milk', 'Plan the trip', ['demote', 1, 2, null]],
  ['Buy milk', 'Tickets', ['demote', 1, 2, 1]],
  ['Party', 'Tickets', ['reorder', 3, 1]],
  ['Buy milk', 'Saturday', null],
  ['Passport', 'Snacks', ['sort', 2, 0, 2]],
  ['Passport', 'Call mum', ['promote', 2, 20, 3]],
])('%s dropped on %s', async (from, to, change) => {
  for (const drag of [dragByMouse, dragByFinger]) {
    done.mockClear();
    const { unmount } = await render(<List />);
    await drag(from, to);
    expect(done.mock.calls, drag.name).toEqual(change ? [change] : []);
    await expect.element(page.getByText('at rest')).toBeVisible();
    await unmount();
  }
});
