/*
 * Runs the calendar in a real browser over task lists kept in local storage, and checks what
 * mouse, finger and keyboard make of them. A typical test fills the lists, renders the calendar,
 * acts on it and then polls the stored JSON, since changes may arrive there with a delay. A second
 * window of the same origin plays the part of another tab that changes the same lists meanwhile.
 * The order matters: the lists must be stored before the calendar is rendered, and two presses of
 * the undo key need a pause between them.
 */
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import { finger } from '../../../../../tests/page/finger';
import { openSecondWindow } from '../../../../../tests/page/secondWindow';
import type { Task, TaskId, TaskListKey } from '../../../records/task/task';
import { keepWriting } from '../../../writing/keepWriting';
import { useTaskActions } from '../../useTaskActions';
import { useTaskList } from '../../useTaskList';
import CalendarModule from '../CalendarModule';
import type { CalendarProps } from '../calendarProps';

keepWriting();
const playSound = () => {};

/** The calendar over the stored lists, as a page shows it. */
function Calendar(props: CalendarProps) {
  const [tasks, setTasks] = useTaskList('nefo-tasks');
  const [archivedTasks, setArchivedTasks] = useTaskList('nefo-archived-tasks');
  // Only the setter is needed, because the calendar gets no list of cancelled tasks, though its
  // actions write to it.
  const [, setCancelledTasks] = useTaskList('nefo-cancelled-tasks');
  const actions = useTaskActions({ setTasks, setArchivedTasks, setCancelledTasks, playSound });
  // The props of a test are spread last, so that `isMaximized={false}` wins over the default here.
  return (
    <div style={{ height: '100dvh' }}>
      <CalendarModule
        tasks={tasks}
        archivedTasks={archivedTasks}
        onReturnTask={actions.returnTask}
        onUpdateTask={actions.updateTask}
        onUpdateTasks={actions.updateTasks}
        onCompleteTask={actions.completeTask}
        onUnarchiveTask={actions.unarchiveTask}
        onCancelTask={actions.cancelTask}
        onUncancelTask={actions.uncancelTask}
        isMaximized
        {...props}
      />
    </div>
  );
}

/**
 * The cell is looked up at each call and bound to the element found then. A date that is not on
 * the page throws at once instead of being waited for.
 */
const day = (date: string) => page.elementLocator(find(`[data-calendar-date="${date}"]`));
const sidebar = () => page.elementLocator(find('[data-calendar-sidebar]'));
const undo = () => userEvent.keyboard('{Control>}z{/Control}');

beforeEach(async () => {
  // The test of the low window shrinks the page, so the size is set anew before each test.
  await page.viewport(1280, 900);
  // The three tasks differ in their dates: one has a time and steps, one has a whole day, and one
  // has no date. Many tests rely on these ids and on the order.
  store('nefo-tasks', [
    {
      id: 1,
      text: 'Write the report',
      dueDate: '2026-09-18T13:00:00.000Z',
      order: 0,
      subtasks: [
        { id: 11, text: 'Collect the numbers' },
        { id: 12, text: 'Draw the charts' },
      ],
    },
    { id: 2, text: 'Call Ada', dueDate: '2026-09-18', order: 1 },
    { id: 3, text: 'Buy milk', order: 2 },
  ]);
  store('nefo-archived-tasks', [
    {
      id: 4,
      text: 'Water the plants',
      dueDate: '2026-09-16',
      done: true,
      completedAt: '2026-09-16T07:00:00.000Z',
    },
  ]);
});

test('the mouse drags tasks to other days and arranges them, and each undo takes back one drag', async () => {
  const largeView = await render(<Calendar />);
  const item = (text: string) => day('2026-09-18').getByText(text);
  // Three pixels below the top edge is in the upper half of the row, so the dragged task goes
  // before the report, not after it.
  await userEvent.dragAndDrop(item('Call Ada'), item('Write the report'), {
    targetPosition: { x: 20, y: 3 },
  });
  // Both items of the day get a number from their new place, not just the dragged one: index 0
  // gives 0, and index 1 gives 10,000.
  await expect.poll(() => task(2).calendarOrder).toBe(0);
  expect(task(1).calendarOrder).toBe(10_000);

  // A drop on a day names no minute, so the task keeps its time: only the 18th becomes the 22nd,
  // and 13:00 UTC stays.
  await userEvent.dragAndDrop(item('Write the report'), day('2026-09-22'));
  await expect.poll(() => task(1).dueDate).toBe('2026-09-22T13:00:00.000Z');
  await expect.element(page.getByRole('button', { pressed: true, name: /22/ })).toBeVisible();

  // The undo comes from another calendar than the drag. It works only if the history outlives the
  // component that made the change.
  await largeView.unmount();
  await render(<Calendar isMaximized={false} />);
  await undo();
  expect(task(1).dueDate).toBe('2026-09-18T13:00:00.000Z');
  await expect.element(page.getByRole('button', { pressed: true, name: /18/ })).toBeVisible();
  await new Promise((resolve) => setTimeout(resolve, 120));
  await undo();
  // The report had no number before the first drag. Undo sets the field to undefined, which JSON
  // leaves out, so the stored task lacks the property altogether.
  expect(task(1)).not.toHaveProperty('calendarOrder');
});

test('whoever drags tasks to other days in mid-sentence goes on with the same text', async () => {
  await render(<Calendar isWidgetMode />);
  // The first click opens the task, and the second one, on its text, starts the editor.
  await sidebar().getByText('Call Ada').click();
  await sidebar().getByText('Call Ada').click();
  await userEvent.keyboard('{End} and');
  const item = (text: string) => day('2026-09-18').getByText(text);
  await userEvent.dragAndDrop(item('Write the report'), day('2026-09-22'));
  await userEvent.keyboard(' Ben');
  // This time the task being edited is itself moved. Its text names no date, so storing it must
  // keep the 23rd from the drop and not bring back the 18th, on which the editor was opened.
  await userEvent.dragAndDrop(item('Call Ada'), day('2026-09-23'));
  await userEvent.keyboard(' soon{Enter}');
  await expect.poll(() => task(1).dueDate).toBe('2026-09-22T13:00:00.000Z');
  await expect
    .poll(() => task(2))
    .toMatchObject({ text: 'Call Ada and Ben soon', dueDate: '2026-09-23' });
});

test('undo reopens a ticked task, even from the archive, and can be repeated if the storage was full', async () => {
  await render(<Calendar />);
  const tick = (name: string) => day('2026-09-18').getByRole('checkbox', { name }).click();
  await tick('Write the report');
  await tick('Call Ada');
  // Read after both ticks, so these copies already carry `completedAt`, which the other window
  // then uses for its own dates.
  const [report, call, milk] = JSON.parse(localStorage['nefo-tasks']);
  // A browser sends storage events only to the other windows of an origin. Writing from this
  // window would leave the calendar unaware of the change.
  const elsewhere = openSecondWindow().localStorage;
  const writeElsewhere = (key: string, tasks: readonly Task[]) =>
    elsewhere.setItem(key, JSON.stringify(tasks));
  const archived = { ...report, archivedAt: report.completedAt };
  writeElsewhere('nefo-archived-tasks', [archived]);
  // The tick of "Call Ada" is the newer change, but cannot be undone, because the task is cancelled.
  writeElsewhere('nefo-cancelled-tasks', [{ ...call, cancelledAt: call.completedAt }]);
  // The open list is written last. Until then the two tasks are in two lists at once, but at no
  // moment in none.
  writeElsewhere('nefo-tasks', [milk]);
  await expect.element(day('2026-09-18').getByText('Call Ada')).not.toBeInTheDocument();

  // The mock sits on the prototype, so writing through `setItem` fails for each list. Reading
  // still works, which lets the test compare the archive afterwards.
  const full = vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
    throw new Error('full');
  });
  await undo();
  full.mockRestore();
  // The failed undo has left the archive as it was. It must also stay in the history, or the
  // second press would find nothing to repeat.
  expect(JSON.parse(localStorage['nefo-archived-tasks'])).toEqual([archived]);
  await new Promise((resolve) => setTimeout(resolve, 120));
  await undo();
  expect(JSON.parse(localStorage['nefo-archived-tasks'])).toEqual([]);
  // The report is back among the open tasks with both of its steps, though it was ticked here and
  // archived elsewhere.
  expect(task(1)).toMatchObject({ text: 'Write the report', subtasks: [{}, {}] });
  expect(task(1).done).toBeFalsy();
});

test('a task gets a time when it is dropped on the timetable, and loses it in the row of whole days', async () => {
  await render(<Calendar initialView="days" />);
  const section = page.getByText('To schedule');
  await section.click();
  const row = find('[data-schedule-text="Buy milk"]').getBoundingClientRect();
  await finger.press(row.x + 120, row.y + row.height / 2);
  // The finger moves on only when the preview shows that the press has become a drag.
  await expect.poll(() => document.querySelector('[data-touch-drag-preview]')).toBeTruthy();
  // The timetable may still move while the finger is on its way.
  const moveToSlot = async () => {
    // Measured again at each poll, because a position taken once would be wrong after the
    // timetable has moved.
    const column = find('[data-timeline-date="2026-09-18"]').getBoundingClientRect();
    // An hour is 64 pixels high here, so 11.25 hours are 720 pixels below the top of the column,
    // which is 11:15.
    await finger.move(column.x + 80, column.y + 11.25 * 64);
    return page.getByText('11:15').query();
  };
  await expect.poll(moveToSlot).toBeTruthy();
  await finger.lift();
  // 11:15 on the timetable is stored as 09:15 UTC, so the test expects a time zone two hours ahead
  // of UTC.
  await expect.poll(() => task(3).dueDate).toBe('2026-09-18T09:15:00.000Z');

  // The target lies in the row of whole days, where the minute is null. That drops the time, and a
  // plain date is stored, whereas an undefined minute would have kept 11:15.
  await userEvent.dragAndDrop(
    page.getByTitle('11:15 Buy milk'),
    day('2026-09-18').getByText('Call Ada'),
  );
  await expect.poll(() => task(3).dueDate).toBe('2026-09-18');
});

test('what is dropped on the days from another program is left to the board', async () => {
  await render(<Calendar initialView="days" />);
  const dataTransfer = new DataTransfer();
  // Plain text alone, without the data of a dragged task, is what another program would bring.
  dataTransfer.setData('text/plain', 'Dinner with Ida');
  // The listener is on the window, which a bubbling event reaches last, so it sees whether a
  // handler of the calendar has claimed the drop.
  const listen = vi.fn((event: Event) => event.defaultPrevented);
  window.addEventListener('drop', listen);
  onTestFinished(() => window.removeEventListener('drop', listen));
  for (const place of ['[data-timeline-date]', '[data-calendar-date]', '[title="Call Ada"]']) {
    // Without `bubbles` the event would not get to the window, and without `cancelable` the result
    // would be false even if a handler called `preventDefault`.
    const options = { dataTransfer, bubbles: true, cancelable: true };
    find(place).dispatchEvent(new DragEvent('drop', options));
  }
  expect(listen.mock.results.map(({ value }) => value)).toEqual([false, false, false]);
});

test('the steps of an open task can be arranged, and dragged to days of their own', async () => {
  await render(<Calendar />);
  await sidebar().getByText('Write the report').click();
  const step = (text: string) => sidebar().getByText(text);
  await userEvent.dragAndDrop(step('Draw the charts'), step('Collect the numbers'));
  // Steps are arranged by their place in the `subtasks` array itself, so the ids are compared in
  // order.
  await expect.poll(() => task(1).subtasks?.map(({ id }) => id)).toEqual([12, 11]);

  // This changes nothing, because the step is already due on the day of its task.
  await userEvent.dragAndDrop(step('Collect the numbers'), day('2026-09-18'));
  await userEvent.dragAndDrop(step('Collect the numbers'), day('2026-09-22'));
  await expect.poll(() => task(1).subtasks?.[1]?.dueDate).toBe('2026-09-22');
  // One undo takes back the date alone. The steps keep their new order of 12 before 11, and the
  // step has no date of its own again.
  await undo();
  expect(task(1).subtasks).toMatchObject([{ id: 12 }, { id: 11 }]);
  expect(task(1).subtasks?.[1]).not.toHaveProperty('dueDate');
});

// The cases move the task to a later day, to no date at all, and to an earlier day. The editor has
// to follow its row in each of them.
test.each([
  ['2026-09-17', '2026-09-22'],
  ['2026-09-17', null],
  ['2026-09-22', '2026-09-18'],
])(
  'the user can go on writing in a task that another window moves from %s to %s',
  async (from, to) => {
    const [report, call, milk] = JSON.parse(localStorage['nefo-tasks']);
    store('nefo-tasks', [report, { ...call, dueDate: from }, milk]);
    await render(<Calendar />);
    await day('2026-09-17').click();
    // Rows in a closed group could not be clicked, so the groups are opened first.
    for (const group of document.querySelectorAll('details')) group.open = true;
    const list = page.getByRole('complementary');
    await list.getByText('Call Ada').click();
    await list.getByText('Call Ada').click();
    await userEvent.keyboard(' and');
    const moved = JSON.stringify([report, { ...call, dueDate: to }, milk]);
    openSecondWindow().localStorage.setItem('nefo-tasks', moved);
    // Once the row is gone from the old day, the change of the other window has arrived. Typing on
    // before that would not test anything.
    await expect.element(day(from).getByText('Call Ada')).not.toBeInTheDocument();
    await expect.element(list.getByRole('textbox', { name: 'Edit task' })).toHaveFocus();
    await userEvent.keyboard(' Ben{Enter}');
    // The caret is where the click left it, not necessarily at the end, so only the written part
    // is compared. The date must be that of the other window.
    const text = expect.stringContaining(' and Ben');
    await expect.poll(() => task(2)).toMatchObject({ text, dueDate: to });
  },
);

// Each case gives the records that the other window leaves in place of the report, and where step
// 12 should be found afterwards: back in the report, or as a task of its own.
test.each<[string, (report: Task, step: Task) => Task[], () => Task | undefined]>([
  ['deletes the step', (report) => [report], () => task(1).subtasks?.at(-1)],
  ['makes a task of the step', (report, step) => [report, step], () => task(12)],
])(
  'the edited text of a step is stored when another window %s meanwhile',
  async (_what, change, find) => {
    await render(<Calendar />);
    await sidebar().getByText('Write the report').click();
    await sidebar().getByText('Draw the charts').click();
    await userEvent.keyboard(' and');
    const [report, ...others] = JSON.parse(localStorage['nefo-tasks']);
    const [numbers, charts] = report.subtasks;
    const changed = [...change({ ...report, subtasks: [numbers] }, charts), ...others];
    openSecondWindow().localStorage.setItem('nefo-tasks', JSON.stringify(changed));
    // Gives the storage event time to arrive, so that the rest is typed after the change.
    await new Promise((resolve) => setTimeout(resolve, 50));
    await userEvent.keyboard(' maps{Enter}');
    await expect.poll(find).toMatchObject({ id: 12, text: 'Draw the charts and maps' });
  },
);

test('the edited text of a task is stored when another window cancels the task', async () => {
  await render(<Calendar />);
  await sidebar().getByText('Call Ada').click();
  await sidebar().getByText('Call Ada').click();
  await userEvent.keyboard(' and Ben');
  const [report, call, milk] = JSON.parse(localStorage['nefo-tasks']);
  const elsewhere = openSecondWindow().localStorage;
  // The cancelled copy has a new id, and only `previousTaskIds` links it to task 2. The id is a
  // string there, while the open task has a number.
  const cancelledCall = { ...call, id: 9, previousTaskIds: ['2'] };
  elsewhere.setItem('nefo-cancelled-tasks', JSON.stringify([cancelledCall]));
  elsewhere.setItem('nefo-tasks', JSON.stringify([report, milk]));
  await new Promise((resolve) => setTimeout(resolve, 50));
  await userEvent.keyboard(' soon{Enter}');
  const cancelled = () => JSON.parse(localStorage['nefo-cancelled-tasks'])[0];
  await expect.poll(cancelled).toMatchObject({ text: expect.stringContaining(' and Ben soon') });
});

// The number is the task that should own the new steps. A deleted task comes back as 2 to hold
// them, but if it became a step of the report, they go to the report, which is 1.
test.each<[string, (report: Task, call: Task) => Task, number]>([
  ['deletes the task for good', (report) => report, 2],
  ['makes a step of the task', (report, call) => ({ ...report, subtasks: [call] }), 1],
])('new steps are stored when another window %s', async (_what, change, ownerId) => {
  await render(<Calendar />);
  await sidebar().getByText('Call Ada').click();
  await sidebar().getByRole('textbox', { name: 'Break it down...' }).click();
  // The word is begun before the change and finished after it, so the half-written text must
  // survive too.
  await userEvent.keyboard('Fi');
  const [report, call, milk] = JSON.parse(localStorage['nefo-tasks']);
  const changed = JSON.stringify([change(report, call), milk]);
  openSecondWindow().localStorage.setItem('nefo-tasks', changed);
  await new Promise((resolve) => setTimeout(resolve, 50));
  await userEvent.keyboard('nd the number{Enter}Call{Enter}');
  const steps = () =>
    task(ownerId)
      ?.subtasks?.slice(-2)
      .map(({ text }) => text);
  // The report already has other steps, so only the last two are compared. The second one shows
  // that the field still works after an Enter.
  await expect.poll(steps).toEqual(['Find the number', 'Call']);
  expect(task(ownerId)).not.toHaveProperty('status');
});

test('a task that another window has deleted is there again when it is ticked here', async () => {
  await render(<Calendar />);
  await sidebar().getByText('Call Ada').click();
  await sidebar().getByRole('textbox', { name: 'Break it down...' }).click();
  const [report, call, milk] = JSON.parse(localStorage['nefo-tasks']);
  const elsewhere = openSecondWindow().localStorage;
  const copy = { ...call, id: 9, previousTaskIds: ['2'], cancelledAt: 'now' };
  elsewhere.setItem('nefo-cancelled-tasks', JSON.stringify([copy]));
  elsewhere.setItem('nefo-tasks', JSON.stringify([report, milk]));
  await new Promise((resolve) => setTimeout(resolve, 50));
  // The row is still shown though its task is gone from the open list. Ticking it must bring the
  // task back under its old id and take the copy out of the cancelled list.
  await sidebar().getByRole('checkbox', { name: 'Call Ada' }).click();
  await expect.poll(() => task(2)).toMatchObject({ text: 'Call Ada', done: true });
  expect(localStorage['nefo-cancelled-tasks']).toBe('[]');
});

const CALL = { id: 2, text: 'Call Ada', dueDate: '2026-09-18' };
const MILK = { id: 3, text: 'Buy milk' };
const PLANTS = { id: 4, text: 'Water plants', dueDate: '2026-09-18', archivedAt: 'now' };
const ROOM = { id: 51, text: 'Book a room' };
/**
 * The trip is due on the 22nd, so a step dated the 18th shows up on that day by itself, apart from
 * its task.
 */
const trip = (...subtasks: Task[]) => ({ id: 5, text: 'Trip', dueDate: '2026-09-22', subtasks });
// Each case lists one or more writes of the other window, made one after the other. A write names
// just the lists that it replaces.
test.each<[string, string, Partial<Record<TaskListKey, Task[]>>[]]>([
  [
    'archives the event and deletes it there',
    'Call Ada',
    [{ 'nefo-archived-tasks': [CALL], 'nefo-tasks': [] }, { 'nefo-archived-tasks': [] }],
  ],
  ['ticks the task', 'Buy milk', [{ 'nefo-tasks': [{ ...MILK, done: true }] }]],
  ['archives the task', 'Buy milk', [{ 'nefo-archived-tasks': [MILK], 'nefo-tasks': [] }]],
  ['deletes the archived event', 'Water plants', [{ 'nefo-archived-tasks': [] }]],
  ['deletes the dated step', 'Book a room', [{ 'nefo-tasks': [trip()] }]],
  ['removes the date of the step', 'Book a room', [{ 'nefo-tasks': [trip(ROOM)] }]],
])(
  'the editor keeps the caret when another window %s, and what was written is still shown after Enter',
  async (_what, text, changes) => {
    store('nefo-tasks', [CALL, MILK, trip({ ...ROOM, dueDate: '2026-09-18' })]);
    store('nefo-archived-tasks', [PLANTS]);
    await render(<Calendar />);
    for (const group of document.querySelectorAll('details')) group.open = true;
    await sidebar().getByText(text).click();
    await sidebar().getByText(text).click();
    await userEvent.keyboard('{Home}Do');
    // Kept to compare the element itself later. A new text field with the same content would have
    // lost the caret.
    const editor = document.activeElement;
    for (const lists of changes) {
      const elsewhere = openSecondWindow().localStorage;
      for (const [key, tasks] of Object.entries(lists)) elsewhere[key] = JSON.stringify(tasks);
      await new Promise((resolve) => setTimeout(resolve, 100));
    }
    expect(document.activeElement).toBe(editor);
    await userEvent.keyboard(' not {Enter}');
    await expect.element(sidebar().getByText(`Do not ${text}`)).toBeVisible();
    // The whole storage is searched, since the list that holds the record differs from case to
    // case.
    expect(JSON.stringify(localStorage)).toContain(`Do not ${text}`);
  },
);

test('in a low window, the field for new tasks does not cover the caret', async () => {
  await page.viewport(390, 500);
  await render(<Calendar isWidgetMode />);
  await sidebar().getByText('Call Ada').click();
  await sidebar().getByText('Call Ada').click();
  // Twenty repetitions make the text wrap over many lines, which pushes the caret towards the
  // bottom of the window.
  await userEvent.keyboard(`{End}${' and Ben'.repeat(20)}`);
  const isCovered = () => {
    const { left, bottom } = getSelection()?.getRangeAt(0).getBoundingClientRect() ?? new DOMRect();
    // The point is just left of the caret and 3 pixels above its lower end. If there is no
    // selection, the empty rectangle gives the point (-1, -3), where no element is found, so it
    // counts as covered and the poll goes on.
    return !document.activeElement?.contains(document.elementFromPoint(left - 1, bottom - 3));
  };
  await expect.poll(isCovered).toBe(false);
  // An open editor would store its text in the next test.
  await userEvent.keyboard('{Escape}');
});

test('after Enter, the undo key takes back the edited text, until the next step is being written', async () => {
  await render(<Calendar />);
  const text = sidebar().getByText('Call Ada');
  await text.click();
  await text.click();
  await userEvent.keyboard('{Home}Do not {Enter}');
  expect(task(2).text).toBe('Do not Call Ada');
  // The text was stored with Enter, so the key now undoes the change of the task, not the typing.
  await undo();
  await expect.poll(() => task(2).text).toBe('Call Ada');

  await text.click();
  await userEvent.keyboard('{Home}Do {Enter}');
  await userEvent.keyboard('Ask');
  // With "Ask" half-written, the key belongs to the field again, and the stored text of the task
  // must not change.
  await undo();
  expect(task(2).text).toBe('Do Call Ada');
});

test('a row that a change here removes stays for what is typed next', async () => {
  store('nefo-tasks', [MILK, trip({ ...ROOM, dueDate: '2026-09-18' })]);
  await render(<Calendar />);
  await sidebar().getByText('Book a room').click();
  await sidebar().getByText('Book a room').click();
  // The new text has no date. Unlike a task, a step then loses its own, so its row no longer
  // belongs to the 18th, yet "Pack" must still go to the same trip.
  await userEvent.keyboard('{Control>}a{/Control}Book it{Enter}');
  await userEvent.keyboard('Pack{Enter}');
  await expect
    .poll(() => task(5).subtasks)
    .toMatchObject([{ text: 'Book it', dueDate: null }, { text: 'Pack' }]);

  await sidebar().getByText('To schedule').click();
  await sidebar().getByText('Buy milk').click();
  await sidebar().getByRole('textbox', { name: 'Break it down...' }).click();
  await userEvent.keyboard('Oat');
  // The tick comes in the middle of a step, and the rest of the word is typed after it. Both parts
  // must end up in one step of the ticked task.
  await sidebar().getByRole('checkbox', { name: 'Buy milk' }).click();
  await userEvent.keyboard(' or soy?{Enter}');
  await expect
    .poll(() => task(3))
    .toMatchObject({ done: true, subtasks: [{ text: 'Oat or soy?' }] });
});

test('a task that gets another date leaves its place, with what is beside it, only after the user has left it', async () => {
  await render(<Calendar />);
  const text = sidebar().getByText('Call Ada');
  await text.click();
  await text.click();
  await userEvent.keyboard('{End} @tomorrow');
  // Changing another task must not make the list move the edited row to its new day either.
  await sidebar().getByRole('checkbox', { name: 'Write the report' }).click();
  await expect.poll(() => task(1).done).toBe(true);
  await userEvent.keyboard('{Enter}Ask her{Enter}');
  await expect
    .poll(() => task(2))
    .toMatchObject({ dueDate: '2026-09-19', subtasks: [{ text: 'Ask her' }] });
  // Only this click leaves the row, and then the task goes from the 18th to the 19th, where
  // "tomorrow" has put it.
  await sidebar().getByText('Friday').click();
  await expect.element(text).not.toBeInTheDocument();
});

test('whoever deletes another task in mid-sentence has the caret back', async () => {
  await render(<Calendar />);
  await sidebar().getByRole('textbox').fill('Ask');
  await sidebar().getByText('Write the report').hover();
  await sidebar().getByRole('button', { name: 'Delete' }).first().click();
  await expect.element(sidebar().getByText('Write the report')).not.toBeInTheDocument();
  await expect.element(sidebar().getByRole('textbox')).toHaveFocus();
});

test('after a task is deleted by keyboard, the next row has the focus', async () => {
  await render(<Calendar />);
  // The button is focused directly, without the mouse, so that Enter presses it as for a keyboard
  // user.
  sidebar().getByRole('button', { name: 'Delete' }).first().element().focus();
  await userEvent.keyboard('{Enter}');
  expect(task(1)).toBeUndefined();
  await expect.element(sidebar().getByRole('button', { name: 'Call Ada' })).toHaveFocus();
});

test('Escape drops an edit, and does not close the view around the calendar', async () => {
  await render(<Calendar />);
  await sidebar().getByText('Call Ada').click();
  await sidebar().getByText('Call Ada').click();
  await userEvent.keyboard(' twice');
  // Listens before the key is pressed, and on the window, where the event comes last. The flag
  // read afterwards thus tells an outer view whether Escape was already used.
  const pressed = new Promise<KeyboardEvent>((resolve) =>
    window.addEventListener('keydown', resolve, { once: true }),
  );
  await userEvent.keyboard('{Escape}');
  expect((await pressed).defaultPrevented).toBe(true);
  await expect.element(sidebar().getByText('Call Ada', { exact: true })).toBeVisible();
  expect(task(2).text).toBe('Call Ada');
});

test('tasks can be edited, ticked, deleted and given steps in the list beside the calendar, and all of it can be undone', async () => {
  await render(<Calendar />);
  const before: Task[] = JSON.parse(localStorage['nefo-tasks']);
  // A held key undoes no faster than this.
  const pause = () => new Promise((resolve) => setTimeout(resolve, 120));
  await sidebar().getByText('Write the report').click();
  await sidebar().getByText('Write the report').click();
  await userEvent.fill(sidebar().getByRole('textbox', { name: 'Edit task' }), 'Write two reports');
  await userEvent.keyboard('{Enter}');
  // A task keeps its date when the edited text has none.
  await expect
    .poll(() => task(1))
    .toMatchObject({ text: 'Write two reports', dueDate: '2026-09-18T13:00:00.000Z' });

  await sidebar().getByRole('textbox', { name: 'Break it down...' }).fill('Ask Ada @tomorrow');
  await userEvent.keyboard('{Enter}');
  // The new step has the current time as its id, so this match needs a clock that stands still
  // during the test.
  await expect
    .poll(() => task(1).subtasks?.[2])
    .toMatchObject({ id: Date.now(), text: 'Ask Ada', dueDate: '2026-09-19' });
  await sidebar().getByRole('checkbox', { name: 'Collect the numbers' }).click();
  expect(task(1).subtasks?.[0]?.done).toBe(true);

  await sidebar().getByRole('button', { name: 'Collapse' }).click();
  await sidebar().getByRole('checkbox', { name: 'Call Ada' }).click();
  expect(task(2).done).toBe(true);
  await sidebar().getByText('Call Ada').click();
  // Half-written, it is stored with the deleted task, which is no change of its own for the undo key.
  await sidebar().getByRole('textbox', { name: 'Break it down...' }).fill('Find the number');
  await sidebar().getByRole('button', { name: 'Collapse' }).click();
  await sidebar().getByText('Write two reports').hover();
  await sidebar().getByText('Call Ada').hover();
  await sidebar().getByRole('button', { name: 'Delete' }).last().click();
  expect(task(2)).toBeUndefined();

  await day('2026-09-16').getByRole('checkbox').click();
  expect(task(4).done).toBe(false);

  // Six changes are taken back, newest first: the reopened plants, the deletion, the tick of "Call
  // Ada", the tick of the step, the added step and the edited text.
  for (let left = 6; left > 0; left -= 1) {
    await undo();
    await pause();
  }
  expect(JSON.parse(localStorage['nefo-archived-tasks'])).toMatchObject([
    { id: 4, completedAt: '2026-09-16T07:00:00.000Z' },
  ]);
  // Compared loosely, because undone tasks may keep extra fields such as a newer `updatedAt`. The
  // numbers of tasks and of the report's steps must still match, so the added step has to be gone.
  expect(JSON.parse(localStorage['nefo-tasks'])).toMatchObject(before);
  expect(task(2).subtasks).toMatchObject([{ text: 'Find the number' }]);
  // With Shift the key redoes, beginning with the change that was undone last, which is the edited
  // text.
  await userEvent.keyboard('{Control>}{Shift>}z{/Shift}{/Control}');
  expect(task(1).text).toBe('Write two reports');
  await pause();
  await undo();
  expect(task(1).text).toBe('Write the report');
});

function find(selector: string): Element {
  const element = document.querySelector(selector);
  if (!element) throw new Error(`Nothing is ${selector}`);
  return element;
}

function store(key: string, tasks: readonly Task[]) {
  // This window gets no storage event for its own write, so the tests call this before they
  // render.
  localStorage.setItem(key, JSON.stringify(tasks));
}

function task(id: TaskId): Task {
  // Reads the open tasks only. Despite the return type, the result is undefined for a task that is
  // archived, cancelled or deleted, and some tests check just that.
  return JSON.parse(localStorage['nefo-tasks']).find((task: Task) => task.id === id);
}
