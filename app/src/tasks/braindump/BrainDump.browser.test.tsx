/*
 * Works the rendered task list with keys, mouse and finger, and checks what is stored, what is
 * shown and where the caret is. Tests fill the stored lists, render, act, and read the storage
 * back. A write to the storage after rendering plays the part of another window. Many cases follow
 * a half-written text while its task is moved, deleted or closed, or while the storage is full.
 * The expected dates take 18 September 2026 as today.
 */
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { cdp, type Locator, page, userEvent } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import { drawn } from '../../../../tests/page/drawn';
import { fillStorage } from '../../../../tests/page/fillStorage';
import { finger } from '../../../../tests/page/finger';
import { lookAway } from '../../../../tests/page/lookAway';
import { mouse } from '../../../../tests/page/mouse';
import { StoredBrainDump } from '../../../../tests/page/StoredBrainDump';
import { installInputModalityTracking } from '../../hooks/installInputModalityTracking';
import { countChanges } from '../../hooks/useIsLatestUndo';
import type { Task, TaskListKey } from '../../records/task/task';
import { readText, writeText } from '../../storage/storedText';
import { keepPresses } from '../../writing/keepPresses';
import { keepWriting } from '../../writing/keepWriting';
import TaskReferencePreview from '../TaskReferencePreview';
import { OpenTask } from './rows/TaskRow';

// Both run when the module is loaded, and so before the first render.
keepPresses();
keepWriting();

/**
 * Replaces the whole list under the key, so a task that is left out is gone for the page. The id
 * and the text come from the place, counted from 1, unless the fields say otherwise: [{}, { done:
 * true }] gives an open "Task 1" and a ticked "Task 2".
 */
const store = (tasks: Partial<Task>[], key: TaskListKey = 'nefo-tasks') =>
  writeText(
    key,
    JSON.stringify(tasks.map((task, id) => ({ id: id + 1, text: `Task ${id + 1}`, ...task }))),
  );
/**
 * Parses the storage anew at each call, so that a poll sees the latest write. A list that was
 * never written counts as empty.
 */
const stored = (key: TaskListKey = 'nefo-tasks'): Task[] => JSON.parse(readText(key) ?? '[]');
/**
 * The ids 7 and 8 do not clash with the low ones that store() gives by place.
 */
const BOOK = { id: 7, text: 'Book', order: 0 };
const PAY = { id: 8, text: 'Pay', order: 1 };
const composer = () => page.getByRole('textbox', { name: 'Capture a thought' });
/**
 * The name must be exact, or "Edit task" would also find "Edit task: Find the number".
 */
const note = (name: string) => page.getByRole('button', { name, exact: true });

// The address is reset, as some tests put a link to a task there. The open task is loaded
// beforehand, so that the first press or key does not have to wait for it. Vitest calls a function
// that is returned here after the test.
beforeEach(async () => {
  history.replaceState(null, '', '/');
  await OpenTask.preload();
  return installInputModalityTracking();
});

test('typed lines become notes, and one of them is opened and edited with the keyboard alone', async () => {
  await render(<StoredBrainDump />);
  // Three lines make two tasks, because the indented one does not become a task of its own. The
  // part after @ leaves the text and becomes the date: tomorrow is 2026-09-19.
  await composer().fill('给房东打电话 @明天\nPlan the trip\n  - Tickets');
  await userEvent.keyboard('{Enter}');
  await expect.element(note('Plan the trip')).toBeInTheDocument();
  expect(stored().map(({ text, dueDate, partition }) => [text, dueDate, partition])).toEqual([
    ['给房东打电话', '2026-09-19', 'all'],
    ['Plan the trip', null, 'all'],
  ]);
  // The caret stays in the composer, so that the next thought can follow at once.
  await expect.element(composer()).toHaveFocus();

  // The first Enter opens the note and puts the focus on its text, the second one opens the
  // editor. What is typed then goes behind the text and leaves the date alone.
  (note('给房东打电话').element() as HTMLElement).focus();
  await userEvent.keyboard('{Enter}');
  await expect.element(note('Edit task')).toHaveFocus();
  await userEvent.keyboard('{Enter}');
  await userEvent.keyboard('和邻居');
  await userEvent.keyboard('{Enter}');
  // What is typed next, after an edited text or step, is another step.
  await userEvent.keyboard('Find the number @today');
  await userEvent.keyboard('{Enter}');
  expect(stored()[0]).toMatchObject({ text: '给房东打电话和邻居', dueDate: '2026-09-19' });
  // One Enter opens the editor of the step and the next one closes it unchanged. The caret is then
  // in the field for a new step, so "Ask when" is added rather than replacing anything.
  (note('Edit task: Find the number').element() as HTMLElement).focus();
  await userEvent.keyboard('{Enter}{Enter}');
  await userEvent.keyboard('Ask when{Enter}');
  expect(stored()[0]?.subtasks).toMatchObject([
    { text: 'Find the number', dueDate: '2026-09-18' },
    { text: 'Ask when' },
  ]);

  await userEvent.keyboard('{Escape}');
  await expect.element(note('给房东打电话和邻居')).toBeInTheDocument();
});

test('tasks that were sent too early go back into the composer, unless another window has changed them', async () => {
  store([BOOK]);
  await render(<StoredBrainDump />);
  await composer().click();
  const undo = '{Control>}z{/Control}';
  const texts = () => stored().map(({ text }) => text);
  // Shift+Enter breaks the line and Enter sends. The two lines become two tasks in front of the
  // older one.
  await userEvent.keyboard('Plates{Shift>}{Enter}{/Shift}Forks{Enter}');
  await expect.poll(texts).toEqual(['Plates', 'Forks', 'Book']);
  // Undo removes both tasks and puts their lines back with the caret at the end. That is why " and
  // knives" goes on with "Forks".
  await userEvent.keyboard(undo);
  await expect.poll(texts).toEqual(['Book']);
  await userEvent.keyboard(' and knives{Enter}');
  await expect.poll(texts).toEqual(['Plates', 'Forks and knives', 'Book']);

  // Another window adds an exclamation mark to all three texts. Undo would now throw away that
  // change, so it leaves the tasks alone and the composer empty.
  store(stored().map((task) => ({ ...task, text: `${task.text}!` })));
  await drawn();
  await userEvent.keyboard(undo);
  await expect.element(composer()).toHaveValue('');
  expect(texts()).toEqual(['Plates!', 'Forks and knives!', 'Book!']);
});

test('two or three quick presses edit their task and delete only one, though other notes move there', async () => {
  store([{}, {}, {}]);
  await render(<StoredBrainDump />);
  await pressAgain(note('Task 3'), 2);
  await expect.element(page.getByRole('textbox', { name: 'Edit task' })).toHaveFocus();
  // Tea replaces the whole text of the third task, Enter stores it, and Escape closes the task.
  await userEvent.keyboard('{Control>}a{/Control}Tea{Enter}{Escape}');
  // The first press deletes Task 1, and the next note moves up under the pointer. The second and
  // third press belong to the same quick series and must not delete Task 2 as well.
  await pressAgain(page.getByRole('button', { name: 'Delete' }).first(), 3);
  expect(stored().map(({ text }) => text)).toEqual(['Task 2', 'Tea']);
});

// The numbers are the distance in pixels from the left and upper edge of the note. The first press
// of the double click opens the task, which may change what lies under the pointer, so places near
// the edges are the hard ones.
test.each([
  ['the first letter', 'Task 2', 34, 20],
  ['the upper edge', 'Task 1', 60, 6],
  ['the lower edge', 'Tea Milk Rice', 60, 84],
])('a double click on %s of %s opens its text', async (_place, name, left, top) => {
  // The third note has three lines and a step, which makes it tall enough for a press 84 pixels
  // below its upper edge. Its line breaks count as spaces in its name.
  store([{}, {}, { text: 'Tea\nMilk\nRice', subtasks: [{ id: 4, text: 'Cups' }] }]);
  await render(<StoredBrainDump />);
  await pressAgain(note(name), 2, { left, top });
  const text = page.getByRole('textbox', { name: 'Edit task' });
  await expect.element(text).toHaveFocus();
  await expect.element(text).toHaveTextContent(name);
});

/**
 * Presses one point several times with a rising click count, as a browser reports a double or
 * triple click. Without a place, it is the middle of the target.
 */
async function pressAgain(target: Locator, times: number, place?: { left: number; top: number }) {
  await drawn();
  // The box is measured once, before the first press. Later presses hit the same point of the
  // window even if the target has moved or is gone.
  const { x, y, width, height } = target.element().getBoundingClientRect();
  const { left, top } = place ?? { left: width / 2, top: height / 2 };
  for (let clickCount = 1; clickCount <= times; clickCount++) {
    await mouse.press(x + left, y + top, clickCount);
    await mouse.lift(x + left, y + top, clickCount);
  }
}

// The focus goes to the task that follows, or to the one before if the last task was deleted. It
// must not fall back to the page, or keyboard users would have to start from the top.
test.each([
  ['Task 1', 'Task 2'],
  ['Task 2', 'Task 3'],
  ['Task 3', 'Task 2'],
])('after %s is deleted by keyboard, %s has the focus', async (gone, next) => {
  store([{}, {}, {}]);
  await render(<StoredBrainDump />);
  (note(gone).element() as HTMLElement).focus();
  // The second Tab stop after the note is the button that deletes it.
  await userEvent.keyboard('{Tab}{Tab}{Enter}');
  await expect.element(note(next)).toHaveFocus();
  expect(stored()).toHaveLength(2);
});

const TRIP = { id: 1, text: 'Trip', order: 1 };
const SUMMER = { id: 2, text: 'Summer', order: 2 };
// The columns are what the other window does, the list that holds the record afterwards, the
// fields that differ there, what is left in the task list, and the steps that the record already
// has. In the last row that record is Summer: Trip is its step now, so the new steps join it there
// and give Trip, Pack, Pay.
test.each<[string, TaskListKey, Partial<Task>, Partial<Task>[], string[]]>([
  ['deletes', 'nefo-cancelled-tasks', { id: 9, previousTaskIds: ['1'] }, [SUMMER], []],
  ['deletes from the calendar', 'nefo-cancelled-tasks', {}, [SUMMER], []],
  ['archives', 'nefo-archived-tasks', {}, [SUMMER], []],
  ['deletes for good', 'nefo-tasks', {}, [SUMMER], []],
  ['makes a step of', 'nefo-tasks', {}, [{ ...SUMMER, subtasks: [TRIP] }], ['Trip']],
])(
  'new steps are stored when another window %s the task in which they are written',
  async (_what, key, fields, others, steps) => {
    store([TRIP, SUMMER]);
    await render(<StoredBrainDump />);
    await page.getByText('Trip').click();
    await page.getByRole('textbox', { name: 'Break it down...' }).click();
    await userEvent.keyboard('Pa');
    // The target list is written first, so the task is not missing from both lists in between.
    // Where the key is the task list itself, the second write replaces the first one, and only the
    // other tasks count.
    store([{ ...TRIP, ...fields }], key);
    store(others);
    await drawn();
    // The word "Pack" is begun before the change and finished after it, so the field must keep
    // both its text and the caret.
    await userEvent.keyboard('ck{Enter}Pay{Enter}');
    // Moves the caret out of the task, which may then leave the page.
    await composer().click();
    const names = () => stored(key)[0]?.subtasks?.map(({ text }) => text);
    await expect.poll(names).toEqual([...steps, 'Pack', 'Pay']);
    // The task stays on the page only until the caret leaves it.
    const rows = () => document.querySelectorAll('[data-braindump-task-id]').length;
    await expect.poll(rows).toBe(stored().length);
  },
);

test.each([true, false])(
  'a task that another window has deleted is back at its place when it is ticked here (kept there: %s)',
  async (isKept) => {
    const others: Partial<Task>[] = [{ id: 3, text: 'Home', order: 0 }, SUMMER];
    // toSpliced returns a copy with Trip between Home and Summer. The array of the others stays
    // without Trip and serves as the list after the deletion.
    store(others.toSpliced(1, 0, TRIP));
    await render(<StoredBrainDump />);
    await page.getByText('Trip').click();
    await page.getByRole('textbox', { name: 'Break it down...' }).click();
    // A deleted task is kept under a new id, here 9, and names its former id 1. That is the link
    // by which the page can find it again.
    const copy = { ...TRIP, id: 9, previousTaskIds: ['1'], cancelledAt: 'now' };
    store(isKept ? [copy] : [], 'nefo-cancelled-tasks');
    store(others);
    await drawn();
    await page.getByRole('checkbox', { name: 'Trip' }).click({ delay: 100 });
    // Trip returns between Home and Summer with its own id 1, not the 9 of the copy. The copy must
    // be gone, or the task would exist twice.
    await expect.poll(stored).toMatchObject(others.toSpliced(1, 0, { ...TRIP, done: true }));
    expect(stored('nefo-cancelled-tasks')).toEqual([]);
  },
);

test.each<[string, (card: Card) => unknown]>([
  ['the task is closed', () => userEvent.keyboard('{Escape}')],
  ['the window is closed', (card) => card.unmount()],
])(
  'a step is stored with its task that another window has deleted in mid-sentence when %s',
  async (_how, close) => {
    store([TRIP]);
    // Another module on the same page hears of the deletion, too.
    await render(<StoredBrainDump />);
    // Both modules show Trip, so the steps below search only in the container of this second one.
    const card = await render(<StoredBrainDump />);
    const list = page.elementLocator(card.container);
    await list.getByText('Trip').click();
    await list.getByRole('textbox', { name: 'Break it down...' }).click();
    await userEvent.keyboard('Pa');
    store([{ ...TRIP, cancelledAt: 'now' }], 'nefo-cancelled-tasks');
    store([]);
    await drawn();
    // No Enter follows, so "Pack" is still a draft when the task is closed. Closing must add it to
    // the record among the cancelled tasks.
    await userEvent.keyboard('ck');
    await close(card);
    await expect
      .poll(() => stored('nefo-cancelled-tasks')[0]?.subtasks)
      .toMatchObject([{ text: 'Pack' }]);
  },
);

test('a half-written step comes back with its task when that was deleted for good', async () => {
  store([TRIP]);
  await render(<StoredBrainDump />);
  await page.getByText('Trip').click();
  await page.getByRole('textbox', { name: 'Break it down...' }).click();
  await userEvent.keyboard('Pa');
  // Users delete a task for good among the deleted ones.
  store([{ ...TRIP, id: 9, previousTaskIds: ['1'], cancelledAt: 'now' }], 'nefo-cancelled-tasks');
  store([]);
  await drawn();
  store([], 'nefo-cancelled-tasks');
  await drawn();
  await userEvent.keyboard('ck');
  // Leaving the field is what stores the step. Its task comes back with it, under its former id 1.
  await composer().click();
  await expect.poll(stored).toMatchObject([{ ...TRIP, subtasks: [{ text: 'Pack' }] }]);
});

test.each<[string, () => Promise<unknown>, Partial<Task>]>([
  ['text', () => openText('Trip'), { text: 'Trip to Rome' }],
  ['step', () => openText('Book'), { subtasks: [{ id: 2, text: 'Book to Rome' }] }],
])(
  'whoever presses other controls while editing a %s goes on with it',
  async (_part, open, expected) => {
    store([{ text: 'Trip', subtasks: [{ id: 2, text: 'Book' }] }, {}]);
    await render(<StoredBrainDump />);
    await open();
    // The presses on a checkbox, on the archive and on its "Close" button fall between " to" and "
    // Rome". The keys after them must still reach the same field, without another click on it.
    await userEvent.keyboard(' to');
    await page.getByRole('checkbox', { name: 'Task 2' }).click();
    await page.getByTitle('View Archive').click();
    await page.getByRole('button', { name: 'Close' }).click();
    await userEvent.keyboard(' Rome{Enter}');
    await expect.poll(() => stored()[0]).toMatchObject(expected);
  },
);

// The first case lets the timers run, the second one does not. setSystemTime moves the clock
// without firing a timer, as on a computer that slept, so there the focus event has to bring the
// new date.
test.each([
  ['at midnight', () => vi.advanceTimersByTime(40_000)],
  [
    'when a page that slept over midnight gets the focus',
    () => {
      vi.setSystemTime(new Date('2026-09-19T07:00:00+02:00'));
      window.dispatchEvent(new Event('focus'));
    },
  ],
])('the date "Tomorrow" becomes "Today" %s', async (_rule, pass) => {
  // From 23:59:20, the 40 seconds of the first case lead exactly to midnight.
  const now = new Date('2026-09-18T23:59:20+02:00');
  // Only the clock and the timeouts are faked. Animation frames stay real, so the page can still
  // draw.
  vi.useFakeTimers({ now, toFake: ['Date', 'setTimeout', 'clearTimeout'] });
  store([{ dueDate: '2026-09-19' }]);
  await render(<StoredBrainDump />);
  await expect.element(note('Tomorrow')).toBeInTheDocument();
  pass();
  await expect.element(note('Today')).toBeInTheDocument();
});

// The columns are the typed words, the stored date and the name of the note afterwards. In the
// last row "soon" is no date, so 2026-09-20 stays and the word goes behind "Task 1".
test.each([
  ['a phrase', '明天', '2026-09-19', 'Task 1'],
  ['an empty text, which removes the date', '', null, 'Task 1'],
  ['words without a date, which go into the note', 'soon', '2026-09-20', 'Task 1 soon'],
])('the date field of a closed note takes %s', async (_rule, typed, dueDate, text) => {
  store([{ dueDate: '2026-09-20' }]);
  await render(<StoredBrainDump />);
  await page.getByTitle('Edit date').click();
  await page.getByRole('textbox', { name: 'Edit date' }).fill(typed);
  await userEvent.keyboard('{Enter}');
  // The prepared record has no updatedAt, so its arrival proves that the entry was stored. Without
  // this wait, the last row could pass before anything had happened, as its date does not change.
  await expect.poll(() => stored()[0]?.updatedAt).toBeDefined();
  expect(stored()[0]?.dueDate).toBe(dueDate);
  await expect.element(page.getByRole('textbox', { name: 'Edit date' })).not.toBeInTheDocument();
  await expect.element(note(text)).toHaveFocus();
});

test('whoever presses the date of an open task writes before it', async () => {
  store([{ text: 'Trip', dueDate: '2026-09-20' }]);
  await render(<StoredBrainDump />);
  await page.getByText('Trip').click();
  // The first press opened the task. This one starts the editor from a point to the right of the
  // short word, where the date stands. The caret goes between the two, so " to Rome" lengthens the
  // text and the date survives.
  await page.getByText('Trip').click({ position: { x: 70, y: 12 } });
  await userEvent.keyboard(' to Rome{Enter}');
  await expect.poll(stored).toMatchObject([{ text: 'Trip to Rome', dueDate: '2026-09-20' }]);
});

test('a date waits until it is written while the user looks something up', async () => {
  store([{ dueDate: '2026-09-20' }]);
  await render(<StoredBrainDump />);
  await page.getByTitle('Edit date').click();
  // The date lacks its day when the user presses a control outside the field. The editor must
  // neither close nor judge the unfinished entry: "01" then completes it to 2026-10-01.
  await page.getByRole('textbox', { name: 'Edit date' }).fill('2026-10-');
  await page.getByTitle('Focus on the current task only').click();
  await userEvent.keyboard('01{Enter}');
  await expect.poll(stored).toMatchObject([{ text: 'Task 1', dueDate: '2026-10-01' }]);
});

test('whoever looks at the date of another task in mid-sentence has the caret back after Escape', async () => {
  store([{ text: 'Trip' }, { dueDate: '2026-09-20' }]);
  await render(<StoredBrainDump />);
  await openText('Trip');
  await userEvent.keyboard(' to');
  // The date belongs to Task 2, while the text of Trip is still open with " to" at its end. Escape
  // closes the date field alone and hands the caret back to that text.
  await page.getByTitle('Edit date').click();
  await userEvent.keyboard('{Escape}');
  await expect.element(page.getByRole('textbox', { name: 'Edit task' })).toHaveFocus();
});

test.each<[string, () => Promise<unknown>]>([
  ['a date', () => page.getByTitle('Edit date').click()],
  ['a text', () => openText('Trip')],
  ['a step', () => openText('Tickets')],
])(
  'closing the unchanged editor of %s keeps what another window wrote meanwhile',
  async (_part, open) => {
    store([{ text: 'Trip', dueDate: '2026-09-20', subtasks: [{ id: 2, text: 'Tickets' }] }]);
    await render(<StoredBrainDump />);
    await open();
    // The other window changes the text, the date and the step at once, while one of the three is
    // open here. Enter must not write the older value of the open field over the new one.
    store([{ text: 'Journey', dueDate: '2026-09-21', subtasks: [{ id: 2, text: 'Passports' }] }]);
    // This is read after the write of the other window. The comparison thus also fails if closing
    // the editor only sets a new time of change.
    const before = stored();
    await userEvent.keyboard('{Enter}');
    await expect.element(page.getByRole('textbox', { name: /^Edit/ })).not.toBeInTheDocument();
    expect(stored()).toEqual(before);
  },
);

/**
 * The first press opens the task, the second one starts the editor of its text or of a step. The
 * task must be called Trip.
 */
async function openText(text: string) {
  await page.getByText('Trip').click();
  await page.getByText(text).click();
}

test.each([
  ['text', 'Trip', (task?: Task) => task?.text],
  ['step', 'Book', (task?: Task) => task?.subtasks?.[0]?.text],
])(
  'during a look at another window, a half-written %s is stored and stays open',
  async (...row) => {
    const [, text, read] = row;
    store([{ text: 'Trip', subtasks: [{ id: 2, text: 'Book' }] }]);
    await render(<StoredBrainDump />);
    await openText(text);
    const field = page.elementLocator(document.activeElement as Element);
    // Types, looks at another window, and waits for the text that is stored as a result. The field
    // itself stays open.
    const type = async (keys: string, left: string) => {
      await userEvent.keyboard(keys);
      lookAway();
      await expect.poll(() => read(stored()[0])).toBe(left);
    };
    await type('{End} to @tom', `${text} to @tom`);
    await type('orrow', `${text} to`);
    expect(field.element().textContent).toBe(`${text} to @tomorrow`);
    // Escape returns to the text from before the editing, although two later versions were stored
    // during the looks away.
    await userEvent.keyboard(' and back{Escape}');
    await expect.poll(() => read(stored()[0])).toBe(text);

    await openText(text);
    // An empty text is not stored on a look away, so the record keeps the old one until "Fly"
    // replaces it.
    await type('{Control>}a{/Control}{Backspace}', text);
    await userEvent.keyboard('Fly{Enter}');
    await expect.poll(() => read(stored()[0])).toBe('Fly');
  },
);

// The columns are how to open the field, the half that is typed before the page turns, the rest,
// and the stored result. The half "2026/9/2" is a full date by itself, so storing it too early
// would show as 2 September instead of the 25th.
test.each<[string, () => Promise<unknown>, string, string, Partial<Task>]>([
  ['text', () => openText('Trip'), ' to', ' Rome', { text: 'Trip to Rome' }],
  [
    'step',
    () => openText('Book'),
    ' a',
    ' flight',
    { subtasks: [{ id: 2, text: 'Book a flight' }] },
  ],
  [
    'new step',
    async () => {
      await page.getByText('Trip').click();
      await page.getByRole('textbox', { name: 'Break it down...' }).click();
    },
    'Pa',
    'ck',
    { subtasks: [{ id: 2, text: 'Book' }, expect.objectContaining({ text: 'Pack' })] },
  ],
  ['date', () => page.getByTitle('Edit date').click(), '2026/9/2', '5', { dueDate: '2026-09-25' }],
])(
  'a half-written %s stays open while another window turns the page, and is still there after the user has turned it here',
  async (_part, open, half, rest, expected) => {
    store([{ text: 'Trip', dueDate: '2026-09-20', subtasks: [{ id: 2, text: 'Book' }] }]);
    await render(<StoredBrainDump isMaximized autoFocusOnMaximize={false} />);
    await open();
    // The field is found by its label and not kept as an element, because it leaves the page and
    // is rendered anew before the test ends.
    const field = page.getByRole('textbox', { name: document.activeElement?.ariaLabel ?? '' });
    await userEvent.keyboard(half);
    // A turn of the page by another window must not take the field away from someone who is
    // writing in it.
    writeText('nefo-brain-dump-page', '"brain-dump-secondary"');
    await drawn();
    await expect.element(field).toHaveFocus();
    // A click by script does not move the focus, unlike one by the mouse. The field therefore has
    // the caret until the page turns.
    const turnTo = (name: RegExp) =>
      (page.getByRole('button', { name }).element() as HTMLElement).click();
    turnTo(/^Zone 2/);
    await expect.element(field).not.toBeInTheDocument();
    // Back on the first page, the field opens by itself with its half-written text, and the rest
    // can be typed without a press.
    turnTo(/^All Items/);
    await expect.element(field).toHaveFocus();
    await userEvent.keyboard(`${rest}{Enter}`);
    await expect.poll(() => stored()[0]).toMatchObject(expected);
  },
);

test.each<[string, TaskListKey, TaskListKey]>([
  ['Restore to Active', 'nefo-cancelled-tasks', 'nefo-tasks'],
  ['Delete', 'nefo-archived-tasks', 'nefo-cancelled-tasks'],
])(
  'whoever chooses "%s" in a preview while editing the text goes on with it',
  async (action, from, to) => {
    store([{ text: 'Trip' }], from);
    await render(<TaskReferencePreview taskId={1} />);
    // The double click opens the task and its text in one go. In a preview, the task may come from
    // any of the three lists.
    await page.getByText('Trip').dblClick();
    await userEvent.keyboard('{End} to');
    await page.getByRole('button', { name: 'More' }).click();
    // The action moves the task to another list while its editor is open. The keys that follow
    // must end up in the record at its new place.
    await page.getByRole('menuitem', { name: action }).click();
    await userEvent.keyboard(' Rome{Enter}');
    await expect.poll(() => stored(to)).toMatchObject([{ text: 'Trip to Rome' }]);
  },
);

test('a new task goes on after a look at the zone in which a half-written step waits', async () => {
  store([{ id: 7, text: 'Trip' }]);
  await render(<StoredBrainDump isMaximized autoFocusOnMaximize={false} />);
  await page.getByText('Trip').click();
  await page.getByRole('textbox', { name: 'Break it down...' }).click();
  // This step is left unfinished on "All Items" and waits there for its field to return.
  await userEvent.keyboard('Pack');
  await page.getByRole('button', { name: /^Zone 2/ }).click();
  await composer().click();
  await userEvent.keyboard('Ask Lea ');
  // Two unfinished texts now compete for the caret: the waiting step and the new task in the
  // composer. The one written last wins, so "today" goes into the composer. Without an @ before
  // it, the word stays in the text.
  await page.getByRole('button', { name: /^All Items/ }).click();
  await userEvent.keyboard('today{Enter}');
  await expect.poll(() => stored()[0]).toMatchObject({ text: 'Ask Lea today' });
});

test('whoever ticks a task before the next step writes that step', async () => {
  store([{ text: 'Trip' }, { text: 'Tea' }]);
  await render(<StoredBrainDump />);
  await page.getByText('Trip').click();
  await page.getByRole('textbox', { name: 'Break it down...' }).click();
  // Each step is typed right after a press on another checkbox, with no click back into the field.
  // The second round shows that this also holds after a step has been stored.
  for (const step of ['Pack', 'Book']) {
    await page.getByRole('checkbox', { name: 'Tea' }).click();
    await userEvent.keyboard(`${step}{Enter}`);
  }
  const steps = [{ text: 'Pack' }, { text: 'Book' }];
  await expect.poll(() => stored()[0]).toMatchObject({ subtasks: steps });
});

test('a space after Escape opens a half-written new step again, and is written there', async () => {
  store([{ text: 'Trip' }]);
  await render(<StoredBrainDump />);
  await page.getByText('Trip').click();
  await page.getByRole('textbox', { name: 'Break it down...' }).click();
  // Escape closes the task and puts the focus on its note, while "Pack" is kept as a draft.
  await userEvent.keyboard('Pack{Escape}');
  await expect.element(note('Trip')).toHaveFocus();
  // A space on a focused button would normally just press it. Here it opens the task and is also
  // written, so the step reads "Pack socks" with its space.
  await userEvent.keyboard(' socks{Enter}');
  await expect.poll(() => stored()[0]).toMatchObject({ subtasks: [{ text: 'Pack socks' }] });
});

test.each<[string, Partial<Task>]>([
  ['comes back under a new id', { text: 'Trip', id: 9, previousTaskIds: ['1'] }],
  ['becomes a step of another task', { text: 'Summer', subtasks: [{ id: 1, text: 'Trip' }] }],
])('a half-written new step is kept when its task %s', async (_change, task) => {
  // The draft is written while Trip is a task with the id 1. It has to be found later by that id,
  // either among the former ids of a task or among the ids of its steps.
  store([{ text: 'Trip' }]);
  await render(<StoredBrainDump />);
  await page.getByText('Trip').click();
  const step = page.getByRole('textbox', { name: 'Break it down...' });
  await step.fill('Pack');
  await composer().click();
  // For a moment no list holds the task. The field goes, but the draft must not go with it.
  store([]);
  await expect.element(step).not.toBeInTheDocument();
  // The 4 is only a default: the first row brings its own id 9, which comes later in the object
  // and wins, and the second row keeps the 4.
  store([{ id: 4, ...task }]);
  await page.getByText(task.text ?? '').click();
  await expect.element(step).toHaveTextContent('Pack');
  // Deleting the former task does not take the text away again.
  store([{ id: 4, ...task, subtasks: [] }]);
  await expect
    .element(page.getByRole('button', { name: 'Edit task: Trip' }))
    .not.toBeInTheDocument();
  await expect.element(step).toHaveTextContent('Pack');
  // Empties the field, so that no draft is left behind under an id that other tests use as well.
  await step.fill('');
});

test('whoever writes a step goes on there when another window moves the task to another zone', async () => {
  // The page is stored before rendering, so the list opens on the first zone, where the task still
  // is.
  localStorage.setItem('nefo-brain-dump-page', '"brain-dump-primary"');
  store([{ text: 'Trip', partition: 'brain-dump-primary' }]);
  await render(<StoredBrainDump />);
  await page.getByText('Trip').click();
  await page.getByRole('textbox', { name: 'Break it down...' }).click();
  await userEvent.keyboard('Pack');
  store([{ text: 'Trip', partition: 'brain-dump-secondary' }]);
  // The open task has to stay as it is, so there is no visible change to wait for. A fixed time
  // lets the page take in the change.
  await new Promise((resolve) => setTimeout(resolve, 100));
  await userEvent.keyboard(' socks{Enter}');
  // The step is stored in the moved record, whose new zone is kept. The page still shows the task,
  // although it belongs to another zone now.
  await expect
    .poll(() => stored()[0])
    .toMatchObject({ partition: 'brain-dump-secondary', subtasks: [{ text: 'Pack socks' }] });
  await expect.element(page.getByText('Pack socks')).toBeVisible();
});

test('a text that is open for editing shows the day to which another window has moved its task', async () => {
  store([{ text: 'Trip', dueDate: '2026-09-20' }]);
  await render(<StoredBrainDump />);
  // The first press opens the task, and the second one its text.
  await page.getByText('Trip').click();
  await page.getByText('Trip').click();
  store([{ text: 'Trip', dueDate: '2026-09-25' }]);
  const field = page.getByRole('textbox', { name: 'Edit task' });
  // The field shows the date behind the text, and follows the other window as long as the user has
  // typed nothing.
  await expect.element(field).toHaveTextContent('Trip @2026.9.25');
  // A time without a day is added to the day of the task.
  await userEvent.keyboard('{End} @8:05');
  store([{ text: 'Trip', dueDate: '2026-09-28' }]);
  await userEvent.keyboard('{Enter}');
  await expect.poll(() => stored()[0]?.dueDate).toBe(new Date(2026, 8, 28, 8, 5).toISOString());
});

test('the half-written new step of a closed window is found where its task is a step now', async () => {
  // The key of a draft ends with the id of its task. A closed window leaves its drafts together
  // under one key in the local storage, where the next page picks them up.
  const draft = { 'nefo-new-step-draft:7': 'Pack' };
  localStorage.setItem('nefo-closed-page-1', JSON.stringify(draft));
  // Task 7 is a step of Summer now, so its draft belongs in the field for new steps of Summer.
  store([{ text: 'Summer', subtasks: [{ id: 7, text: 'Trip' }] }]);
  await render(<StoredBrainDump />);
  await page.getByText('Summer').click();
  const step = page.getByRole('textbox', { name: 'Break it down...' });
  await expect.element(step).toHaveTextContent('Pack');
  await step.fill('');
});

test('half-written new steps go into the archive with their task, also that of a former task', async () => {
  store([{ text: 'Trip', done: true }]);
  await render(<StoredBrainDump />);
  await page.getByText('Trip').click();
  await page.getByRole('textbox', { name: 'Break it down...' }).fill('Pack');
  // A draft for the id 70, as if Book had been a task of its own when it was written. The next
  // line makes it a step of Trip.
  sessionStorage.setItem('nefo-new-step-draft:70', 'Pay');
  store([{ text: 'Trip', done: true, subtasks: [{ id: 70, text: 'Book' }] }]);
  // The page must have taken in the new step before the tasks are cleared.
  await expect.element(page.getByText('Book')).toBeVisible();
  await page.getByRole('button', { name: 'Clear Completed' }).click();
  // The order is the stored step, then the draft of the task itself, then that of its former task
  // Book.
  await expect
    .poll(() => stored('nefo-archived-tasks')[0]?.subtasks)
    .toMatchObject([{ text: 'Book' }, { text: 'Pack' }, { text: 'Pay' }]);
});

test('a half-written new step is stored with its deleted task, and is there once when that is undone', async () => {
  // countChanges returns a function that ends the counting, and Vitest calls it after the test.
  onTestFinished(countChanges());
  store([{ text: 'Trip' }]);
  await render(<StoredBrainDump />);
  await page.getByText('Trip').click();
  const step = page.getByRole('textbox', { name: 'Break it down...' });
  await step.fill('Pack');
  // Collapsing leaves "Pack" as a draft, since no Enter was pressed. Deleting turns it into a real
  // step of the cancelled record.
  await page.getByRole('button', { name: 'Collapse' }).click();
  await page.getByRole('button', { name: 'Delete' }).click();
  const steps = (key?: TaskListKey) => stored(key)[0]?.subtasks?.map(({ text }) => text);
  await expect.poll(() => steps('nefo-cancelled-tasks')).toEqual(['Pack']);
  await userEvent.keyboard('{Control>}z{/Control}');
  await expect.poll(() => steps()).toEqual(['Pack']);
  await page.getByText('Trip').click();
  // Undo has brought "Pack" back as a stored step. If the draft returned too, the next Enter would
  // add the step twice.
  await expect.element(step).toHaveTextContent(/^$/);
});

// The function finds the record that must hold the edited text. A deleted step is back as the
// first step of Trip. A step that became a task is changed at its new place. If the whole task is
// gone, the step comes back as a task of its own, still with the id 7.
test.each<[string, Partial<Task>[], (tasks: Task[]) => Task | undefined]>([
  ['deletes the step', [{ subtasks: [PAY] }], ([task]) => task?.subtasks?.[0]],
  ['makes a task of the step', [{ subtasks: [PAY] }, BOOK], ([, task]) => task],
  ['deletes its task', [], ([task]) => task],
])(
  'the edited text of a step is stored when another window %s meanwhile',
  async (_what, tasks, find) => {
    store([{ text: 'Trip', subtasks: [BOOK, PAY] }]);
    await render(<StoredBrainDump />);
    await openText('Book');
    await userEvent.keyboard(' a');
    // Trip is only the default text. BOOK brings its own text and keeps it.
    store(tasks.map((task) => ({ text: 'Trip', ...task })));
    await new Promise((resolve) => setTimeout(resolve, 50));
    await userEvent.keyboard(' flight{Enter}');
    await expect.poll(() => find(stored())).toMatchObject({ id: 7, text: 'Book a flight' });
  },
);

// The first two changes move the task while its editor goes on, so "me" still arrives. The last
// one removes the editor, and the text is stored as far as it was written: "Trip to Ro".
test.each<[string, (card: Card) => unknown, TaskListKey, string]>([
  [
    'is put into the archive',
    () => move('nefo-archived-tasks', { id: 1 }),
    'nefo-archived-tasks',
    'Trip to Rome',
  ],
  [
    'is cancelled',
    () => move('nefo-cancelled-tasks', { id: 9, previousTaskIds: ['1'] }),
    'nefo-cancelled-tasks',
    'Trip to Rome',
  ],
  ['disappears because the module is closed', (card) => card.unmount(), 'nefo-tasks', 'Trip to Ro'],
])('a half-written text is stored when its task %s', async (_change, change, key, text) => {
  store([{ text: 'Trip', done: true }]);
  const card = await render(<StoredBrainDump />);
  await openText('Trip');
  await userEvent.keyboard(' to Ro');
  await change(card);
  await drawn();
  await userEvent.keyboard('me{Enter}');
  await expect.poll(() => stored(key)[0]?.text).toBe(text);
});

type Card = Awaited<ReturnType<typeof render>>;

/**
 * Fills the target list before it empties the task list, so the task can be found at any moment.
 */
function move(key: TaskListKey, fields: Partial<Task>) {
  store([{ text: 'Trip', ...fields }], key);
  store([]);
}

test.each([
  ['a task', 'Pay'],
  ['a step', 'Call'],
])(
  'the list shows the text of %s that a preview could not store, until a preview stores it',
  async (_record, text) => {
    // Ids and texts differ, so that a text stored in the wrong record would be noticed. The
    // preview below shows task 8, and its step has the id 9.
    store([{ ...PAY, subtasks: [{ id: 9, text: 'Call' }] }, BOOK]);
    const list = await render(<StoredBrainDump />);
    const editor = list.getByRole('textbox', { name: 'Edit task' });
    const openPreview = async () => {
      const preview = await render(<TaskReferencePreview taskId={8} />);
      return { close: preview.unmount, shown: page.elementLocator(preview.container) };
    };
    const refused = await openPreview();
    await refused.shown.getByText(text, { exact: true }).click();
    await userEvent.keyboard('{End} the rent');
    // The mock on the prototype covers the local and the session storage, so there is no other
    // storage to fall back on.
    const full = vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
      throw new Error('full');
    });
    onTestFinished(() => void vi.restoreAllMocks());
    // Closing the preview tries to store its text and fails. The list beside it then opens an
    // editor with that text, so the words stay in sight.
    await refused.close();
    await expect.element(editor).toHaveTextContent('the rent');

    const next = await openPreview();
    // The new preview also starts with the text that was not stored. Its words are added to it,
    // which gives "the rent today".
    await next.shown.getByRole('textbox', { name: 'Edit task' }).click();
    await userEvent.keyboard('{End} today');
    // There is room again just before the preview closes. Its text is stored then, and the list
    // can give up its own editor.
    full.mockRestore();
    await next.close();
    await expect.element(editor).not.toBeInTheDocument();
    // Searching the whole list as a string serves both rows, as the text may belong to the task or
    // to its step.
    expect(JSON.stringify(stored())).toContain('the rent today');
  },
);

test('the stored text shows again when its emptied field is left', async () => {
  store([{ text: 'Trip' }]);
  await render(<StoredBrainDump />);
  await openText('Trip');
  // Enter does not accept an empty text, and the editor stays open. Only leaving the field gives
  // up the edit.
  await userEvent.keyboard('{Control>}a{/Control}{Backspace}{Enter}');
  await expect.element(page.getByRole('textbox', { name: 'Edit task' })).toHaveFocus();
  await composer().click();
  await expect.element(note('Edit task')).toBeVisible();
  await expect.element(page.getByText('Trip')).toBeVisible();
});

test('an emptied step stays when the page is left, and undo brings it back when its field was left', async () => {
  store([{ text: 'Trip', subtasks: [BOOK, PAY] }]);
  const steps = () => stored()[0]?.subtasks?.map(({ text }) => text);
  const list = await render(<StoredBrainDump />);
  await openText('Book');
  await userEvent.keyboard('{Control>}a{/Control}{Backspace}');
  // Unmounting is no decision of the user to delete the step, so the emptied field changes
  // nothing.
  await list.unmount();
  expect(steps()).toEqual(['Book', 'Pay']);

  await render(<StoredBrainDump />);
  await openText('Book');
  await userEvent.keyboard('{Control>}a{/Control}{Backspace}');
  // Here the user leaves the empty field, and that deletes the step. Undo puts it back before
  // "Pay", where it was.
  await composer().click();
  expect(steps()).toEqual(['Pay']);
  await userEvent.keyboard('{Control>}z{/Control}');
  expect(steps()).toEqual(['Book', 'Pay']);
});

test('Escape beside a half-written text closes its task and keeps the words', async () => {
  store([{ text: 'Trip' }]);
  await render(<StoredBrainDump />);
  await openText('Trip');
  await userEvent.keyboard(' to Rome');
  // The event goes to the button directly, so the caret stays in the text. Escape in the text
  // field itself would drop the words, but beside it they are kept.
  const collapse = page.getByRole('button', { name: 'Collapse' }).element() as HTMLElement;
  collapse.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape', bubbles: true }));
  await expect.element(page.getByRole('textbox', { name: 'Edit task' })).not.toBeInTheDocument();
  expect(stored()[0]?.text).toBe('Trip to Rome');
});

test('a press on "Collapse" closes a task in which a word is still being composed', async () => {
  store([{ text: 'Trip' }]);
  await render(<StoredBrainDump />);
  await openText('Trip');
  // Sets a character that the input method has not yet confirmed. The press on "Collapse" has to
  // end the composition and still store the character.
  await cdp().send('Input.imeSetComposition', { text: '去', selectionStart: 1, selectionEnd: 1 });
  await page.getByRole('button', { name: 'Collapse' }).click();
  await expect.element(page.getByRole('textbox', { name: 'Edit task' })).not.toBeInTheDocument();
  expect(stored()[0]?.text).toBe('Trip去');
});

test('Escape in another field keeps a text that could not be stored', async () => {
  store([{ text: 'Trip', subtasks: [BOOK] }]);
  await render(<StoredBrainDump />);
  await openText('Trip');
  await userEvent.keyboard(' to Rome');
  vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
    throw new Error('full');
  });
  onTestFinished(() => void vi.restoreAllMocks());
  // No other editor opens in this task, so the next keys go on with its text.
  await page.getByText('Book').click();
  await userEvent.keyboard('{End}!');
  await composer().click();
  // This Escape is pressed in the composer and must not drop the text of the task, which exists
  // nowhere in the storage.
  await userEvent.keyboard('{Escape}');
  await expect.element(page.getByText('Trip to Rome!')).toBeVisible();
  await page.getByText('Trip to Rome!').click();
  // In its own editor, Escape does drop the text, and the stored "Trip" shows again.
  await userEvent.keyboard('{Escape}');
  await expect.element(page.getByText('Trip', { exact: true })).toBeVisible();
});

test('maximising the task list focuses the composer, unless the user is writing elsewhere', async () => {
  store([{ text: 'Trip' }]);
  const { rerender } = await render(<StoredBrainDump />);
  await openText('Trip');
  await rerender(<StoredBrainDump isMaximized />);
  // A focus that is set with a delay would have arrived by now.
  await new Promise((resolve) => setTimeout(resolve, 400));
  await expect.element(page.getByRole('textbox', { name: 'Edit task' })).toHaveFocus();

  await userEvent.keyboard('{Escape}');
  // Going back to the small size first makes the next render a new change to the maximised state.
  // Nobody is writing this time, so the composer gets the caret.
  await rerender(<StoredBrainDump />);
  await rerender(<StoredBrainDump isMaximized />);
  await expect.element(composer()).toHaveFocus();
});

test('a page shows its own tasks, gets the new ones, and can be renamed', async () => {
  // The second task is done, and the third has no partition at all.
  store([{ partition: 'all' }, { partition: 'brain-dump-secondary', done: true }, {}]);
  await render(<StoredBrainDump isMaximized autoFocusOnMaximize={false} />);
  const dot = (name: string) => page.getByRole('button', { name });
  await expect.element(dot('All Items, 3 items')).toHaveTextContent('3');
  // The name tells the number of tasks even where the dot itself shows none.
  await expect.element(dot('Zone 2, 1 items')).toHaveTextContent('');

  // Task 3 has no partition and is counted in the first zone. Task 1 belongs to "all" and does not
  // show there.
  await dot('Zone 1, 1 items').click();
  await expect.element(note('Task 3')).toBeInTheDocument();
  expect(note('Task 1').elements()).toEqual([]);
  await composer().fill('Here');
  await userEvent.keyboard('{Enter}');
  await expect.element(dot('Zone 1, 2 items')).toBeInTheDocument();
  expect(stored()[0]).toMatchObject({ text: 'Here', partition: 'brain-dump-primary' });
  // Else, the caret would go back to the composer each time.
  await userEvent.click(document.body);

  // Finds the zone by its two tasks, as its name keeps changing and no other dot has that number.
  // The press on a colour comes before the typing, so the name field must keep the caret.
  const rename = async (typed: string) => {
    await page.getByRole('button', { name: ', 2 items' }).dblClick();
    await page.getByRole('button', { name: 'Rose zone' }).click();
    await userEvent.keyboard(typed);
  };
  // Spaces around the name are removed.
  await rename(' Home {Enter}');
  await expect.element(dot('Home, 2 items')).toBeInTheDocument();
  await rename('Office{Escape}');
  await expect.element(dot('Home, 2 items')).toBeInTheDocument();
  // A blank name brings back the standard one. The stored name is then empty, but the colour
  // stays.
  await rename(' {Enter}');
  await expect.element(dot('Zone 1, 2 items')).toHaveFocus();
  expect(JSON.parse(readText('nefo-brain-dump-page-names') ?? '')).toEqual({
    'brain-dump-primary': { name: '', color: 'rose' },
  });

  // Enter on the focused dot starts the renaming, as a double click does.
  await userEvent.keyboard('{Enter}');
  await userEvent.keyboard('Bal');
  // The dot already shows the half-written "Bal". Neither a double click on it nor a press on
  // another control ends the renaming, so "cony" completes the name.
  await dot('Bal, 2 items').dblClick();
  await page.getByTitle('Focus on the current task only').click();
  await userEvent.keyboard('cony');
  // Turning the page does end the renaming, and stores "Balcony".
  await dot('All Items').click();
  await expect.element(page.getByRole('textbox', { name: 'Rename zone' })).not.toBeInTheDocument();
  await dot('Balcony, 2 items').click();

  await userEvent.keyboard('{Enter}');
  // Tab leaves the name field for a neighbouring control. Escape there drops the new name just as
  // it would in the field.
  await userEvent.keyboard('Desk{Tab}{Enter}{Escape}');
  await expect.element(dot('Balcony, 2 items')).toHaveFocus();
  await userEvent.keyboard('{Enter}');
  await userEvent.keyboard('Desk{Enter}');
  await expect.element(dot('Desk, 2 items')).toHaveFocus();

  // Whoever has typed nothing doesn't undo what another window does meanwhile.
  await userEvent.keyboard('{Enter}');
  writeText('nefo-brain-dump-page-names', '{"brain-dump-primary":{"name":"Shed"}}');
  await expect.element(page.getByRole('textbox', { name: 'Rename zone' })).toHaveValue('Shed');

  // The caret stands behind "Shed", so the draft is "ShedCellar".
  await userEvent.keyboard('Cellar');
  // Copies the entries of the session storage while the name is half-written. Escape drops the
  // draft, and the copy puts it back as if Escape had never been pressed.
  const left = { ...sessionStorage };
  await userEvent.keyboard('{Escape}');
  // As after a crash of the page.
  Object.assign(sessionStorage, left);
  await userEvent.keyboard('{Enter}');
  await expect
    .element(page.getByRole('textbox', { name: 'Rename zone' }))
    .toHaveValue('ShedCellar');
  await userEvent.keyboard('{Enter}');
  await expect.element(dot('ShedCellar, 2 items')).toHaveFocus();

  // Both names stay if another window changes it at the same time.
  await userEvent.keyboard('{Enter}{End} door');
  // Here " door" was added and the other window put "Old " in front. Both changes are joined to
  // "Old ShedCellar door".
  writeText('nefo-brain-dump-page-names', '{"brain-dump-primary":{"name":"Old ShedCellar"}}');
  await userEvent.keyboard('{Enter}');
  await expect.element(dot('Old ShedCellar door, 2 items')).toHaveFocus();
});

test('the new name of a zone waits until there is room for it', async () => {
  writeText('nefo-brain-dump-page', '"brain-dump-primary"');
  const before = await render(<StoredBrainDump />);
  // From here on, nothing more fits into the storage.
  fillStorage();
  await page.getByRole('button', { name: 'Zone 1' }).dblClick();
  await page.getByRole('button', { name: 'Rose zone' }).click();
  await userEvent.keyboard('Garden{Enter}');
  // The name could not be stored, yet it has to outlive the module in which it was typed.
  await before.unmount();
  await render(<StoredBrainDump />);
  await expect.element(page.getByRole('button', { name: 'Garden' })).toBeVisible();

  // Removes one of the entries that fill the storage. The page tries again when it is left, and
  // then the name and the colour are stored together.
  localStorage.removeItem('4194304-1');
  window.dispatchEvent(new Event('pagehide'));
  expect(JSON.parse(readText('nefo-brain-dump-page-names') ?? '')).toEqual({
    'brain-dump-primary': { name: 'Garden', color: 'rose' },
  });
});

test('solo focus shows one open task, then the next one when it is done, and at last none', async () => {
  // Task 2 is done, so solo focus passes over it.
  store([{}, { done: true }, {}]);
  await render(<StoredBrainDump />);
  await page.getByTitle('Focus on the current task only').click();
  const rows = () => page.getByRole('listitem').elements().length;
  await expect.element(note('Task 1')).toBeInTheDocument();
  expect(rows()).toBe(1);

  // Task 3 is the only other open task, so the random choice has one possible result. It is number
  // 2 because only open tasks are counted.
  await page.getByText('Pick Random').click();
  await expect.element(note('Task 3')).toBeInTheDocument();
  await expect.element(page.getByText('Focusing task #2')).toBeVisible();
  // After Task 3, the view returns to Task 1, which is still open. When that is done as well, no
  // row is left.
  await page.getByRole('checkbox', { name: 'Task 3' }).click();
  await page.getByRole('checkbox', { name: 'Task 1' }).click();
  await expect.element(page.getByText('Mental space cleared!')).toBeVisible();
  expect(rows()).toBe(0);
});

test('solo focus goes on with tasks of other pages when all of the current page are done', async () => {
  // The second zone has just a task that is done. Task 2 belongs to another page and is shown all
  // the same.
  store([{ partition: 'brain-dump-secondary', done: true }, {}]);
  writeText('nefo-brain-dump-page', '"brain-dump-secondary"');
  writeText('nefo-brain-solo-mode', 'true');
  await render(<StoredBrainDump />);
  await page.getByText('Task 2').click();
  await expect.element(note('Edit task')).toBeVisible();
});

test.each<[string, () => Promise<unknown>]>([
  ['a task', () => page.getByText('Trip').click()],
  ['a date', () => page.getByTitle('Edit date').click()],
  ['an archived task', () => editPast()],
])('Escape first closes %s, and only then the view around the list', async (_part, open) => {
  // Collects for each key whether somebody has already handled it. The first Escape closes the
  // open part and is marked as handled. The second one reaches the window unmarked, and a view
  // around the list may react to it.
  const heard: boolean[] = [];
  const hear = ({ defaultPrevented }: KeyboardEvent) => heard.push(defaultPrevented);
  window.addEventListener('keydown', hear);
  onTestFinished(() => window.removeEventListener('keydown', hear));
  store([{ text: 'Trip', dueDate: '2026-09-20' }]);
  store([{ text: 'Journey' }], 'nefo-archived-tasks');
  await render(<StoredBrainDump />);
  await open();
  await userEvent.keyboard('{Escape}');
  await userEvent.keyboard('{Escape}');
  expect(heard).toEqual([true, false]);
});

async function editPast() {
  await page.getByTitle('View Archive').click();
  await page.getByText('Journey').dblClick();
}

test('a link opens its task from any page, also by a former id and far down a long list', async () => {
  // The task at index 600 has the id 601. Its former id 7000 is higher than the 700 present ones,
  // so it can't be mistaken for another task.
  store(Array.from({ length: 700 }, (_, at) => (at === 600 ? { previousTaskIds: ['7000'] } : {})));
  writeText('nefo-brain-dump-page', '"brain-dump-secondary"');
  history.replaceState(null, '', '/?task=7000');
  await render(<StoredBrainDump />);
  // The row must be scrolled into sight and not just rendered: nine tenths of it have to be
  // visible.
  await expect.element(page.getByTestId('brain-dump-task-601')).toBeInViewport({ ratio: 0.9 });
  await expect.element(note('Edit task')).toBeVisible();
});

// Tickets has the id 71 and Seats, a step of that step, has 72. Both links mark Tickets, as this
// is the step of the open task that holds Seats.
test.each<[string, TaskListKey, number]>([
  ['a step of an open task', 'nefo-tasks', 71],
  ['a step of an archived task', 'nefo-archived-tasks', 71],
  ['a step of a step', 'nefo-tasks', 72],
])(
  'a link to a task that became %s opens the task that holds it and marks the step',
  async (_place, key, id) => {
    const subtasks = [
      { id: 70, text: 'Passport' },
      { id: 71, text: 'Tickets', subtasks: [{ id: 72, text: 'Seats' }] },
    ];
    store([{ text: 'Plan the trip', subtasks }], key);
    history.replaceState(null, '', `/?task=${id}`);
    await render(<StoredBrainDump />);
    // The exact patterns leave out the list item of the whole task, whose text contains both
    // steps.
    const step = page.getByRole('listitem').filter({ has: page.getByRole('checkbox') });
    await expect.element(step.filter({ hasText: /^Tickets$/ })).toHaveAttribute('aria-current');
    await expect
      .element(step.filter({ hasText: /^Passport$/ }))
      .not.toHaveAttribute('aria-current');
  },
);

test('a link is forgotten when its task is closed, so that the archive shows all tasks', async () => {
  store([{}]);
  store([{ id: 9, text: 'Cleared long ago' }], 'nefo-archived-tasks');
  history.replaceState(null, '', '/?task=1');
  // An unchanged length shows that the address was replaced. A new entry would make the Back
  // button lead to the link again.
  const pages = history.length;
  await render(<StoredBrainDump />);
  await expect.element(note('Edit task')).toBeVisible();
  // Opening the archive closes the linked task. If the link were still in force, the archive could
  // be limited to that task and hide the other one.
  await page.getByTitle('View Archive').click();
  await expect.element(page.getByText('Cleared long ago')).toBeVisible();
  expect(location.search).toBe('');
  expect(history.length).toBe(pages);
});

test('a link to an unknown task says so, until the task arrives or the user shows all tasks', async () => {
  store([{}]);
  history.replaceState(null, '', '/?task=9&from=mail');
  const screen = await render(<StoredBrainDump />);
  await expect.element(page.getByRole('status')).toHaveTextContent(/unavailable/);
  await page.getByRole('button', { name: 'View all tasks' }).click();
  await expect.element(page.getByRole('status')).not.toBeInTheDocument();
  // Only the part that names the task goes. Other parts of the address belong to somebody else and
  // stay.
  expect(location.search).toBe('?from=mail');
  await screen.unmount();

  history.replaceState(null, '', '/?task=9');
  await render(<StoredBrainDump />);
  // The task turns up in the archive after the page has looked for it in vain. The link is still
  // waiting, so the archive opens by itself.
  store([{ id: 9, text: 'Cleared long ago' }], 'nefo-archived-tasks');
  await expect.element(page.getByRole('region', { name: 'Archived' })).toBeVisible();
  await expect.element(page.getByText('Cleared long ago')).toBeVisible();
});

test('a tap on the single letter of a note opens the task, and one beside it ticks the task', async () => {
  store([{ text: 'A' }]);
  await render(<StoredBrainDump />);
  await drawn();
  // A single letter is a narrow target, and the checkbox beside it has a wide one for fingers. The
  // taps go 12 pixels to the left of the letter and 4 pixels into it.
  const { x, y, height } = page.getByText('A', { exact: true }).element().getBoundingClientRect();
  const tap = async (place: number) => {
    await finger.press(place, y + height / 2);
    await finger.lift();
  };
  await tap(x - 12);
  await expect.element(page.getByRole('checkbox', { name: 'A' })).toBeChecked();
  await tap(x + 4);
  await expect.element(note('Edit task')).toBeVisible();
  // The second tap opened the task without ticking it back.
  expect(stored()[0]?.done).toBe(true);
});

test('of thousands of tasks, only those near the visible part are rendered', async () => {
  store(Array.from({ length: 2000 }, () => ({})));
  await render(<StoredBrainDump />);
  const rows = () => document.querySelectorAll('[data-braindump-task-id]').length;
  await expect.element(note('Task 1')).toBeInTheDocument();
  // Few rows of the 2000 exist at the start. The number is kept to see whether scrolling adds
  // some.
  const first = rows();
  expect(first).toBeLessThan(400);
  // A distance far beyond the end takes the list as far down as it can go at that moment.
  document.querySelector('[data-scroll-axis]')?.scrollBy(0, 1e6);
  await expect.poll(rows).toBeGreaterThan(first);
  // Even then the number stays bounded, so far from all rows are on the page.
  expect(rows()).toBeLessThan(800);
});

test('a note is dragged over another one, and onto the dot of a page that appears during the drag', async () => {
  store([{ partition: 'all' }, {}, {}]);
  await render(<StoredBrainDump />);
  await expect.poll(() => document.querySelector('[data-braindump-list]')).not.toBeNull();
  // An element that does not exist gives an empty box at 0, 0 instead of an error, so a poll can
  // go on until it appears.
  const middle = (element: Element | null) => {
    const { x, y, width, height } = element?.getBoundingClientRect() ?? new DOMRect();
    return [x + width / 2, y + height / 2] as const;
  };
  const row = (id: number) => page.getByTestId(`brain-dump-task-${id}`).element();

  await drawn();
  await finger.press(...middle(row(1)));
  // Holding the finger down starts the drag, and the dots of all three pages appear. The place of
  // Task 3 is measured after that, as the dots may push the list away.
  await expect.poll(() => document.querySelectorAll('[data-braindump-page-id]').length).toBe(3);
  await finger.move(...middle(row(3)));
  await finger.lift();
  // Dropping Task 1 on the last row puts it behind Task 3.
  await expect.poll(() => stored().map(({ id }) => id)).toEqual([2, 3, 1]);

  const zone = () => document.querySelector('[data-braindump-page-id=brain-dump-secondary]');
  await finger.press(...middle(row(2)));
  await expect.poll(zone).not.toBeNull();
  // The dots move apart during the drag, so the finger follows the target until it rests.
  let place = '';
  await expect
    .poll(async () => {
      // Compares the place with that of the round before. While they differ, the result is false
      // and the poll goes on. Once the dot rests, its state must say that it would take the note.
      const former = place;
      place = String(middle(zone()));
      await finger.move(...middle(zone()));
      await drawn();
      return place === former && zone()?.getAttribute('data-partition-drag-state');
    })
    .toBe('target');
  await finger.lift();
  // Task 2 has been the first in the list since the first drag.
  await expect.poll(() => stored()[0]?.partition).toBe('brain-dump-secondary');
});
