/*
 * Drives a drag session by its own methods and records which events reach the page. `Week` offers
 * two days as drop targets and writes what they hear into `heard`, together with the `dragend` of
 * the window. The tests compare this record with the order of a native drag, then end a drag from
 * outside, and finally let a finger rest at the edge of a list to see whether it scrolls.
 */
import type { DragEvent } from 'react';
import { beforeEach, expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import { finger } from '../../../../tests/page/finger';
import { createSchedulePayload } from '../../records/task/taskDragPayload';
import { createTouchDragSession } from './createTouchDragSession';

const payload = createSchedulePayload({ taskId: 17 });
const preview = () => document.querySelector('[data-touch-drag-preview]');
/**
 * The copy of the row has the same text but is appended to the body later, so the first match is
 * the row itself.
 */
const row = () => page.getByText('Buy milk', { exact: true }).first().element() as HTMLElement;

let heard: string[];
beforeEach(() => {
  heard = [];
  const hearEnd = () => heard.push('end');
  window.addEventListener('dragend', hearEnd);
  // Vitest calls a function returned by `beforeEach` after the test, so no listener hears the next
  // one.
  return () => window.removeEventListener('dragend', hearEnd);
});

function Week() {
  const hear = ({ type, currentTarget, relatedTarget, dataTransfer }: DragEvent) => {
    // Only a `dragleave` towards another target names it, as in "dragleave Friday Saturday".
    const next = (relatedTarget as Element | null)?.textContent;
    const data = type === 'drop' && dataTransfer.getData('application/json');
    const event = [type, currentTarget.textContent, next, data].filter(Boolean).join(' ');
    // While the finger rests, the same event comes in every frame.
    if (heard.at(-1) !== event) heard.push(event);
  };
  // Each day is 96 px high, so a finger at y = 50 is over Friday and at y = 150 over Saturday.
  const day = { className: 'h-24', onDragOver: hear, onDragLeave: hear, onDrop: hear };
  return (
    <>
      <div {...day} data-calendar-date="2026-09-18">
        Friday
      </div>
      <div {...day} data-calendar-date="2026-09-19">
        Saturday
      </div>
      <p>Buy milk</p>
    </>
  );
}

test('the days below a dragged task get the events of a native drag', async () => {
  await render(<Week />);
  const session = createTouchDragSession(payload, 'Buy milk', row());
  session.move(50, 50);
  expect(preview()).toHaveTextContent('Buy milk');
  // No `move` to Saturday comes first: `drop` looks for the target again, so the change of days is
  // still heard before the drop. The last `dragleave` comes from the end of the session.
  expect(session.drop(50, 150)).toBe(true);
  expect(heard).toEqual([
    'dragover Friday',
    'dragleave Friday Saturday',
    'dragover Saturday',
    `drop Saturday ${JSON.stringify(payload)}`,
    'dragleave Saturday',
    'end',
  ]);
  expect(preview()).toBeNull();
});

// The session doesn't ask whether the page is really hidden, so the bare event is enough. A new
// session ends the running one before it makes its own copy.
test.each<[string, () => unknown]>([
  ['the system takes the touch over', () => finger.press(50, 50).then(finger.lose)],
  ['the window is left', () => window.dispatchEvent(new Event('blur'))],
  ['the page is hidden', () => document.dispatchEvent(new Event('visibilitychange'))],
  ['another drag begins', () => createTouchDragSession(payload, '', null).cancel()],
])('a drag is cancelled when %s', async (_, lose) => {
  await render(<Week />);
  const session = createTouchDragSession(payload, 'Buy milk', row());
  session.move(50, 50);
  await lose();
  // When another drag begins, its own `cancel` adds a second "end", so only the first three
  // entries are compared.
  expect(heard.slice(0, 3)).toEqual(['dragover Friday', 'dragleave Friday', 'end']);
  expect(preview()).toBeNull();
  expect(document.documentElement).not.toHaveAttribute('data-touch-drag-active');
  expect(row()).toBeVisible();

  // An ended session must stay silent, even if the finger still moves and lifts.
  const before = heard.length;
  session.move(50, 150);
  expect(session.drop()).toBe(false);
  expect(heard).toHaveLength(before);
});

// The third list is itself a day, so it is the drop target and the session leaves it alone. The
// fourth has no day below the finger, and the session scrolls it.
test.each([
  ['scrolls a list at its edge', {}, true],
  ['leaves the task list to scroll itself', { 'data-braindump-list': '' }, false],
  [
    'leaves the days of the calendar to scroll themselves',
    { 'data-calendar-gesture-surface': '', 'data-calendar-date': '2026-09-18' },
    false,
  ],
  ['scrolls the rest of the calendar', { 'data-calendar-gesture-surface': '' }, true],
])('a resting finger %s', async (_, marker, scrolls) => {
  const { container } = await render(
    <div {...marker} className="h-50 overflow-auto">
      <p className="h-250">Buy milk</p>
    </div>,
  );
  const list = container.firstElementChild as HTMLElement;
  const session = createTouchDragSession(payload, 'Buy milk', null);
  // 30 px from the lower edge is within the 40 px where scrolling starts.
  session.move(50, list.getBoundingClientRect().bottom - 30);
  // Scrolling goes on by 10 px a frame without further moves, so more than 10 px proves that it
  // was repeated.
  for (let frame = 0; frame < 5; frame++) await new Promise(requestAnimationFrame);
  expect(list.scrollTop > 10).toBe(scrolls);
  // Only the list with a date is a drop target, whether it scrolled or not.
  expect(session.drop()).toBe('data-calendar-date' in marker);
});
