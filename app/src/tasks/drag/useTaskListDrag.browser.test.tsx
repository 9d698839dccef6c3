/*
 * Checks which change each drag in the task list leads to, and that cancelled or pointless drags
 * lead to none. A small list spreads the props of `useTaskListDrag` over rows, steps and page dots
 * that carry the `data-braindump` marks. The operations and the clicks on rows all report to the
 * one mock `done`, so comparing its calls also shows that nothing else happened. Gestures come
 * from a simulated finger or mouse, or as hand-made drag events where the browser's own would not
 * fit.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import { drawn } from '../../../../tests/page/drawn';
import { finger } from '../../../../tests/page/finger';
import { mouse } from '../../../../tests/page/mouse';
import type { Task } from '../../records/task/task';
import { useTaskListDrag } from './useTaskListDrag';

/**
 * The steps get the ids 20, 21 and 22, in this order. The expected calls below name steps by these
 * ids, but places by index.
 */
const TRIP: Task = {
  id: 2,
  text: 'Plan the trip',
  subtasks: ['Passport', 'Tickets', 'Snacks'].map((text, index) => ({ id: 20 + index, text })),
};
/**
 * Has a step of its own, so it cannot become a step of another task.
 */
const PARTY: Task = { id: 4, text: 'Party', subtasks: [{ id: 40, text: 'Cake' }] };
const ROWS: Task[] = [{ id: 1, text: 'Buy milk' }, TRIP, { id: 3, text: 'Call mum' }, PARTY];

const done = vi.fn();
/**
 * Records each operation as a short array with ids instead of whole tasks. The page given to
 * `reorderVisibleTasks` is left out.
 */
const operations = {
  moveTaskToPage: (id: unknown, to: string) => done('move', id, to),
  reorderVisibleTasks: (_: string, from: number, to: number) => done('reorder', from, to),
  reorderSubtasks: (id: unknown, from: number, to: number) => done('sort', id, from, to),
  demoteTask: (task: Task, parent: Task, index: number | null) =>
    done('demote', task.id, parent.id, index),
  promoteSubtask: (parent: Task, subtask: Task, target: unknown) =>
    done('promote', parent.id, subtask.id, target),
};
// `void` matters: Vitest runs a function returned from `beforeEach` as clean-up after the test,
// and `mockClear` returns the mock, which is a function.
beforeEach(() => void done.mockClear());

type ListProps = { rows?: Task[]; isWidgetMode?: boolean; isSoloMode?: boolean };

/**
 * The trip is the expanded task whatever `rows` holds, even when a test passes rows without it.
 */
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
            {task === PARTY && <button type="button">More</button>}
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
        <p>end of the list</p>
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

async function pickUp(text: string) {
  await finger.press(...centre(text));
  await expect.poll(floating, { interval: 10 }).not.toBeNull();
}

async function dragByFinger(from: string, to: string) {
  await pickUp(from);
  await finger.move(...centre(to));
  await finger.lift();
}
const dragByMouse = (from: string, to: string) =>
  page.getByText(from, { exact: true }).dropTo(page.getByText(to, { exact: true }));

// The last column is the one expected call, or null for none. Milk on the title of the trip has no
// step under it, so its index is null; on Tickets it is 1. Party does not fit into the trip
// because of its own step, so it takes the place of the trip's row instead: 3 to 1. A task's own
// page, the page "all" and the calendar day change nothing. Passport on Snacks goes from 0 to 2
// among the steps, and on Call mum it becomes a task there.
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
    // `beforeEach` runs once for a row of the table, but two drags happen in it, so the mock is
    // cleared here for each.
    done.mockClear();
    const { unmount } = await render(<List />);
    await drag(from, to);
    expect(done.mock.calls, drag.name).toEqual(change ? [change] : []);
    await expect.element(page.getByText('at rest')).toBeVisible();
    await unmount();
  }
});

// In each case the place passed on the way would cause a change if the task were dropped there,
// and the last place must undo that. Outside of the list, `passOver` sets the hovered ids back to
// the dragged ones. "end of the list" is inside it but beside the rows, where a task that was over
// the open one also gets its own place back.
test.each([
  ['the list is left', 'Buy milk', 'Plan the trip', 'at rest'],
  ['the list is left', 'Buy milk', 'Party', 'all'],
  ['the list is left', 'Passport', 'Call mum', 'at rest'],
  ['the open task is left', 'Buy milk', 'Plan the trip', 'end of the list'],
  ['it comes back', 'Call mum', 'Party', 'Call mum'],
  ['it comes back', 'Passport', 'Snacks', 'Passport'],
])('nothing is moved if %s: %s over %s to %s', async (_, from, over, to) => {
  await render(<List />);
  // Measured before the drag, because the text "at rest" is replaced as soon as the drag begins.
  const end = centre(to);
  await pickUp(from);
  await finger.move(...centre(over));
  await drawn();
  await finger.move(...end);
  await finger.lift();
  await expect.element(page.getByText('at rest')).toBeVisible();
  expect(done).not.toHaveBeenCalled();
});

test('a task held near the end of a long list scrolls it to its last rows', async () => {
  const rows = Array.from({ length: 100 }, (_, id) => ({ id, text: `Task ${id}` }));
  await render(<List rows={rows} />);
  // From the paragraph up to its row, and from there to the list that scrolls.
  const list = page.getByText('Task 0').element().parentElement?.parentElement as HTMLElement;
  const { bottom } = list.getBoundingClientRect();
  await pickUp('Task 1');
  // 50 px from the end is within the band of 72 px in which `scrollListAtEdge` works.
  await finger.move(50, bottom - 50);
  await expect.poll(() => list.scrollTop).toBe(list.scrollHeight - list.clientHeight);
  // Found only after the list has reached its end, since before that the row would move away from
  // the measured place.
  await finger.move(...centre('Task 98'));
  await finger.lift();
  expect(done.mock.calls).toEqual([['reorder', 1, 98]]);
});

test('a dragged task is moved even if another window changes the list during the drag', async () => {
  const { rerender } = await render(<List />);
  await pickUp('Buy milk');
  // Milk moves from index 0 to 3 and another task takes the first place. The drop must look up
  // Milk by its id: 3 to 0 is expected, while the old index would make it a drop on itself.
  await rerender(<List rows={[{ id: 9, text: 'New' }, TRIP, PARTY, ...ROWS.slice(0, 1)]} />);
  await finger.move(...centre('New'));
  await finger.lift();
  expect(done.mock.calls).toEqual([['reorder', 3, 0]]);
});

// Neither case sends a drop, though the task is held over Party, so the pending change must be
// forgotten. An event sent to a removed row could not bubble up to the list, so the second case
// moves the mouse elsewhere on the page instead.
test.each<[string, Task[], (row: Element) => unknown]>([
  ['is cancelled', ROWS, (row) => row.dispatchEvent(new DragEvent('dragend', { bubbles: true }))],
  [
    'ends without an event, because its row was removed,',
    [TRIP, PARTY],
    () => page.getByText('Saturday').hover(),
  ],
])('a mouse drag that %s changes nothing', async (_, rows, end) => {
  const { rerender } = await render(<List />);
  const send = (type: string, row: Element) => {
    const init = { bubbles: true, cancelable: true, dataTransfer: new DataTransfer() };
    row.dispatchEvent(new DragEvent(type, init));
  };
  const row = page.getByText('Buy milk').element().parentElement as Element;
  send('dragstart', row);
  send('dragover', page.getByText('Party').element());
  // Waits until the drag has been rendered, so that the rows change during it and not before.
  await expect.element(page.getByText('dragging')).toBeVisible();
  await rerender(<List rows={rows} />);
  await end(row);
  await expect.element(page.getByText('at rest')).toBeVisible();
  expect(done).not.toHaveBeenCalled();
});

// Each case has a name, props for the list, a gesture and all expected calls. A click counts as
// "open", so a drag that also opened its task would fail.
test.each<[string, Partial<ListProps>, () => Promise<unknown>, unknown[]]>([
  [
    'a finger that moves at once scrolls and drags nothing',
    {},
    async () => {
      const [x, y] = centre('Call mum');
      // Sent together, so that a busy machine does not make a pause between them.
      await Promise.all([
        finger.press(x, y),
        ...[15, 30, 45].map((step) => finger.move(x, y - step)),
      ]);
      await afterHold();
      await finger.lift();
    },
    [],
  ],
  [
    'a touch that the system takes over changes nothing',
    {},
    async () => {
      await pickUp('Buy milk');
      // Lifted here, the finger would move the task from 0 to 2. Losing the touch must not count
      // as a lift.
      await finger.move(...centre('Call mum'));
      await finger.lose();
    },
    [],
  ],
  ['a control can be pressed, but not dragged', {}, () => holdStill('More'), [['open', 4]]],
  [
    'a task in solo focus cannot be dragged',
    { isSoloMode: true },
    () => holdStill('Buy milk'),
    [['open', 1]],
  ],
  [
    'the mouse of a widget opens a task that it hardly moves',
    { isWidgetMode: true },
    () => pull('Call mum', 5),
    [['open', 3]],
  ],
  [
    'the mouse of a widget drags a task, and opens none',
    { isWidgetMode: true },
    () => pull('Call mum', -60),
    [['demote', 3, 2, 2]],
  ],
])('%s', async (_, props, gesture, calls) => {
  await render(<List {...props} />);
  await gesture();
  expect(done.mock.calls).toEqual(calls);
  await expect.element(page.getByText('at rest')).toBeVisible();
});

/**
 * Has to stay longer than the time after which the list picks up a task. Otherwise the checks for
 * a missing preview would pass just because they come too early.
 */
const afterHold = () => new Promise((resolve) => setTimeout(resolve, 300));

/**
 * Rests on something that must not be picked up. The lift afterwards still makes a click, which
 * the row reports as "open".
 */
async function holdStill(text: string) {
  await finger.press(...centre(text));
  await afterHold();
  expect(floating()).toBeNull();
  await finger.lift();
}

/**
 * Moves straight up or down. The 5 px of one case remain a click; the 60 px upwards from Call mum
 * end on Snacks, the step with index 2, hence the call with 3, 2 and 2.
 */
async function pull(text: string, distance: number) {
  const [x, y] = centre(text);
  await mouse.press(x, y);
  await mouse.move(x, y + distance);
  await mouse.lift(x, y + distance);
}
