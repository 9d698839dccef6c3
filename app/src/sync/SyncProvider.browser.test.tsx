/*
 * Runs the real provider with a freshly signed-up account and follows one screen from its first
 * render without a user to a finished sync. The same screen then switches sync off, has it
 * switched on again through storage, and syncs after a pause. A second test checks that the hooks
 * refuse to work outside their providers.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { render, renderHook } from 'vitest-browser-react';
import { signUp } from '../../../tests/page/signUp';
import { cloudClient } from '../services/cloudClient';
import { writeText } from '../storage/storedText';
import { SyncProvider } from './SyncProvider';
import { useDataSync, useSync } from './useSync';

// Ends just this browser's session, so that the next test doesn't start signed in.
afterEach(() => cloudClient.auth.signOut({ scope: 'local' }));

const answer = vi.fn();

/**
 * The sync button hands its click event to syncNow, as a careless caller might, so the tests also
 * cover that an event isn't taken for options.
 */
function Screen() {
  const { user, isSyncEnabled, lastSync, toggleSyncEnabled, syncNow } = useSync();
  return (
    <>
      <input aria-label="Thought" />
      <p>{user?.email ?? 'Nobody'}</p>
      <p>{lastSync ? 'In step' : 'Alone'}</p>
      <button type="button" aria-pressed={isSyncEnabled} onClick={toggleSyncEnabled}>
        Switch
      </button>
      <button type="button" onClick={async (event) => answer(await syncNow(event))}>
        Sync
      </button>
    </>
  );
}

const sync = page.getByRole('button', { name: 'Sync' });
const toggle = page.getByRole('button', { name: 'Switch' });

test('a screen goes on as it is while account and sync arrive, and then has both', async () => {
  const user = await signUp();
  // Written before the render, so the first sync already finds a task on this device.
  writeText('nefo-tasks', '[{"id":1,"text":"Water the plants"}]');
  await render(<Screen />, { wrapper: SyncProvider });
  await expect.element(page.getByText('Nobody')).toBeVisible();
  // Half-typed text lives in the input alone. It would be lost if the arrival of account and sync
  // mounted the screen anew.
  await page.getByLabelText('Thought').fill('Half a th');
  await expect.element(page.getByText(user?.email ?? '-')).toBeVisible();
  await expect.element(page.getByLabelText('Thought')).toHaveValue('Half a th');
  await expect.element(page.getByText('In step')).toBeVisible();
  await sync.click();
  await expect.poll(() => answer.mock.lastCall).toEqual([true]);

  await toggle.click();
  expect(localStorage.getItem('nefo-sync-enabled')).toBe('false');
  await sync.click();
  await expect.poll(() => answer.mock.lastCall).toEqual([false]);
  // As another window does.
  writeText('nefo-sync-enabled', 'true');
  // The button wasn't used this time, so the new state can only have come through the storage
  // listener.
  await expect.element(toggle).toHaveAttribute('aria-pressed', 'true');

  // As after an import: the next sync then begins like one at the start of the page, and ends the pause.
  writeText('nefo-sync-paused', 'true');
  await sync.click();
  await expect.poll(() => answer.mock.lastCall).toEqual([true]);
  expect(localStorage.getItem('nefo-sync-paused')).toBeNull();
});

test('without a provider there is no account', async () => {
  // React reports errors thrown while rendering to the console, and here they are expected.
  const log = vi.spyOn(console, 'error').mockReturnValue();
  await expect(renderHook(useSync)).rejects.toThrow('useSync must be used within a SyncProvider');
  await expect(renderHook(useDataSync)).rejects.toThrow(
    'useDataSync must be used within a DataSyncProvider',
  );
  log.mockRestore();
});
