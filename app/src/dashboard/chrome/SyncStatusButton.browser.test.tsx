/*
 * Feeds the button made-up sync states and checks its name and what a press does. Only the last
 * test runs the real hook.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import { SyncProvider } from '../../sync/SyncProvider';
import { useSync } from '../../sync/useSync';
import { SyncStatusButton } from './SyncStatusButton';

// Keeps the real hook but lets each test replace its result.
vi.mock('../../sync/useSync', { spy: true });

// The first row has both flags set: the error decides the name, yet the running sync still
// disables the button.
test.each([
  ['Sync Error', { hasFailed: true, isSyncing: true }, false],
  ['Sync Error', { hasFailed: true }, true],
  ['Syncing Data...', { isSyncing: true }, false],
  ['Data Synced', {}, true],
])('%s', async (name, state, canSync) => {
  const syncNow = vi.fn();
  const synced = { user: {}, isSyncEnabled: true, isSyncing: false, syncNow };
  vi.mocked(useSync).mockReturnValue({ ...synced, ...state } as never);
  await render(<SyncStatusButton onDecide={() => {}} />);
  const button = page.getByRole('button', { name });
  // A native click returns at once and does nothing on a disabled button, whereas the page's own
  // click would wait for it to become enabled.
  (button.element() as HTMLElement).click();
  expect(syncNow.mock.calls).toEqual(canSync ? [[{ notify: true }]] : []);
});

test('nothing is called synced while there is no connection', async () => {
  const connection = vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false);
  // Runs even if the test fails, so the later tests see the real connection again.
  onTestFinished(() => connection.mockRestore());
  vi.mocked(useSync).mockReturnValue({ user: {}, isSyncEnabled: true } as never);
  await render(<SyncStatusButton onDecide={() => {}} />);
  await expect.element(page.getByRole('button', { name: /^You are offline/ })).toBeVisible();
});

test('if the sync waits for a decision, the button opens it', async () => {
  const state = { user: {}, isSyncEnabled: true, pendingSyncDecision: true };
  vi.mocked(useSync).mockReturnValue(state as never);
  const onDecide = vi.fn();
  await render(<SyncStatusButton onDecide={onDecide} />);
  await page.getByRole('button', { name: 'Existing Data Detected' }).click();
  expect(onDecide).toHaveBeenCalledOnce();
});

test('there is no button without an account', async () => {
  // Brings back the real hook, which now reads from the provider in the wrapper.
  vi.mocked(useSync).mockRestore();
  await render(<SyncStatusButton onDecide={() => {}} />, { wrapper: SyncProvider });
  expect(page.getByRole('button').elements()).toEqual([]);
});
