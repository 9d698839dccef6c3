/*
 * Checks how candidates with the same title are told apart, dated and sorted. The `task` helper
 * builds bare candidates, which the tests pass through marking or straight to the label and key
 * functions. Expected days and times without an offset in the data rely on a zone two hours ahead
 * of UTC.
 */
import { expect, test } from 'vitest';
import {
  getCandidateDateLabel,
  getCandidateDetailLabel,
  getCandidateDuplicateKeys,
  getItemCreatedMs,
  markDuplicateCandidates,
  type ReferenceCandidate,
  sortTitleMatchesFirst,
} from './referenceCandidates';

const task = (sourceId: string, title: string, fields: Partial<ReferenceCandidate> = {}) => ({
  kind: 'task' as const,
  status: 'current' as const,
  sourceId,
  title,
  ...fields,
});

// Seconds don't count, so 10:05:00 and 10:05:30 are the same date and both need an id. Without a
// readable date, as with `createdAt: 0`, the id stands alone. The board card shares its title with
// tasks, but kinds are compared separately.
test('candidates with the same title show their date, and also their id if the date is the same', () => {
  const candidates = markDuplicateCandidates<ReferenceCandidate>([
    task('1', 'Tea', { createdAt: '2026-09-01T10:05:00+02:00' }),
    task('2', ' tea ', { createdAt: '2026-09-01T10:05:30+02:00' }),
    task('3', 'Tea', { dueDate: '2026-09-01' }),
    task('7', 'Tea', { dueDate: '2026/9/1' }),
    task('4', 'Rum', { createdAt: 0 }),
    task('5', 'Rum'),
    { ...task('6', 'Tea'), kind: 'board' },
  ]);
  expect(candidates.map((candidate) => getCandidateDetailLabel(candidate, 'en-GB'))).toEqual([
    '1 Sept, 10:05 · 1',
    '1 Sept, 10:05 · 2',
    '1 Sept · 3',
    '1 Sept · 7',
    '4',
    '5',
    '',
  ]);
});

// The due date wins over the archive date, which wins over completion and creation. 23:30 UTC
// already falls on 2 September locally.
test('a candidate is found by its most important day', () => {
  const createdAt = '2026-09-01T23:30:00Z';
  const archivedAt = '2026-09-03T10:00:00Z';
  const candidates = [
    task('1', 'Tea', { createdAt }),
    task('2', 'Tea', { createdAt, archivedAt, completedAt: createdAt }),
    task('3', 'Tea', { createdAt, archivedAt, dueDate: '2026-09-05' }),
    task('4', 'Tea', { createdAt: 0 }),
  ];
  expect(candidates.map(getCandidateDateLabel)).toEqual([
    '2026-09-02',
    '2026-09-03',
    '2026-09-05',
    '',
  ]);
  const keys = candidates.map(getCandidateDuplicateKeys);
  expect(new Set(keys.map(([title]) => title)).size).toBe(1);
  expect(new Set(keys.map(([, date]) => date)).size).toBe(4);
});

// A readable `createdAt` comes first, then a time taken from the id, and otherwise 0.
test.each([
  [{ id: 1, createdAt: '2026-09-01T00:00:00Z' }, Date.UTC(2026, 8, 1)],
  [{ id: 1750000000000 }, 1750000000000],
  [{ id: 'desktop-note', createdAt: 'soon' }, 0],
])('%o was created at %i', (item, time) => {
  expect(getItemCreatedMs(item)).toBe(time);
});

// The query is trimmed and compared in lower case.
test('candidates whose title matches come first, otherwise in their former order', () => {
  const found = ['cup', 'Green tea', 'pot', 'Tea'].map((title) => ({ title }));
  const sorted = sortTitleMatchesFirst(found, ' TEA ');
  expect(sorted.map(({ title }) => title)).toEqual(['Green tea', 'Tea', 'cup', 'pot']);
});
