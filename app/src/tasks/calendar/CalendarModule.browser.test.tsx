/*
 * Runs the calendar in a real browser and checks both what the screen shows and what ends up in
 * localStorage. Planner joins the calendar to the stored task lists, so a test fills the storage
 * first, then renders, acts as a user and reads the stored tasks back. The expected dates take
 * Friday, 18 September 2026 as today, except in the two tests that set their own clock just before
 * New Year. After a call of fillStorage, the tests expect further saves to be refused, so it comes
 * right before the action that is to fail.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { cdp, page, userEvent } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import { fillStorage } from '../../../../tests/page/fillStorage';
import { finger } from '../../../../tests/page/finger';
import { toScreen } from '../../../../tests/page/toScreen';
import { TASK_DRAG_MIME } from '../../hooks/drag/taskDragData';
import { keepPresses } from '../../writing/keepPresses';
import { useTaskActions } from '../useTaskActions';
import { useTaskList } from '../useTaskList';
import CalendarModule from './CalendarModule';
import type { CalendarProps } from './calendarProps';

keepPresses();

const playSound = () => {};

/**
 * Stands in for the page around the calendar. The props are spread last, so a test can replace the
 * lists or handlers as well as choose the view.
 */
function Planner({ width = 1000, ...props }: CalendarProps & { width?: number }) {
  const [tasks, setTasks] = useTaskList('nefo-tasks');
  const [archivedTasks, setArchivedTasks] = useTaskList('nefo-archived-tasks');
  const [cancelledTasks, setCancelledTasks] = useTaskList('nefo-cancelled-tasks');
  const { addTask, addTasks, updateTask } = useTaskActions({
    tasks,
    setTasks,
    archivedTasks,
    setArchivedTasks,
    cancelledTasks,
    setCancelledTasks,
    playSound,
  });
  return (
    <div style={{ width, height: 900 }}>
      <CalendarModule
        tasks={tasks}
        archivedTasks={archivedTasks}
        onAddTask={addTask}
        onAddTasks={addTasks}
        onUpdateTask={updateTask}
        {...props}
      />
    </div>
  );
}

const day = (name: string) => page.getByRole('button', { name });
/**
 * Reads the page at once, without waiting, in document order, so the first entry is the first day
 * shown. Where a move is animated, the tests have to poll it.
 */
const getDays = () =>
  [...document.querySelectorAll<HTMLElement>('[data-calendar-date]')].map(
    ({ dataset }) => dataset.calendarDate,
  );
/**
 * Looks at the stored tasks rather than the screen, so it proves that a task was saved. A date
 * without a time is stored as YYYY-MM-DD, one with a time as a full ISO time in UTC.
 */
const getDueDates = () =>
  JSON.parse(localStorage.getItem('nefo-tasks') ?? '[]').map(
    ({ text, dueDate }: { text: string; dueDate: string }) => [text, dueDate],
  );

test('a new task is due on the selected day or on the date in its text, and stays in the field if it cannot be added', async () => {
  await render(<Planner />);
  const field = page.getByRole('textbox');
  // The double click selects the day and also puts the focus in the field: the typing that follows
  // needs no click of its own.
  await day('September 5, 2026').dblClick();
  await userEvent.keyboard('Buy milk{Enter}');
  await userEvent.keyboard('Dentist @3pm{Enter}');
  await userEvent.keyboard('Call Mina @tomorrow{Enter}');
  expect(getDueDates()).toEqual([
    ['Buy milk', '2026-09-05'],
    ['Dentist', new Date(2026, 8, 5, 15).toISOString()],
    ['Call Mina', '2026-09-19'],
  ]);
  // The selection follows the date in the text, from the 5th to the 19th.
  await expect.element(day('September 19, 2026')).toHaveAttribute('aria-pressed', 'true');
  await expect.element(field).toHaveValue('');

  // A date without any words is no task, so it is not added and stays in the field.
  await userEvent.keyboard('@tomorrow{Enter}');
  await expect.element(field).toHaveValue('@tomorrow');
  await field.fill('One too many');
  fillStorage();
  await userEvent.keyboard('{Enter}');
  await expect.element(field).toHaveValue('One too many');
  // Still the three tasks from before: neither the bare date nor the refused text was stored.
  expect(getDueDates()).toHaveLength(3);
});

test('each pasted line is a task on its own day, and all stay in the field if they cannot be added', async () => {
  await render(<Planner />);
  const field = page.getByRole('textbox');
  await day('September 5, 2026').click();
  // Five lines make four tasks, because “- Pack” does not become a task of its own. The lines
  // without a date fall on the selected 5th, even after a line with another date.
  const lines = 'Dentist @9/12\nFlight @9/20\n- Pack\nBuy milk\nCall Mina @3pm';
  await field.fill(lines);
  await userEvent.keyboard('{Enter}');
  const added = [
    ['Dentist', '2026-09-12'],
    ['Flight', '2026-09-20'],
    ['Buy milk', '2026-09-05'],
    ['Call Mina', new Date(2026, 8, 5, 15).toISOString()],
  ];
  expect(getDueDates()).toEqual(added);
  // The day of the first line gets selected, not that of the last one.
  await expect.element(day('September 12, 2026')).toHaveAttribute('aria-pressed', 'true');
  await expect.element(field).toHaveValue('');

  // The second line has only a date and a time, so it belongs to the line above, and both make one
  // task.
  await field.fill('Dinner with Anna\n@9/24 @7pm');
  await userEvent.keyboard('{Enter}');
  const dinner = ['Dinner with Anna', new Date(2026, 8, 24, 19).toISOString()];
  expect(getDueDates()).toEqual([...added, dinner]);

  await field.fill(lines);
  fillStorage();
  await userEvent.keyboard('{Enter}');
  await expect.element(field).toHaveValue(lines);
  // Four tasks from the first paste and one dinner. The refused paste adds none, not even its
  // first lines.
  expect(getDueDates()).toHaveLength(5);
});

// The new calendar would otherwise take today, the 18th, for the finished text. Both the words and
// the day they were meant for have to outlive the unmounting.
test('a half-written new task is still meant for its day after a reload', async () => {
  const before = await render(<Planner />);
  await day('September 5, 2026').dblClick();
  await userEvent.keyboard('Buy ');
  await before.unmount();
  await render(<Planner />);
  await page.getByRole('textbox').click();
  await userEvent.keyboard('milk{Enter}');
  expect(getDueDates()).toEqual([['Buy milk', '2026-09-05']]);
});

test('a closed row shows the text that the storage has refused', async () => {
  const tasks = ['Pay', 'Book'].map((text, id) => ({ id, text, dueDate: '2026-09-18' }));
  localStorage.setItem('nefo-tasks', JSON.stringify(tasks));
  await render(<Planner isMaximized />);
  const row = (name: string) => page.getByRole('complementary').getByText(name);
  // The first click opens the row, and the second one starts editing its text.
  await row('Pay').click();
  await row('Pay').click();
  await userEvent.keyboard('{Home}Do not {End}');
  fillStorage();
  // Opening another row closes this one while its text cannot be stored. The row has to show the
  // typed words although the storage still has “Pay”.
  await row('Book').click();
  await expect.element(row('Do not Pay')).toBeVisible();
  await expect.element(page.getByRole('textbox', { name: 'Edit task' })).not.toBeInTheDocument();
});

test('at midnight, an open calendar changes to the new day, month and year, but not under a half-written task', async () => {
  const now = new Date('2026-12-31T23:59+01:00');
  // Only the date and the timeouts are faked. Animation frames and other timers stay real, so the
  // page can go on drawing.
  vi.useFakeTimers({ now, toFake: ['Date', 'setTimeout', 'clearTimeout'] });
  await render(<Planner />);
  const field = page.getByRole('textbox');
  await field.fill('Dance');
  // Without the focus, only the half-written text can hold the calendar at the old day.
  (field.element() as HTMLElement).blur();
  // One minute after 23:59 it is exactly midnight, the start of 1 January 2027.
  vi.advanceTimersByTime(60_000);
  await field.click();
  await userEvent.keyboard(' more{Enter}');
  // Adding the task empties the field, which lets the calendar go on to January. The first task is
  // still due on the old day, the next one on the new day.
  await expect.element(page.getByText('January', { exact: true })).toBeVisible();
  await userEvent.keyboard('Sleep in{Enter}');
  expect(getDueDates()).toEqual([
    ['Dance more', '2026-12-31'],
    ['Sleep in', '2027-01-01'],
  ]);
});

test('past midnight, Enter still leads from a task to its next step', async () => {
  localStorage.setItem('nefo-tasks', '[{"id":1,"text":"Dance","dueDate":"2026-12-31"}]');
  const now = new Date('2026-12-31T23:59+01:00');
  vi.useFakeTimers({ now, toFake: ['Date', 'setTimeout', 'clearTimeout'] });
  await render(<Planner />);
  const text = page.getByRole('complementary').getByText('Dance', { exact: true });
  await text.click();
  await text.click();
  // Midnight passes while the text is being edited, so today is no longer the day of this task.
  // The row must stay open all the same, or the step would be typed into nothing.
  vi.advanceTimersByTime(60_000);
  await userEvent.keyboard('{End} more{Enter}Find shoes{Enter}');
  const stored = () => JSON.parse(localStorage.getItem('nefo-tasks') ?? '');
  expect(stored()).toMatchObject([{ text: 'Dance more', subtasks: [{ text: 'Find shoes' }] }]);
});

// Each case gives the props, the first day and number of days shown, the button to press and the
// first day after it. September 2026 starts on a Tuesday, so its month view begins on Monday, 31
// August, and has 5 × 7 = 35 days. An unknown view with a count of 8 falls back to the month.
test.each<[string, CalendarProps, string, number, string, string]>([
  ['a month', {}, '2026-08-31', 35, 'Next month', '2026-09-28'],
  ['a week', { initialView: 'week' }, '2026-09-14', 7, 'Next week', '2026-09-21'],
  [
    'a few days',
    { initialView: 'days', initialDayCount: 3 },
    '2026-09-18',
    3,
    'Next dates',
    '2026-09-21',
  ],
  [
    'no such view',
    { initialView: 'year', initialDayCount: 8 },
    '2026-08-31',
    35,
    'Next month',
    '2026-09-28',
  ],
])(
  'the buttons turn to the next page and back to today: %s',
  async (_, start, first, count, next, then) => {
    await render(<Planner isMaximized {...start} />);
    expect([getDays()[0], getDays().length]).toEqual([first, count]);
    await page.getByRole('button', { name: next }).click();
    expect(getDays()[0]).toBe(then);
    await page.getByRole('button', { name: 'Jump to Today' }).click();
    expect(getDays()[0]).toBe(first);
  },
);

test('a card always shows a month, while the maximised calendar keeps its own view', async () => {
  const { rerender } = await render(<Planner isMaximized />);
  await page.getByRole('button', { name: 'Month', exact: true }).click();
  await page.getByRole('slider', { name: 'Visible days' }).fill('4');
  await userEvent.keyboard('{Escape}');
  // Escape closes the slider and gives the focus back to the button, whose name has changed from
  // “Month” to the chosen number of days.
  await expect.element(page.getByRole('button', { name: '4 days' })).toHaveFocus();
  expect(getDays()).toEqual(['2026-09-18', '2026-09-19', '2026-09-20', '2026-09-21']);
  await page.getByRole('button', { name: 'Task sidebar' }).click();
  await expect.element(page.getByRole('textbox')).not.toBeInTheDocument();

  await rerender(<Planner />);
  expect(getDays()).toHaveLength(35);
  await rerender(<Planner isMaximized />);
  expect(getDays()).toHaveLength(4);
  // The number of days is kept while the card is shown, but the hidden sidebar is not: its field
  // is back.
  await expect.element(page.getByRole('textbox')).toBeVisible();
});

test('the maximised calendar begins with the days of its card, and the card goes on with those of the calendar', async () => {
  await page.viewport(1280, 900);
  // The keys keep the card mounted while the large calendar comes and goes beside it. While both
  // are there, their controls exist twice, and last() picks those of the large one.
  const card = <Planner key="card" />;
  const { rerender } = await render([card]);
  await day('September 5, 2026').click();
  await rerender([card, <Planner key="large" isMaximized />]);
  await page.getByRole('textbox').last().fill('Buy milk');
  await userEvent.keyboard('{Enter}');
  expect(getDueDates()).toEqual([['Buy milk', '2026-09-05']]);
  await page.getByRole('button', { name: 'Next month' }).last().click();
  await rerender([card]);
  await expect.element(page.getByText('October', { exact: true })).toBeVisible();
});

/** A width at which each of the seven days has 100 px. */
const WEEK = { isMaximized: true, initialView: 'week', width: 758 };

// Each move is an offset in pixels from the start of the touch, not from the move before. Then
// come the milliseconds before each move, those before the finger lifts, and the first day
// expected. With 100 px a day, 130 px rounds to one day, 60 px to one and 40 px to none. The flick
// covers only 20 px, but at 1 px per millisecond and with hardly any rest, so it still turns a
// day. The scroll starts downwards or upwards, so its later 130 px sideways do not count.
test.each<[string, [dx: number, dy: number][], number, number, string]>([
  [
    'pulled on by a day and a bit',
    [
      [-60, 0],
      [-130, 0],
    ],
    20,
    300,
    '2026-09-15',
  ],
  [
    'pulled more than half a day',
    [
      [-30, 0],
      [-60, 0],
    ],
    20,
    300,
    '2026-09-15',
  ],
  [
    'pulled less than half a day',
    [
      [-20, 0],
      [-40, 0],
    ],
    20,
    300,
    '2026-09-14',
  ],
  [
    'flicked',
    [
      [-10, 0],
      [-20, 0],
    ],
    10,
    10,
    '2026-09-15',
  ],
  [
    'scrolled',
    [
      [-10, -30],
      [-130, -40],
    ],
    20,
    300,
    '2026-09-14',
  ],
])('a swipe moves the week by whole days: %s', async (_, moves, pause, rest, first) => {
  vi.spyOn(navigator, 'maxTouchPoints', 'get').mockReturnValue(1);
  await render(<Planner {...WEEK} />);
  const start = { x: 400, y: 150 };
  // The protocol wants seconds since 1970. The test advances this time itself, so the speed of a
  // swipe does not depend on how fast the test runs.
  let timestamp = (performance.timeOrigin + performance.now()) / 1000;
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', dx = 0, dy = 0) =>
    cdp().send('Input.dispatchTouchEvent', {
      type,
      touchPoints: type === 'touchEnd' ? [] : [toScreen({ x: start.x + dx, y: start.y + dy })],
      timestamp,
    });

  await touch('touchStart');
  for (const [dx, dy] of moves) {
    timestamp += pause / 1000;
    await touch('touchMove', dx, dy);
  }
  timestamp += rest / 1000;
  await touch('touchEnd');
  // Waits until no animation runs as well, because the first day could be right for a moment while
  // the week is still moving.
  await expect.poll(() => [getDays()[0], document.getAnimations().length]).toEqual([first, 0]);
});

test('the next day comes into view while a finger moves the week', async () => {
  vi.spyOn(navigator, 'maxTouchPoints', 'get').mockReturnValue(1);
  await page.viewport(1200, 900);
  await render(<Planner {...WEEK} />);
  const next = page.getByText('21', { exact: true });
  await expect.element(next).not.toBeInTheDocument();
  await finger.press(400, 150);
  // 40 px is less than half a day: the next day shows at the edge, and lifting the finger lets the
  // week slide back.
  await finger.move(360, 150);
  await expect.element(next).toBeInViewport({ ratio: 1 });
  // The day that peeks in is not counted among the days of the week yet.
  expect(getDays()).toHaveLength(7);
  await finger.lift();
  await expect.element(next).not.toBeInTheDocument();
});

test('the wheel moves the week, and a click on a day then does not move it again', async () => {
  await render(<Planner {...WEEK} />);
  const turn = (deltaX: number, deltaY = 0, modifiers = 0) =>
    cdp().send('Input.dispatchMouseEvent', {
      ...toScreen({ x: 300, y: 150 }),
      type: 'mouseWheel',
      deltaX,
      deltaY,
      modifiers,
    });
  // The protocol's bit for the Control key.
  const CTRL = 2;
  // Neither a slanted turn nor one with Control held may move the week. Only the 290 px after them
  // count: 2.9 days round to three, from the 14th to the 17th. Another 200 px would add two days.
  await turn(200, 150);
  await turn(200, 0, CTRL);
  await turn(290);
  await expect.poll(() => getDays()[0]).toBe('2026-09-17');
  // A click right after a swipe only ends the swipe.
  const monday = day('September 21, 2026');
  const clickMonday = async () => {
    await monday.click();
    return monday.element().getAttribute('aria-pressed');
  };
  await expect.poll(clickMonday).toBe('true');
  expect(getDays()[0]).toBe('2026-09-17');
  await page.getByRole('button', { name: 'Next week' }).click();
  // Seven days after the selected 21st, not after the 17th, which was the first day shown.
  expect(getDays()[0]).toBe('2026-09-28');
});

test('the week of a phone shows whole how many more tasks a day has', async () => {
  const tasks = Array.from({ length: 14 }, (_, id) => ({ id, text: 'Tea', dueDate: '2026-09-18' }));
  localStorage.setItem('nefo-tasks', JSON.stringify(tasks));
  await render(<Planner {...WEEK} width={390} />);
  const more = page.getByRole('button', { name: '+12 More' });
  await expect.element(more).toBeVisible();
  // Text that is cut off would make the scroll width larger than the visible width.
  const { scrollWidth, clientWidth } = more.element();
  expect(scrollWidth).toBe(clientWidth);
});

test('an item of a day opens its row in the list, and shows the list if it is hidden', async () => {
  const dueDate = '2026-09-21';
  // Fifty finished tasks on the same day make the list long, so the row has to be scrolled into
  // view and not merely opened.
  const done = Array.from({ length: 50 }, (_, id) => ({ id, text: `${id}`, dueDate, done: true }));
  // The task of this step also stands in the group of tasks that are due later.
  const subtasks = [{ id: 51, text: 'Buy milk', dueDate }];
  const tasks = [...done, { id: 50, text: 'Shop', dueDate: '2026-09-22', subtasks }];
  localStorage.setItem('nefo-tasks', JSON.stringify(tasks));
  await page.viewport(1200, 900);
  await render(<Planner isMaximized width={1200} />);
  const open = page.getByTitle('Shop · Buy milk');
  const collapse = page.getByRole('button', { name: 'Collapse' });
  await page.getByRole('button', { name: 'Task sidebar' }).click();
  await open.click();
  await expect.element(collapse).toBeInViewport();

  // Clicking the headings folds their groups, which takes the open row off the page. The next
  // click on the item has to bring it back.
  await page.getByText('Selected day').click();
  await expect.element(collapse).not.toBeInTheDocument();
  await page.getByText('To do', { exact: true }).click();
  await open.click();
  await expect.element(collapse).toBeInViewport();
});

test.each([
  ['by Enter', () => userEvent.keyboard('{Enter}')],
  ['by a press on it', () => page.getByRole('textbox', { name: /^Break it down/ }).click()],
])(
  'whoever goes on %s after correcting the date of a task writes its next step',
  async (_how, goOn) => {
    localStorage.setItem('nefo-tasks', '[{"id":1,"text":"Swim","dueDate":"2026-09-18"}]');
    await render(<Planner isMaximized />);
    const text = page.getByRole('complementary').getByText('Swim', { exact: true });
    await text.click();
    await text.click();
    // Replaces the whole text. Saving it moves the task from the 18th to the 19th, and so away
    // from the selected day, just before the step is typed.
    await userEvent.keyboard('{Control>}a{/Control}Swim @tomorrow');
    await goOn();
    await userEvent.keyboard('Take goggles{Enter}');
    const stored = () => JSON.parse(localStorage.getItem('nefo-tasks') ?? '');
    const subtasks = [{ text: 'Take goggles' }];
    await expect.poll(stored).toMatchObject([{ text: 'Swim', dueDate: '2026-09-19', subtasks }]);
  },
);

test('two quick taps on a step in the list edit it, though the first one opens its task there', async () => {
  const subtasks = [{ id: 2, text: 'Pack', dueDate: '2026-09-18' }];
  localStorage.setItem('nefo-tasks', JSON.stringify([{ id: 1, text: 'Trip', subtasks }]));
  await page.viewport(1200, 900);
  await render(<Planner isMaximized />);
  const row = page.getByRole('complementary').getByRole('listitem').element();
  const { x, y } = row.getBoundingClientRect();
  // The first tap opens the task and so changes the list under the finger. The second one lands at
  // the same point and must still reach the step “Pack”, not its task “Trip”.
  for (let tap = 0; tap < 2; tap++) {
    await finger.press(x + 100, y + 5);
    await finger.lift();
  }
  const text = page.getByRole('textbox', { name: 'Edit task' });
  await expect.element(text).toHaveFocus();
  await expect.element(text).toHaveTextContent('Pack');
});

test('links show the titles of their cards and tasks, even of a cancelled task', async () => {
  // The labels written in the links, “Old” and “it”, differ from the titles on purpose, so the
  // test shows that the titles replace them.
  const text = 'Read [Old](tavrin://board/7) for [it](tavrin://task/8)';
  localStorage.setItem('nefo-tasks', JSON.stringify([{ id: 1, text, dueDate: '2026-09-18' }]));
  localStorage.setItem('nefo-cancelled-tasks', JSON.stringify([{ id: 8, text: 'Trip' }]));
  localStorage.setItem('nefo-pasteboard', JSON.stringify([{ id: 7, content: 'Packing list' }]));
  await render(<Planner width={1200} isMaximized />);
  const list = page.getByRole('complementary');
  await expect.element(list.getByRole('link', { name: 'Packing list' })).toBeVisible();
  await expect.element(list.getByRole('link', { name: /^Trip/ })).toBeVisible();
  const cell = page.getByTitle('Read Packing list for Trip');
  await expect.element(cell).toHaveTextContent('Read Packing list for Trip');
});

test('no line shows through the tasks of a day, in the dark either', async () => {
  document.documentElement.classList.add('dark');
  // All tests here share one document, so the dark theme has to go even if this test fails.
  onTestFinished(() => document.documentElement.classList.remove('dark'));
  const task = { id: 1, text: 'Tea', dueDate: '2026-09-18T10:10:00+02:00' };
  localStorage.setItem('nefo-tasks', JSON.stringify([task]));
  await render(<Planner isMaximized initialView="days" />);
  const block = page.getByTitle('10:10 Tea').element();
  // A colour that lets others through is named with its opacity.
  expect(getComputedStyle(block).backgroundColor).toMatch(/^rgb\(/);
});

// The two numbers are distances in pixels from the left edge of the calendar: the first lies over
// Monday, the second within the edge that turns the page.
test.each([
  ['a phone', { width: 350 }, 12, 6],
  ['a large month', { width: 1200, isMaximized: true }, 45, 33],
])('a task held at the edge of %s turns the page, but not one held over Monday', async (...row) => {
  const [, props, monday, edge] = row;
  await page.viewport(1280, 900);
  await render(<Planner {...props} />);
  const dataTransfer = new DataTransfer();
  dataTransfer.setData(TASK_DRAG_MIME, '1');
  const pane = document.querySelector('[data-calendar-gesture-surface]') as Element;
  const { left, top } = pane.getBoundingClientRect();
  const hold = (x: number) => {
    const at = { clientX: left + x, clientY: top + 99 };
    pane.dispatchEvent(new DragEvent('dragover', { bubbles: true, dataTransfer, ...at }));
  };
  hold(monday);
  // A page that does not turn gives nothing to poll for, so the test waits a fixed time before it
  // looks.
  await new Promise((resolve) => setTimeout(resolve, 600));
  expect(getDays()[0]).toBe('2026-08-31');
  hold(edge);
  // The page before September is August, whose first week begins on Monday, 27 July.
  await expect.poll(() => getDays()[0]).toBe('2026-07-27');
  // These drag events are made by the test, so the browser sends no end of its own.
  pane.dispatchEvent(new DragEvent('dragend', { bubbles: true }));
});
