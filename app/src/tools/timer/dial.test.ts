/*
 * Checks the conversion between times and places on the dial: a pointer angle to minutes ahead,
 * and a span of time to an SVG path. Dates are built without a zone, so angles follow local time
 * on any machine.
 */
import { expect, test } from 'vitest';
import { getDialAngle, getDialMinutes, getDialSector } from './dial';

const today = (time: string) => new Date(`2026-09-18T${time}`);

test.each<[string, number, boolean, number]>([
  ['ahead', 90, false, 180],
  ['a little behind the present time', -2.5, false, 715],
  ['pulled back a little too far', -2.5, true, 0],
  ['pulled back by forty minutes', -20, true, 680],
  ['pulled ahead past twelve', 300, true, 600],
])('a place %s', (_place, degrees, isDragging, minutes) => {
  // 11:50 lies at 355 degrees. Going back 2.5 degrees is 357.5 ahead, so 715 minutes, or 0 in a
  // drag because it exceeds 340. Going back 20 gives exactly 340, which still counts as 680.
  const now = getDialAngle(today('11:50:00'));
  expect(getDialMinutes((now + degrees + 360) % 360, now, isDragging)).toBe(minutes);
});

test.each<[string, string | null, string | null]>([
  ['nothing without an end', null, null],
  ['nothing for an end that has passed', '08:59:59', null],
  ['a quarter', '12:00:00', 'M 100 100 L 20,100 A 80 80 0 0 1 100,20 Z'],
  ['more than half', '18:00:00', 'M 100 100 L 20,100 A 80 80 0 1 1 100,180 Z'],
  ['all of the face', '21:00:00', 'full'],
])('the dial fills %s', (_part, end, expected) => {
  const sector = getDialSector(today('09:00:00'), end ? today(end) : null, 80);
  expect(sector?.replace(/\d+\.\d+(e-\d+)?/g, (number) => String(Math.round(Number(number))))).toBe(
    expected ?? undefined,
  );
});
