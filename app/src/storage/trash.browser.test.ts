/*
 * Moves records into the trash through real page storage and reads the raw text back, so that
 * entries which a reader might drop are seen, too.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { moveToTrash } from './trash';

const trash = () => JSON.parse(localStorage.getItem('nefo-trash-bin') ?? 'null');

test('records of any list go in front of what is in the trash', () => {
  // This is valid JSON but no list. Flattening keeps it as the last entry.
  localStorage.setItem('nefo-trash-bin', '"damaged"');
  expect(moveToTrash(['cup'])).toBe(true);
  expect(moveToTrash([{ id: 1 }, { id: 2 }], 'nefo-tasks')).toBe(true);
  const deletedAt = new Date().toISOString();
  expect(trash()).toEqual([
    { content: { id: 1 }, sourceKey: 'nefo-tasks', deletedAt },
    { content: { id: 2 }, sourceKey: 'nefo-tasks', deletedAt },
    { content: 'cup', sourceKey: 'unknown', deletedAt },
    'damaged',
  ]);
});

test('records that cannot be trashed are reported as such', () => {
  onTestFinished(() => void vi.restoreAllMocks());
  const log = vi.spyOn(console, 'error').mockReturnValue();
  const error = new Error('full');
  vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
    throw error;
  });
  // The empty list is turned away before storage is touched, so just the second call logs the
  // error.
  expect([moveToTrash([]), moveToTrash([1])]).toEqual([false, false]);
  expect(log.mock.calls).toEqual([['Failed to move to trash:', error]]);
  expect(trash()).toBeNull();
});
