/*
 * Tests in a browser page when a backend counts as configured, how the client without one answers,
 * where a session is stored, and how times and refused tokens are handled. The last two tests sign
 * up through the page's client and sign out locally at their end, so that no session is left for
 * later tests.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { signUp } from '../../../tests/page/signUp';
import type { DesktopBridge } from '../bridge/desktopBridge';
import {
  cloudClient,
  createLocalOnlyClient,
  getAuthRedirectUrl,
  rememberMeAuthStorage,
} from './cloudClient';
import { hasBackend } from './hasBackend';
import { settings } from './settings';

afterEach(() => {
  window.__TAVRIN_EMBED_PREVIEW__ = undefined;
  window.desktopBridge = undefined;
  vi.useRealTimers();
});

test.each([
  ['https://backend.example', 'key', true],
  ['http://127.0.0.1:8000/backend', 'key', true],
  ['http://backend.example', 'key', false],
  ['http://localhost:1@backend.example', 'key', false],
  ['ftp://backend.example', 'key', false],
  ['backend', 'key', false],
  [undefined, 'key', false],
  ['https://backend.example', ' ', false],
])('with the address %s and the key "%s" there is a backend: %s', (backendUrl, backendKey, is) => {
  expect(hasBackend({ backendUrl, backendKey })).toBe(is);
  window.__TAVRIN_EMBED_PREVIEW__ = true;
  expect(hasBackend({ backendUrl, backendKey })).toBe(false);
});

test('without a backend each call returns a matching error, and nobody is signed in', async () => {
  expect(cloudClient.localOnly).toBeUndefined();
  const client = createLocalOnlyClient();
  const refusal = { data: null, error: expect.objectContaining({ code: 'cloud_not_configured' }) };
  expect((await client.auth.getSession()).data.session).toBeNull();
  expect(await client.auth.updateUser({ password: 'correct horse' })).toEqual(refusal);
  expect(await client.rpc('check_sync')).toEqual(refusal);
  expect(await client.auth.signOut()).toEqual({ error: null });
  // Unlike `rpc`, `from` throws at once instead of returning an error, hence the wrapping
  // function.
  expect(() => client.storage.from('images')).toThrow('Cloud sync is not configured');
});

test('a session is only kept beyond its tab if the user wishes, and signing out ends both', () => {
  rememberMeAuthStorage.setItem('session', 'of this tab');
  // Switches the storage area after the first write, so the next read looks in `localStorage` and
  // misses the copy in `sessionStorage`. The removal must then clear both.
  localStorage.setItem('nefo-remember-me', 'true');
  expect(rememberMeAuthStorage.getItem('session')).toBeNull();
  rememberMeAuthStorage.setItem('session', 'of this browser');
  rememberMeAuthStorage.removeItem('session');
  expect([localStorage.getItem('session'), sessionStorage.getItem('session')]).toEqual([
    null,
    null,
  ]);
});

test('links in e-mails open a page of the web site', () => {
  expect(getAuthRedirectUrl('/login')).toBe(`${location.origin}/login`);
  window.desktopBridge = {} as DesktopBridge;
  expect(getAuthRedirectUrl('/reset-password')).toBe(`${settings.publicOrigin}/reset-password`);
});

test.each([-3, 3])(
  'a device clock that is %i hours off does not change how long a session lasts',
  async (hours) => {
    // Only `Date` is faked, so timers that requests depend on keep running.
    vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + hours * 3_600_000 });
    await signUp();
    const { data } = await cloudClient.auth.getSession();
    // A precision of -2 allows a difference below 50 seconds: enough for a slow request, but far
    // less than the three hours of clock error.
    expect(data.session?.expires_at).toBeCloseTo(Date.now() / 1000 + 3600, -2);
    await cloudClient.auth.signOut({ scope: 'local' });
  },
);

test('after a refused token, a new one is fetched and the request repeated', async () => {
  await signUp();
  const { data } = await cloudClient.auth.getSession();
  const session = { ...data.session, access_token: 'ended' };
  // Replaces only the access token. The refresh token stays valid, so the refused call can fetch a
  // new session and succeed on its second try.
  sessionStorage.setItem('tavrin-session', JSON.stringify(session));
  expect((await cloudClient.rpc('get_image_usage')).data).toBe(0);
  await cloudClient.auth.signOut({ scope: 'local' });
});
