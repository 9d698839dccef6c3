import type { TFunction } from 'i18next';
import { expect, test } from 'vitest';
import { formatSyncRelativeTime } from './formatSyncRelativeTime';

const t = ((key: string, { count = '' } = {}) =>
  `${key.replace('data.sync.relative.', '')} ${count}`.trim()) as unknown as TFunction;

test.each<[number, string]>([
  [-60, 'justNow'],
  [9, 'justNow'],
  [10, 'secondsAgo 10'],
  [90, 'minutesAgo 1'],
  [3599, 'minutesAgo 59'],
  [3600, 'hoursAgo 1'],
  [25 * 3600, 'daysAgo 1'],
])('a sync %i seconds ago was %s', (seconds, label) => {
  // The clock is read again inside the call, but rounding down hides the few milliseconds between.
  const time = new Date(Date.now() - seconds * 1000);
  expect(formatSyncRelativeTime(time.toISOString(), t)).toBe(label);
});

test.each([null, '', '31. Dezember'])('the time "%s" has no text', (text) => {
  expect(formatSyncRelativeTime(text, t)).toBe('');
});
