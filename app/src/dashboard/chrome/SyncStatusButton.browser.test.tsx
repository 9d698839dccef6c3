import { expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import { useDataSync } from '../../sync/useSync';
import { SyncStatusButton } from './SyncStatusButton';

vi.mock('../../sync/useSync', { spy: true });

test.each([
  ['Sync Error', { error: {}, isSyncing: true }, false],
  ['No room left', { error: { message: 'No room left' } }, true],
  ['Syncing Data...', { isSyncing: true }, false],
  ['Data Synced', {}, true],
])('%s', async (name, state, canSync) => {
  const syncNow = vi.fn();
  const synced = { isSyncEnabled: true, isSyncing: false, error: null, syncNow };
  vi.mocked(useDataSync).mockReturnValue({ ...synced, ...state });
  await render(<SyncStatusButton />);
  const button = page.getByRole('button', { name });
  (button.element() as HTMLElement).click();
  expect(syncNow.mock.calls).toEqual(canSync ? [[{ notify: true }]] : []);
});

test('without an account there is no sync to tell of', async () => {
  vi.mocked(useDataSync).mockRestore();
  await render(<SyncStatusButton />);
  expect(page.getByRole('button').elements()).toEqual([]);
});
