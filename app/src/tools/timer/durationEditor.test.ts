/*
 * Checks how typed texts and drags become a length or an end time. The seconds in `now` matter:
 * they show that minutes to an end are rounded up and that a minute already begun counts as past.
 */
import { expect, test } from 'vitest';
import { NOW } from '../../../../tests/moment';
import { formatClock, moveChoice, parseDurationEditor, typeEndTime } from './durationEditor';

// The time is 10:24:20, and 25 minutes are left.
const now = NOW.getTime() + 20_000;
/**
 * Both fields get the same text, as only the one for `type` is read. The 1500 seconds left are the
 * fallback of 25 minutes.
 */
const parse = (type: 'duration' | 'until', text: string) =>
  parseDurationEditor({ type, minutes: text, end: text }, 1500, now);

test.each([
  ['35', 35],
  ['12.4', 12],
  ['0', 25],
  ['soon', 25],
  ['1000', 720],
  ['-5', 1],
])('the length %s gives %i minutes', (typed, minutes) => {
  expect(parse('duration', typed)).toEqual({ minutes, target: null });
});

// From 10:24:20 to 10:45 is 20 minutes and 40 seconds, so 21. The time 10:24 has passed and moves
// to tomorrow.
test.each([
  ['1045', 21, '2026-09-18T10:45:00+02:00'],
  ['23:59', 815, '2026-09-18T23:59:00+02:00'],
  ['10:24', 1440, '2026-09-19T10:24:00+02:00'],
  ['0930', 1386, '2026-09-19T09:30:00+02:00'],
])('the end %s is %i minutes away', (typed, minutes, target) => {
  expect(parse('until', typeEndTime(typed))).toEqual({ minutes, target: Date.parse(target) });
});

test.each(['930', '24:00', '12:60', '9:30', '', '10'])('%s is not a valid end time', (typed) => {
  expect(parse('until', typeEndTime(typed))).toBeNull();
});

test('a length or an end moves by minutes, and stays within its limits', () => {
  const length = (minutes: number, by: number) => moveChoice({ minutes, target: null }, by, now);
  expect([length(25, 10), length(718, 5), length(3, -5), length(5, -5)]).toEqual(
    [35, 720, 1, 1].map((minutes) => ({ minutes, target: null })),
  );
  const end = (by: number) =>
    formatClock(moveChoice({ minutes: 6, target: now }, by, now).target ?? 0);
  // The earliest end is 10:25:20 rounded up to 10:26. The latest is a minute short of 24 hours, so
  // 10:23 tomorrow.
  expect([end(10), end(-5), end(2000)]).toEqual(['10:34', '10:26', '10:23']);
});
