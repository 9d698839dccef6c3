/*
 * Runs the tombstone functions against the browser's real page storage, then the hook that shows
 * their result to screens. Both tests start from damaged or useless input, since whatever is
 * stored must still leave a usable map.
 */
import { expect, test } from 'vitest';
import { renderHook } from 'vitest-browser-react';
import {
  addTombstones,
  DELETED_IDS_KEY,
  getIds,
  readTombstones,
  removeTombstones,
  writeTombstones,
} from './tombstones';
import { TRASH_KEY } from './trash';
import { DeletionStateContext, useDeletionState } from './useDeletionState';

const AT = '2026-09-18T08:24:00.000Z';

test('a tombstone stands until its record comes back', () => {
  // The guard returns before anything is written, so the key stays absent instead of holding an
  // empty map.
  for (const ids of [[], '7', undefined]) addTombstones('nefo-tasks', ids as number[]);
  expect(localStorage.getItem(DELETED_IDS_KEY)).toBeNull();

  localStorage.setItem(DELETED_IDS_KEY, '["damaged"]');
  addTombstones('nefo-tasks', getIds([{ id: 7 }, {}, null, { id: '__proto__' }]), AT);
  expect(localStorage.getItem(DELETED_IDS_KEY)).toBe(
    `{"nefo-tasks":{"7":"${AT}","__proto__":"${AT}"}}`,
  );
  // Parsed maps have no prototype. With an ordinary object, an id such as `constructor` would seem
  // deleted.
  expect(readTombstones()['nefo-tasks']?.constructor).toBeUndefined();

  // The id was noted as the number 7, but object keys are texts, so '7' finds it.
  removeTombstones('nefo-tasks', ['7']);
  expect(Object.keys(readTombstones()['nefo-tasks'] ?? {})).toEqual(['__proto__']);
  removeTombstones('nefo-tasks', ['__proto__']);
  expect(localStorage.getItem(DELETED_IDS_KEY)).toBe('{}');

  const deep = '['.repeat(9000) + ']'.repeat(9000);
  localStorage.setItem(DELETED_IDS_KEY, `{"nefo-cycle":{"1":${deep}}}`);
  for (const id of [7, 8]) addTombstones('nefo-tasks', [id], AT);
  expect(readTombstones()['nefo-tasks']).toEqual({ 7: AT, 8: AT });
});

test('screens see each deletion, and one inside a provider only what it is given', async () => {
  localStorage.setItem(TRASH_KEY, 'damaged');
  const { result, act, rerender } = await renderHook(useDeletionState);
  const before = result.current;
  expect(before).toEqual({ trash: [], deleted: {} });
  // React compares snapshots by identity, so unchanged texts must yield the same object.
  await rerender();
  expect(result.current).toBe(before);
  await act(() => writeTombstones({ 'nefo-tasks': { 7: AT } }));
  expect(result.current.deleted).toEqual({ 'nefo-tasks': { 7: AT } });

  // A provider without `deletion` counts as nothing deleted, although storage still holds the
  // tombstone of record 7.
  const preview = await renderHook(useDeletionState, {
    wrapper: ({ children }) => <DeletionStateContext value={{}}>{children}</DeletionStateContext>,
  });
  expect(preview.result.current.deleted).toEqual({});
});
