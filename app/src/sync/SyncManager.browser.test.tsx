/*
 * Renders the panel with made-up account and sync contexts, so that no engine or backend takes
 * part in the sync. Each test picks a state, works the panel as a user would and checks which
 * commands were called or what can be seen. The cases go from the decision about older data
 * through the signed-in account to signing in, working offline and having no backend.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import { AuthContext, type AuthContextValue } from './account/useAuth';
import { SyncManager } from './SyncManager';
import { DataSyncContext, type DataSyncContextValue } from './useSync';

const button = (name: string) => page.getByRole('button', { name });
/**
 * A locator looks for its element on each use, so it can be made before anything is rendered.
 */
const toggle = page.getByRole('switch', { name: 'Auto-Sync' });

/**
 * The step counts as much as the user: 'active' with a user leads to the account, 'login' without
 * one to the form.
 */
const mia = { step: 'active', user: { id: 'me', email: 'mia@x.example' } };
const nobody = { step: 'login', user: null };

/** Renders the panel with this account and this state of its sync. */
async function open(auth: object, dataSync: object = {}) {
  // By default all goes well: the decision gives undefined, which the card takes as done, and
  // sendUnsent gives true, so signing out needs no dialog. Tests get the mocks back to count calls
  // or change the answers.
  const actions = {
    resolveSyncDecision: vi.fn(async (_choice: string): Promise<unknown> => undefined),
    clearLocalSyncData: vi.fn(async () => {}),
    toggleSyncEnabled: vi.fn(),
    sendUnsent: vi.fn(async () => true),
    handleLogout: vi.fn(async () => {}),
  };
  // Spread first, so that a test's own state replaces these values.
  const idle = { isSyncEnabled: true, isSyncing: false, syncActivity: 'idle', lastSync: null };
  await render(
    <AuthContext value={{ authMode: 'password', ...auth } as unknown as AuthContextValue}>
      <DataSyncContext
        value={{ ...idle, ...actions, ...dataSync } as unknown as DataSyncContextValue}
      >
        <SyncManager />
      </DataSyncContext>
    </AuthContext>,
  );
  return actions;
}

/**
 * Changes just what the property says and fires no event, so it has to come before the panel is
 * rendered.
 */
const goOffline = () => vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false);
/**
 * Registered at the start of a test, so the spies are also undone when an expectation fails.
 */
const restore = () => onTestFinished(() => void vi.restoreAllMocks());

test('data that was here before the account is merged at once, but replaced only when confirmed', async () => {
  const { resolveSyncDecision } = await open(mia, { pendingSyncDecision: true });
  await button('Merge Data').click();
  expect(resolveSyncDecision.mock.calls).toEqual([['merge']]);

  // Leaves a mark for a list that was not sent, which makes the dialog add its warning.
  localStorage.setItem('nefo-sync-meta', '{"nefo-tasks":1}');
  await button('Use Cloud Only').click();
  await expect.element(page.getByText(/never reached the cloud/)).toBeVisible();
  await button('Cancel').click();
  // The one call is still the merge from above; opening and cancelling the dialog decided nothing.
  expect(resolveSyncDecision).toHaveBeenCalledOnce();
  await button('Use Cloud Only').click();
  await button('Confirm').click();
  expect(resolveSyncDecision).toHaveBeenLastCalledWith('overwrite_local');
});

test('a decision that fails is told, and can be taken again', async () => {
  restore();
  vi.spyOn(console, 'warn').mockReturnValue();
  const hear = vi.fn();
  window.addEventListener('nefo-sync-toast', hear);
  onTestFinished(() => window.removeEventListener('nefo-sync-toast', hear));
  const { resolveSyncDecision } = await open(mia, { pendingSyncDecision: true });
  // A refusal doesn't throw, so the card has to send the event itself.
  resolveSyncDecision.mockResolvedValueOnce({ success: false, reason: 'busy' });
  await button('Merge Data').click();
  await expect.poll(() => hear.mock.calls[0]?.[0].detail).toEqual({ kind: 'error' });
  // If the engine throws, it has told the user itself.
  resolveSyncDecision.mockRejectedValueOnce(new Error('offline'));
  // This click meets the rejection and the next one the default answer. Each click waits for the
  // button to be enabled again, so three calls also prove that a failed decision frees it. The
  // event was heard once, for the refusal.
  await button('Merge Data').click();
  await button('Merge Data').click();
  await expect.poll(() => resolveSyncDecision.mock.calls.length).toBe(3);
  expect(hear).toHaveBeenCalledOnce();
});

test('the data of another account is never merged, and the question stays without a connection', async () => {
  restore();
  goOffline();
  // SyncManager turns the reason 'foreign' into isForeign on the card.
  await open(mia, { pendingSyncDecision: true, pendingSyncDecisionReason: 'foreign' });
  await expect.element(button('Merge Data')).toBeDisabled();
  await expect.element(page.getByText(/^Merge disabled for safety/)).toBeVisible();
  await expect.element(button('Use Cloud Only')).toBeEnabled();
});

test('the account shows its last sync, and has a switch for it', async () => {
  // 90 seconds are one and a half minutes, and are shown as one whole minute.
  const lastSync = new Date(Date.now() - 90_000).toISOString();
  const { toggleSyncEnabled } = await open(mia, { lastSync });
  await expect.element(page.getByText('mia@x.example')).toBeVisible();
  await expect.element(page.getByText('Last sync: 1m ago')).toBeVisible();
  await toggle.click();
  expect(toggleSyncEnabled).toHaveBeenCalledOnce();
});

test('signing out with changes that cannot be sent asks whether to wait for them', async () => {
  const { sendUnsent, handleLogout } = await open(mia);
  // Holds for every click until it is set to true again further down.
  sendUnsent.mockResolvedValue(false);
  await button('Logout').click();
  await button('Wait').click();
  // Waiting just closes the dialog, and the user stays signed in.
  expect(handleLogout).not.toHaveBeenCalled();
  await button('Logout').click();
  await button('Sign out all the same').click();
  expect(handleLogout).toHaveBeenCalledOnce();
  sendUnsent.mockResolvedValue(true);
  await button('Logout').click();
  // Now that all can be sent, the second sign-out follows without a dialog. It comes after an
  // awaited send, hence the polling.
  await expect.poll(() => handleLogout.mock.calls.length).toBe(2);
});

// The last column tells whether the switch is disabled, which follows isSyncing and not
// isSyncEnabled. The fourth row has a lastSync that must stay hidden because sync is off; the
// others have none to show.
test.each([
  ['Uploading', { isSyncing: true, syncActivity: 'push' }, true],
  ['Downloading', { isSyncing: true, syncActivity: 'pull' }, true],
  ['Syncing', { isSyncing: true, syncActivity: 'both' }, true],
  ['Cloud Sync Disabled', { isSyncEnabled: false, lastSync: '2026-01-01' }, false],
])('%s', async (text, state, isBusy) => {
  await open(mia, state);
  await expect.element(page.getByText(text, { exact: true })).toBeVisible();
  expect((toggle.element() as HTMLInputElement).disabled).toBe(isBusy);
  expect(page.getByText(/^Last sync/).elements()).toEqual([]);
});

test('without a session there is a form to sign in, and this device is cleared only when confirmed', async () => {
  const { clearLocalSyncData } = await open(nobody);
  await expect.element(page.getByRole('textbox', { name: 'Email' })).toBeVisible();
  await button('Clear Local Data').click();
  expect(clearLocalSyncData).not.toHaveBeenCalled();
  await button('Confirm').click();
  expect(clearLocalSyncData).toHaveBeenCalledOnce();
});

// The last column lists the buttons that remain. Offline, the message replaces only the sync card,
// so signing out is still possible. Without a backend, SyncManager returns before it looks at the
// account, and no button is left.
test.each([
  ['You are offline.', goOffline, ['Logout']],
  ['Cloud sync is not configured.', () => vi.stubGlobal('__TAVRIN_EMBED_PREVIEW__', true), []],
])('%s', async (text, prepare, buttons) => {
  restore();
  onTestFinished(() => void vi.unstubAllGlobals());
  // Runs after both cleanups are registered and before the panel reads the connection or the
  // global.
  prepare();
  await open(mia);
  await expect.element(page.getByRole('status')).toHaveTextContent(text);
  const shown = page.getByRole('button').elements();
  expect(shown.map((element) => element.getAttribute('aria-label'))).toEqual(buttons);
  expect(toggle.elements()).toEqual([]);
});
