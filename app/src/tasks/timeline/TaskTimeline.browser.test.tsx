/*
 * Renders task timelines in a real browser and checks what a user sees and can do: the marks, the
 * elapsed time, the dates and the card of a day. Most tests start from one base task, THESIS, and
 * change only the fields that matter to them. Real layout and pointer input are needed, because
 * line wrapping, hovering and the distance between marks decide the results.
 */
import { expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import { finger } from '../../../../tests/page/finger';
import type { Task } from '../../records/task/task';
import { TaskTimeline } from './TaskTimeline';

/**
 * The two dates are 429 days apart: 429 / 365 rounds to 1 year, and 429 / 30 to 14 months.
 */
const THESIS: Task = {
  id: 1,
  text: 'Write the thesis',
  createdAt: '2025-01-07T09:00:00Z',
  completedAt: '2026-03-12T09:00:00Z',
};

/**
 * Without `exact`, 'Chapter 1' would also match 'Chapter 10' to 'Chapter 12'.
 */
const node = (name: string) => page.getByRole('button', { name, exact: true });
const card = page.getByRole('region', { name: 'View details' });

test.each<[string, Partial<Task>, string[], string[]]>([
  [
    'a task that took one morning has one mark, and one unit for the time that it took',
    { createdAt: '2026-09-18T06:00:00Z', completedAt: '2026-09-18T07:30:00Z' },
    ['Created、Completed'],
    ['Elapsed 1.5 hours', 'Elapsed 1.5 hours'],
  ],
  [
    'a long time can also be shown in months and days',
    {},
    ['Created', 'Completed'],
    ['Elapsed about 1 year', 'Elapsed about 14 months', 'Elapsed 429 days', 'Elapsed about 1 year'],
  ],
  [
    'steps have a mark on the day when they are due, if this date can be read',
    {
      subtasks: [
        {
          id: 2,
          text: 'Draft',
          dueDate: 'soon',
          subtasks: [{ id: 3, text: 'Sources', dueDate: '2026-02-01' }],
        },
      ],
    },
    ['Created', 'Sources', 'Completed'],
    ['Elapsed about 1 year'],
  ],
])('%s', async (_case, changes, names, elapsed) => {
  const { container } = await render(<TaskTimeline item={{ ...THESIS, ...changes }} />);
  const marks = [...container.querySelectorAll('[role=img], [aria-expanded]')];
  expect(marks.map(({ ariaLabel }) => ariaLabel)).toEqual(names);
  // A label is checked before the click that switches to the next, so a list that ends with its
  // first label shows that the cycle starts again. Below 24 hours, a click changes nothing.
  for (const label of elapsed) {
    const button = page.getByRole('button', { name: 'Elapsed' });
    await expect.element(button).toHaveTextContent(label);
    await button.click();
  }
});

test('each date below the timeline takes one line, even with a year', async () => {
  const { container } = await render(<TaskTimeline item={THESIS} />);
  const dates = [...container.querySelectorAll('time')];
  expect(dates.map(({ textContent }) => textContent)).toEqual(['Jan 7, 2025', 'Mar 12']);
  // Inline text has one client rectangle for each line that it takes, so 1 means that it does not
  // wrap.
  expect(dates.map((date) => date.getClientRects().length)).toEqual([1, 1]);
});

test('a task without any date has no timeline', async () => {
  const { container } = await render(<TaskTimeline item={{ id: 1, text: 'Rest' }} />);
  expect(container.textContent).toBe('');
});

test('the mark of a day shows what happened while the mouse is over it, or after a click until it is closed', async () => {
  const pressRow = vi.fn();
  const lifecycleEvents: Task['lifecycleEvents'] = [
    { id: 'a', type: 'cancelled', at: '2025-08-30T07:00:00Z' },
    { id: 'b', type: 'restored', at: '2025-08-30T15:12:00Z' },
  ];
  await render(
    // biome-ignore lint/a11y: stands for the row that a click opens.
    <div onClick={pressRow} style={{ paddingTop: 200 }}>
      <TaskTimeline item={{ ...THESIS, lifecycleEvents }} />
      <p>Elsewhere</p>
    </div>,
  );
  const day = node('Cancelled、Restore to Active');
  await day.hover();
  // Two events with times on one day are listed with their clock times, and the date stands below
  // them. The expected times are two hours ahead of the stored UTC ones.
  await expect.element(card).toHaveTextContent('Cancelled09:00Restore to Active17:12Aug 30, 2025');
  await page.getByText('Elsewhere').hover();
  await expect.element(card).not.toBeInTheDocument();

  for (const close of [
    () => userEvent.keyboard('{Escape}'),
    () => page.getByText('Elsewhere').click(),
  ]) {
    await day.click();
    // The mouse has to leave the mark, or hovering alone could keep the card open.
    await page.getByText('Elsewhere').hover();
    await expect.element(card).toBeInTheDocument();
    await close();
    await expect.element(card).not.toBeInTheDocument();
  }
  // The one call comes from the click on 'Elsewhere'. The clicks on the mark must not reach the
  // row.
  expect(pressRow).toHaveBeenCalledOnce();
});

test('a tap opens the nearest day, and buttons lead to its neighbours if the marks are too close', async () => {
  // The months repeat after six chapters: Chapter 1 is due on January 10, Chapter 7 on January 16
  // and Chapter 2 on February 11. With creation and completion, 14 days share 320 pixels, which
  // leaves less than 25 between neighbours.
  const subtasks = Array.from({ length: 12 }, (_, index) => ({
    id: index,
    text: `Chapter ${index + 1}`,
    dueDate: `2025-0${1 + (index % 6)}-${10 + index}`,
  }));
  await render(
    <div style={{ width: 320, paddingTop: 200 }}>
      <TaskTimeline item={{ ...THESIS, subtasks }} />
    </div>,
  );
  const { left, width, top } = node('Chapter 1').element().getBoundingClientRect();
  await finger.press(left + width / 2 + 4, top + 36);
  await finger.lift();
  await expect.element(card).toHaveTextContent('Chapter 1');
  // The creation on January 7 is earlier, but the card does not list creations, so there is no day
  // to go back to.
  await expect.element(page.getByRole('button', { name: 'Previous event day' })).toBeDisabled();
  await page.getByRole('button', { name: 'Next event day' }).click();
  await expect.element(card).toHaveTextContent('Chapter 7');
});
