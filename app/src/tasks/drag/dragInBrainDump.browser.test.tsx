/*
 * Drives the stored task list in a real browser and reads the outcome back from localStorage. In
 * the first test each drag starts from the list that the one before has saved, first by mouse and
 * then by finger, so the order of the steps matters. The second test drags by mouse in a maximised
 * widget.
 */
import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import { finger } from '../../../../tests/page/finger';
import { mouse } from '../../../../tests/page/mouse';
import { StoredBrainDump } from '../../../../tests/page/StoredBrainDump';
import type { Task } from '../../records/task/task';

const centre = (element: Element) => {
  const { x, y, width, height } = element.getBoundingClientRect();
  return [x + width / 2, y + height / 2] as const;
};
/**
 * One line for each stored task: its text, its partition if it has one, then the texts of its
 * steps. The untouched Milk gives just "Milk".
 */
const outline = () =>
  JSON.parse(localStorage.getItem('nefo-tasks') ?? '[]').map(
    ({ text, partition, subtasks }: Task) =>
      [text, partition, ...(subtasks ?? []).map((step) => step.text)].filter(Boolean).join(' '),
  );

test('tasks are dragged into each other, out again and to another page', async () => {
  const tasks: Task[] = [
    { id: 1, text: 'Milk' },
    {
      id: 2,
      text: 'Trip',
      subtasks: [
        { id: 21, text: 'Passport' },
        { id: 22, text: 'Tickets' },
      ],
    },
    { id: 3, text: 'Snacks' },
  ];
  localStorage.setItem('nefo-tasks', JSON.stringify(tasks));
  await render(<StoredBrainDump />);
  await expect.poll(() => document.querySelector('[data-braindump-list]')).not.toBeNull();
  const row = (text: string) => page.getByText(text, { exact: true });

  await row('Trip').click();
  // The rows below move down as soon as the code of an open task has loaded.
  await expect.element(row('Tickets')).toBeVisible();
  await row('Snacks').dropTo(row('Tickets'));
  await expect.poll(() => outline()[1]).toBe('Trip Passport Snacks Tickets');
  // The step becomes a task in the place of Milk. Milk moves on to index 1, which is where the
  // last check of this test looks for it.
  await row('Passport').dropTo(row('Milk'));
  await expect.poll(() => outline()[0]).toBe('Passport brain-dump-primary');

  await finger.press(...centre(row('Milk').element()));
  const otherPage = page.getByRole('button', { name: 'Zone 2' });
  await expect.element(otherPage).toBeVisible();
  // The dots still move apart when the finger arrives.
  await expect
    .poll(async () => {
      // Measured anew on each try, because the dot may have moved since the last one. The lift
      // below passes no place, so the finger has to be on the dot by then.
      await finger.move(...centre(otherPage.element()));
      return otherPage.element().getAttribute('data-partition-drag-state');
    })
    .toBe('target');
  await finger.lift();
  await expect.poll(() => outline()[1]).toBe('Milk brain-dump-secondary');
});

test('a zone takes a task where its dot stood before the drag moved the dots apart', async () => {
  localStorage.setItem('nefo-tasks', JSON.stringify([{ id: 1, text: 'Milk' }]));
  await render(<StoredBrainDump isWidgetMode isMaximized />);
  await expect.poll(() => document.querySelector('[data-braindump-list]')).not.toBeNull();
  const dot = page.getByRole('button', { name: 'Zone 2' });
  const place = centre(dot.element());
  const [x, y] = centre(page.getByText('Milk').element());

  await mouse.press(x, y);
  await mouse.move(x + 10, y);
  await expect.poll(() => centre(dot.element())[0]).toBeCloseTo(place[0] + 12);
  // `place` was measured before the drag, so the mouse is now 12 px to the left of the dot's
  // present centre.
  await mouse.move(...place);
  await mouse.lift(...place);
  await expect.poll(outline).toEqual(['Milk brain-dump-secondary']);
});
