/*
 * Runs the hook in a browser against the page's own localStorage, and checks the reducer and
 * noteOutcome directly with plain states and a stubbed storage. The tests that transfer data sign
 * up a user and send through cloudClient. They play another device by deleting stored texts and
 * pulling again, so that what comes back can only be the account's copy. Where a text must change
 * without counting as the user's change, it is set on localStorage directly instead of through
 * writeText.
 */
import { expect, test } from 'vitest';
import { renderHook } from 'vitest-browser-react';
import { signUp } from '../../../../tests/page/signUp';
import { cloudClient } from '../../services/cloudClient';
import { mendTexts } from '../../storage/mendTexts';
import { writeDefaultText, writeText } from '../../storage/storedText';
import { stampUserChanges } from '../../storage/userChanges';
import type { SyncStatusState } from '../known/syncTypes';
import { noteOutcome } from '../known/unsentChanges';
import { syncStatusReducer, useSyncEngine } from './useSyncEngine';

/**
 * Each call takes the time anew, so task 1 from a later call carries its own updatedAt and not
 * that of the first.
 */
const tasks = (...ids: number[]) =>
  JSON.stringify(ids.map((id) => ({ id, text: `Task ${id}`, updatedAt: new Date() })));

test('what the user changes reaches the account by itself, and nothing else counts as a change', async () => {
  const user = await signUp();
  const stopStamping = stampUserChanges();
  writeText('nefo-tasks', tasks(1));
  const testRef: Parameters<typeof useSyncEngine>[0]['testRef'] = { current: null };
  const { result, act, unmount } = await renderHook(() =>
    useSyncEngine({ supabase: cloudClient, user, isSyncEnabled: true, testRef }),
  );
  // Reads the ref on every call, because a remounted hook puts the handle of its new engine there.
  const getDirtyKeys = () => [...(testRef.current?.dirtyKeysRef.current ?? [])];
  await act(() => result.current.pushLocalToCloudForUser(user?.id ?? ''));
  expect(result.current.lastSync).toBe(localStorage.getItem('nefo-last-sync'));

  // A default is stored without the user having chosen it, so it must not become dirty and reach
  // the account.
  writeDefaultText('nefo-show-reframer', 'true');
  expect(getDirtyKeys()).toEqual([]);
  writeText('nefo-tasks', tasks(1, 2));
  // Another device, whose clock is ahead, has changed it last.
  const ahead = Date.now() + 3_600_000;
  // This replaces all noted times, also that of nefo-tasks, which stays dirty through the engine's
  // own memory. The time lies an hour ahead, so a stamp from this device's clock would look older
  // than the other device's change. The next stamp therefore has to be ahead + 1.
  localStorage.setItem('nefo-sync-meta', JSON.stringify({ 'nefo-show-reframer': ahead }));
  writeText('nefo-show-reframer', 'false');
  expect(getDirtyKeys()).toEqual(['nefo-tasks', 'nefo-show-reframer']);
  const times = JSON.parse(localStorage.getItem('nefo-sync-meta') ?? '');
  expect(times['nefo-show-reframer']).toBe(ahead + 1);

  // Nothing here calls push: the event alone has to make the automatic sync send both keys. The
  // keys may be clean before the turn is over, hence the second wait, for isSyncing.
  window.dispatchEvent(new Event('online'));
  await expect.poll(getDirtyKeys).toEqual([]);
  await expect.poll(() => result.current.isSyncing).toBe(false);
  // Another window would find that all is done.
  expect(await result.current.pull()).toMatchObject({ coalesced: true });

  // Another device of this user's.
  await unmount();
  // The first engine is unmounted before this, so it cannot react to the missing texts. Without
  // the manifest and the cloud's time, the new engine knows nothing of an earlier transfer.
  localStorage.removeItem('nefo-sync-delta-manifest');
  localStorage.removeItem('nefo-sync-remote-updated-at');
  localStorage.removeItem('nefo-tasks');
  localStorage.removeItem('nefo-show-reframer');
  const other = await renderHook(() =>
    useSyncEngine({ supabase: cloudClient, user, isSyncEnabled: true, testRef }),
  );
  await act(() => other.result.current.pull(true));
  expect(JSON.parse(localStorage.getItem('nefo-tasks') ?? '')).toHaveLength(2);
  // Pulled texts are not the user's changes; if they counted, each device would send back what it
  // had just received.
  expect(getDirtyKeys()).toEqual([]);
  stopStamping();
});

test('what a damaged text has lost on one device stays in the account, and comes back', async () => {
  const user = await signUp();
  const stopStamping = stampUserChanges();
  const read = (key: string) => JSON.parse(localStorage.getItem(key) ?? 'null');
  const cycle = { startDate: '2026-09-01', cycleLength: 30 };
  writeText('nefo-tasks', tasks(1, 2, 3));
  writeText('nefo-cycle', JSON.stringify(cycle));
  const { result, act } = await renderHook(() =>
    useSyncEngine({ supabase: cloudClient, user, isSyncEnabled: true }),
  );
  await act(() => result.current.pushLocalToCloudForUser(user?.id ?? ''));
  await act(() => result.current.pull());

  // Five characters less cut into the updatedAt of task 3, so tasks 1 and 2 are still whole. The
  // cycle breaks off inside the name of its second field.
  localStorage.setItem('nefo-tasks', tasks(1, 2, 3).slice(0, -5));
  localStorage.setItem('nefo-cycle', JSON.stringify(cycle).slice(0, -5));
  // This promise never settles, so whatever waits for it does not happen during the test.
  mendTexts(new Promise(() => {}));
  expect(read('nefo-tasks')).toHaveLength(2);
  // A window that was open before hears of each new text.
  const heard = { key: 'nefo-cycle', storageArea: localStorage };
  // Browsers send storage events to other windows only, so the test has to dispatch this one
  // itself.
  window.dispatchEvent(new StorageEvent('storage', heard));
  // The list here is now 1, 2, 4, while the account has 1, 2, 3. The push must not take the
  // missing task 3 for a deletion, and both sides have to end with all four.
  writeText('nefo-tasks', JSON.stringify([...read('nefo-tasks'), ...JSON.parse(tasks(4))]));
  await act(() => result.current.push());
  // The first pass checks this device right after its push. Then its storage is emptied and filled
  // by a pull, so the second pass checks what the account holds.
  for (const _device of ['this', 'another']) {
    expect(
      read('nefo-tasks')
        .map(({ id }: { id: number }) => id)
        .sort(),
    ).toEqual([1, 2, 3, 4]);
    expect(read('nefo-cycle')).toEqual(cycle);
    // Object.keys gives a fixed list, so removing items does not make the loop skip any.
    for (const key of Object.keys(localStorage)) {
      if (key.startsWith('nefo-')) localStorage.removeItem(key);
    }
    await act(() => result.current.pull(true));
  }
  stopStamping();
});

test('what the user decides in one window, no other one asks any more', async () => {
  const user = { id: crypto.randomUUID() };
  const { result, act } = await renderHook(() =>
    useSyncEngine({ supabase: cloudClient, user, isSyncEnabled: true }),
  );
  await act(() =>
    result.current.dispatch({ type: 'SET_PENDING_DECISION', pending: true, reason: 'foreign' }),
  );
  // It was this user's device before.
  writeText(`nefo-sync-state:${user.id}`, '{"decidedAt":1}');
  // The stored decision alone is not enough: with a different owner, isDecided stays false and the
  // question stays open.
  await act(() => writeText('nefo-sync-owner', 'somebody else'));
  expect(result.current.pendingSyncDecision).toBe(true);
  await act(() => writeText('nefo-sync-owner', user.id));
  expect(result.current.pendingSyncDecision).toBe(false);
});

test('the sign of activity shows both directions, and ends with the first that ends', () => {
  const idle = { isSyncing: false, syncActivity: 'idle' } as SyncStatusState;
  const begin = (state: SyncStatusState, direction: 'pull' | 'push' | 'both') =>
    syncStatusReducer(state, { type: 'BEGIN_SYNC', direction });
  const pulling = begin(idle, 'pull');
  expect([pulling, begin(pulling, 'pull'), begin(pulling, 'push')]).toMatchObject([
    { isSyncing: true, syncActivity: 'pull' },
    { syncActivity: 'pull' },
    { syncActivity: 'both' },
  ]);
  expect(syncStatusReducer(begin(pulling, 'push'), { type: 'END_SYNC' })).toEqual(idle);
});

test('a failure is shown from the first one until all is sent, even if the storage is full', () => {
  let state = { failedSince: null } as SyncStatusState;
  let time = 0;
  const host: Parameters<typeof noteOutcome>[0] = {
    storage: {
      // One change noted and nothing noted as sent make nefo-tasks unsent; without such a key
      // noteOutcome would not report the failure. The time of the failure also reads as null, so
      // both calls dispatch one.
      getItem: (key) => (key === 'nefo-sync-meta' ? '{"nefo-tasks":1}' : null),
      setItem() {
        throw new DOMException('Full', 'QuotaExceededError');
      },
      removeItem() {},
      keys: () => [],
      hasRoom: () => false,
    },
    // The two failures get the times 0 and 1, and the reducer has to keep 0.
    now: () => time++,
    dispatch(action) {
      state = syncStatusReducer(state, action);
    },
  };
  noteOutcome(host, { success: false, reason: 'download_error' });
  noteOutcome(host, { success: false, reason: 'download_error' });
  expect(state.failedSince).toBe(new Date(0).toISOString());
  noteOutcome(host, { success: true });
  expect(state.failedSince).toBeNull();
});
