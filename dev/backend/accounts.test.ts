/*
 * Checks accounts from the client's side: sign-up, codes, passwords, renewal of sessions and the
 * link that resets a password. One backend serves all tests, so users and mails of one test are
 * still there in the next, and each test has addresses of its own. Codes and links come from the
 * newest recorded mail, which therefore has to be read before another is sent. Some requests go
 * straight to the handler, where the client library cannot renew a token or follow a redirect.
 */
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { startBackend } from './startBackend';

let backend: Awaited<ReturnType<typeof startBackend>>;
beforeAll(async () => {
  backend = await startBackend();
});
afterAll(() => backend.close());

/**
 * Empty texts stand in while no mail exists, so a test fails at its own expectation and not on
 * `undefined`.
 */
const lastMail = () => backend.mails.at(-1) ?? { to: '', code: '', link: '' };

test('a user signs in with the code from the first e-mail, and later with the password or a new code', async () => {
  const { auth } = backend.connect();
  const account = { email: 'Mia@x.example', password: 'correct horse' };
  // Asks through a new client that has no session, as a visitor would before signing in.
  const isUnverified = async () =>
    (await backend.connect().rpc('is_user_unverified', { p_email: account.email })).data;
  expect(await isUnverified()).toBe(false);
  expect((await auth.signUp(account)).data.session).toBeNull();
  expect(await isUnverified()).toBe(true);
  expect((await auth.signInWithPassword(account)).error?.code).toBe('email_not_confirmed');

  // This mail's code takes the place of the one from the sign-up, as an address has one valid code
  // at a time.
  await auth.resend({ type: 'signup', email: account.email });
  const { to, code } = lastMail();
  expect([to, code]).toEqual(['mia@x.example', expect.stringMatching(/^\d{8}$/)]);
  const verify = (token: string, type: 'signup' | 'email') =>
    auth.verifyOtp({ email: account.email, token, type });
  // Picks a guess that differs from the real code even if that happens to be 12345678.
  const wrong = code === '12345678' ? '87654321' : '12345678';
  // A wrong guess does not use up the code, so the right one still works next. After that success
  // the same code is refused.
  expect((await verify(wrong, 'signup')).error?.code).toBe('otp_expired');
  expect((await verify(code, 'signup')).data.user?.email).toBe('mia@x.example');
  expect((await verify(code, 'signup')).error?.code).toBe('otp_expired');
  expect(await isUnverified()).toBe(false);

  const guess = { ...account, password: 'wrong horse' };
  expect((await auth.signInWithPassword(guess)).error?.code).toBe('invalid_credentials');
  expect((await auth.signInWithPassword(account)).error).toBeNull();
  const options = { shouldCreateUser: false };
  await auth.signInWithOtp({ email: account.email, options });
  // Type `email` works for this code as `signup` did before, since the backend tells just
  // `recovery` apart.
  expect((await verify(lastMail().code, 'email')).error).toBeNull();
  expect((await auth.signInWithOtp({ email: 'no@x.example', options })).error).not.toBeNull();
});

test('a session renews its token, ends with the sign-out, and a forged token is refused', async () => {
  const client = await backend.signIn('session@x.example');
  const ask = async () => (await client.rpc('get_sync_info')).status;
  const { data } = await client.auth.getSession();
  const { access_token = '', refresh_token = '' } = data.session ?? {};
  expect(await ask()).toBe(200);

  // One second more than the 3600 that an access token lasts. Without fake timers this moves the
  // date alone, and it stays moved for what follows.
  vi.setSystemTime(Date.now() + 3_601_000);
  // Sends the old token by hand, as the client would replace it first.
  const late = await fetchInfo(access_token);
  expect([late.status, await late.json()]).toEqual([
    401,
    expect.objectContaining({ message: 'JWT expired' }),
  ]);
  // The client library renews the session by itself.
  expect(await ask()).toBe(200);
  // The renewal just above was the first use of the old refresh token. 11 seconds later it is past
  // the 10 in which it may be used again.
  vi.setSystemTime(Date.now() + 11_000);
  const copy = backend.connect().auth;
  expect((await copy.refreshSession({ refresh_token })).error?.code).toBe(
    'refresh_token_already_used',
  );

  // Changes the user id in the claims but keeps the old signature, which no longer fits them.
  const [head, claims, signature] = access_token.split('.');
  const forged = atob(claims ?? '').replace(/"sub":"./, '"sub":"0');
  expect((await fetchInfo([head, btoa(forged), signature].join('.'))).status).toBe(401);

  const renewed = (await client.auth.getSession()).data.session?.refresh_token ?? '';
  await client.auth.signOut();
  // This token was never used, so the refusal comes from the session that the sign-out deleted.
  expect((await copy.refreshSession({ refresh_token: renewed })).error?.code).toBe(
    'refresh_token_not_found',
  );
});

test('the link in an e-mail opens the page with a session that may set a new password', async () => {
  const { auth } = await backend.signIn('reset@x.example');
  const redirectTo = 'http://tavrin.example/reset-password';
  await auth.resetPasswordForEmail('reset@x.example', { redirectTo });
  const { link } = lastMail();
  // Returns the address that the link redirects to, without opening it. It is called twice, as the
  // second visit must fail.
  const follow = async () =>
    new URL((await backend.handler(new Request(link))).headers.get('location') ?? '');
  const back = await follow();
  // The session arrives behind the `#`, which `slice(1)` cuts off before the rest is read like a
  // query.
  const said = Object.fromEntries(new URLSearchParams(back.hash.slice(1)));
  expect([back.origin + back.pathname, said.type]).toEqual([redirectTo, 'recovery']);

  const { access_token = '', refresh_token = '' } = said;
  // A client without a session plays the opened page, which knows nothing but what the address
  // told it.
  const page = backend.connect().auth;
  await page.setSession({ access_token, refresh_token });
  expect((await page.updateUser({ password: 'short' })).error?.code).toBe('weak_password');
  expect((await page.updateUser({ password: 'battery staple' })).error).toBeNull();
  const signIn = (password: string) =>
    auth.signInWithPassword({ email: 'reset@x.example', password });
  expect((await signIn('correct horse')).error).not.toBeNull();
  expect((await signIn('battery staple')).error).toBeNull();
  // The first visit used up the code, so the same link now brings an error in place of a session.
  expect((await follow()).hash).toContain('error_code=otp_expired');
});

/**
 * Calls the handler directly, so the host name is never looked up. The body stays empty, which the
 * backend reads as no arguments.
 */
function fetchInfo(token: string) {
  const headers = { authorization: `Bearer ${token}` };
  const address = 'http://backend.example/rest/v1/rpc/get_sync_info';
  return backend.handler(new Request(address, { method: 'POST', headers }));
}
