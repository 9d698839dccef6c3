/*
 * Tests how the key manager remembers a new key and when it forgets it. Each test gets its own
 * manager from `signIn`, with a fake client whose session, events and answers the test controls.
 * Since the backend's answers to "status" carry no token here, a token in such a result can only
 * come from the manager's memory.
 */
import { expect, test, vi } from 'vitest';
import { CLOUD_BOARD_ITEMS_API_URL } from './cloudApi';
import { createCloudTaskApi } from './createCloudTaskApi';

type Session = { user: { id: string } } | null;

function signIn(id: string) {
  let session: Session = { user: { id } };
  let hear = (_event: string, _session: Session) => {};
  // Answers with a new key unless a test says otherwise. `key` is defined further down, which
  // works because it is read only when called.
  const rpc = vi.fn(async (): Promise<{ data: unknown; error: unknown }> => key);
  const manage = createCloudTaskApi({
    auth: {
      getSession: async () => ({ data: { session } }),
      onAuthStateChange: (listener) => {
        hear = listener;
      },
    },
    rpc,
  });
  const change = (event: string, next: Session) => {
    // Set before the listener is told, so that `getSession` already agrees with the event.
    session = next;
    hear(event, next);
  };
  return { manage, rpc, change };
}

const createdAt = '2026-09-18T08:24:00Z';
const answer = (data: object) => ({ data: { enabled: true, createdAt, ...data }, error: null });
const key = answer({ token: 'tavrin_1' });

test('a new key can be shown again until there is another one or the user signs out', async () => {
  const { manage, rpc, change } = signIn('ada');
  expect(await manage('rotate')).toEqual({
    success: true,
    enabled: true,
    createdAt,
    token: 'tavrin_1',
    mcpUrl: `${location.origin}/mcp`,
    url: `${location.origin}/api/v1/tasks`,
  });
  expect(CLOUD_BOARD_ITEMS_API_URL).toBe(`${location.origin}/api/v1/board-items`);
  // This answer has no token but the same `createdAt`, so it describes the remembered key.
  rpc.mockResolvedValue(answer({}));
  expect(await manage('status')).toHaveProperty('token', 'tavrin_1');

  // Another `createdAt` means that the key was replaced elsewhere, so the remembered token no
  // longer fits.
  rpc.mockResolvedValueOnce(answer({ createdAt: '2026-09-19T08:24:00Z' }));
  expect(await manage('status')).not.toHaveProperty('token');

  rpc.mockResolvedValueOnce(key);
  await manage('reveal');
  // The user changes without a SIGNED_OUT event, and the different id alone must clear the key.
  change('SIGNED_IN', { user: { id: 'ben' } });
  expect(await manage('status')).not.toHaveProperty('token');
});

test('a key that arrives after its user has signed out is never shown', async () => {
  const { manage, rpc, change } = signIn('ada');
  // Signs out while the request is under way. The manager notices that its count of sign-outs has
  // changed and drops the answer.
  rpc.mockImplementationOnce(async () => {
    change('SIGNED_OUT', null);
    return key;
  });
  expect(await manage('rotate')).toEqual({ success: false, error: 'sign_in_required' });
  expect(await manage('status')).toEqual({ success: false, error: 'sign_in_required' });
  // Even the same user gets no token after signing in again, as the late one was never remembered.
  change('SIGNED_IN', { user: { id: 'ada' } });
  rpc.mockResolvedValue(answer({}));
  expect(await manage('status')).not.toHaveProperty('token');
});

test('failures are returned, and unknown actions are not sent', async () => {
  const { manage, rpc } = signIn('ada');
  expect(await manage('delete' as 'revoke')).toEqual({ success: false, error: 'invalid_action' });
  expect(rpc).not.toHaveBeenCalled();
  rpc.mockResolvedValueOnce({ data: null, error: new Error('down') });
  expect(await manage('status')).toEqual({ success: false, error: 'api_unavailable' });
  // Here the request succeeds and the refusal is inside the data, so its own error code is passed
  // on.
  rpc.mockResolvedValueOnce(answer({ error: 'key_not_recoverable' }));
  expect(await manage('reveal')).toMatchObject({ success: false, error: 'key_not_recoverable' });
});

test('the desktop application can call the same function', async () => {
  expect(window.tavrinManageCloudTaskApi).toBeUndefined();
  // Must come before `signIn`, because the function is put on `window` only if the bridge exists
  // at creation.
  vi.stubGlobal('desktopBridge', {});
  const { manage } = signIn('ada');
  expect(window.tavrinManageCloudTaskApi).toBe(manage);
  delete window.tavrinManageCloudTaskApi;
  vi.unstubAllGlobals();
});
