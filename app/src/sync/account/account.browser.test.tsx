/*
 * Plays whole visits through the real provider, forms and cloud client, with codes read from a
 * mailbox that the test server offers. The helpers build on each other: `register` leaves the page
 * at the code form, and `enterCode` goes on from there until the user is signed in. The tests
 * share the page's address, its storage and the client's session, so each one gets a fresh mail
 * address and the session is ended afterwards.
 */
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import { cloudClient } from '../../services/cloudClient';
import { AuthCard } from './AuthCard';
import { AuthProvider } from './AuthProvider';
import { useAuth } from './useAuth';

/**
 * Kept before any test runs, because one of them moves the page to the reset path.
 */
const address = location.href;
let email = '';

beforeEach(() => {
  email = `${crypto.randomUUID()}@x.example`;
});
afterEach(async () => {
  vi.restoreAllMocks();
  history.replaceState(null, '', address);
  // The client outlives the rendered components, so without this the next test would start signed
  // in.
  await cloudClient.auth.signOut({ scope: 'local' });
});

/** The parts of the panel that these tests need. */
function Account() {
  const { user, step, handleLogout } = useAuth();
  if (step !== 'active') return <AuthCard />;
  return (
    <button type="button" onClick={handleLogout}>
      Log out {user?.email}
    </button>
  );
}

const open = () =>
  render(
    <AuthProvider>
      <Account />
    </AuthProvider>,
  );
const field = (name: string) => page.getByRole('textbox', { name });
const password = (label = 'Password') => page.getByLabelText(label, { exact: true });
const press = (name: string | RegExp) => page.getByRole('button', { name }).click();

async function readCode(): Promise<string> {
  const mails: { to: string; code: string }[] = await (await fetch('/outside/mails')).json();
  // The newest mail counts, since an address may have been sent several codes.
  return mails.findLast(({ to }) => to === email)?.code ?? '';
}

async function register() {
  await press('No account? Register');
  await field('Email').fill(email);
  await password().fill('correct horse');
  await press('Register');
  // Waiting for the focus also waits until the registration has been answered and the code form
  // has opened.
  await expect.element(field('8-digit email code')).toHaveFocus();
}

async function enterCode() {
  // Types a code such as 12345678 as "12 3456-78", so each sign-in also checks that blanks and
  // hyphens are removed.
  const [, start, middle, end] = (await readCode()).match(/(..)(....)(..)/) ?? [];
  await field('8-digit email code').fill(`${start} ${middle}-${end}`);
  await press('Verify Code');
  await expect.element(page.getByRole('button', { name: `Log out ${email}` })).toBeVisible();
}

test('an account is opened with a code from a mail, and the next start still knows it', async () => {
  const today = await open();
  await register();
  await enterCode();
  await today.unmount();

  // A new mount stands for the next start: the provider has to find the session that the client
  // kept.
  await open();
  await press(`Log out ${email}`);
  await field('Email').fill(email);
  await password().fill('wrong horse');
  await userEvent.keyboard('{Enter}');
  await expect.element(page.getByRole('alert')).toHaveTextContent('Invalid email or password');
  await press('Use OTP');
  await press('Send Code');
  // Two digits are expected because the wait starts at 60 seconds and has hardly begun.
  await expect.element(page.getByRole('button', { name: /^Resend Code \(\d\ds\)/ })).toBeDisabled();
  // Meanwhile, another window has chosen to stay signed in, which this form doesn't show.
  localStorage.setItem('nefo-remember-me', 'true');
  // Submitting stores this form's own choice before the code is checked, which overrides the value
  // set above. The session therefore stays out of local storage.
  await enterCode();
  expect(localStorage.getItem('tavrin-session')).toBeNull();
});

test('an account whose address is not confirmed yet gets another code, and a confirmed one is not registered again', async () => {
  await open();
  await register();
  await press('Back');
  await press('Already have an account? Login');
  // Switching between registration and sign-in clears the password but keeps the address, so only
  // the password is filled in again.
  await password().fill('correct horse');
  await press('Login');
  // This button appears only with the error about an unconfirmed address, so finding it also
  // proves that the sign-in was refused for that reason.
  await press('Resend Code');
  await enterCode();
  await press(/^Log out/);

  await press('No account? Register');
  await field('Email').fill(email);
  await password().fill('correct horse');
  await press('Register');
  await expect.element(page.getByRole('alert')).toHaveTextContent('already registered');
});

test('this tab stays signed in when another one signs out, and can sign out without a connection', async () => {
  await open();
  await register();
  await enterCode();
  const hear = vi.fn();
  cloudClient.auth.onAuthStateChange(hear);
  const otherTab = new BroadcastChannel('tavrin-session');
  // Imitates the message that another tab's client sends on this channel when it signs out.
  otherTab.postMessage({ event: 'SIGNED_OUT', session: null });
  await expect.poll(() => hear.mock.calls).toContainEqual(['SIGNED_OUT', null]);
  // Forgets the other tab's event, so the check below can only be met by this tab's own sign-out.
  hear.mockClear();

  localStorage.setItem('nefo-vault-salt', 'x');
  // The real function is taken before the spy replaces it, so requests other than the sign-out
  // still go through.
  const { fetch } = window;
  vi.spyOn(window, 'fetch').mockImplementation(async (input, init) => {
    if (String(input).includes('/logout')) throw new TypeError('Failed to fetch');
    return fetch(input, init);
  });
  vi.spyOn(console, 'warn').mockReturnValue();
  await press(/^Log out/);
  await expect.element(field('Email')).toHaveValue('');
  await expect.poll(() => hear.mock.calls).toContainEqual(['SIGNED_OUT', null]);
  expect((await cloudClient.auth.getSession()).data.session).toBeNull();
  expect(localStorage.getItem('nefo-vault-salt')).toBeNull();
});

test('the link in a reset mail leads to the choice of a new password', async () => {
  const first = await open();
  await register();
  await enterCode();
  await first.unmount();
  // The address has to change before the provider mounts, because it chooses the step when it
  // first sees the user.
  history.replaceState(null, '', '/reset-password');
  await open();
  await password('New password').fill('battery staple');
  await password('Repeat the new password').fill('battery stable');
  await press('Save password');
  await expect.element(page.getByRole('alert')).toHaveTextContent('The two passwords differ');
  await password('Repeat the new password').fill('battery staple');
  await press('Save password');
  await press('Back to Tavrin');

  const tell = vi.fn();
  const hear = ({ detail }: WindowEventMap['nefo-sync-toast']) => tell(detail?.kind);
  window.addEventListener('nefo-sync-toast', hear);
  onTestFinished(() => window.removeEventListener('nefo-sync-toast', hear));
  await press(/^Log out/);
  await field('Email').fill(email);
  await password().fill('battery staple');
  // On the reset path, signing in would open the form for a new password again instead of the
  // account.
  history.replaceState(null, '', address);
  await press('Login');
  await expect.element(page.getByRole('button', { name: /^Log out/ })).toBeVisible();
  // Logging out by the button was expected by the provider, so no message about it was sent.
  expect(tell).not.toHaveBeenCalled();
  // As when another device has ended all sessions of the account.
  await cloudClient.auth.signOut({ scope: 'local' });
  // Calling the client directly bypasses the provider's `handleLogout`, so the lost session comes
  // unexpected and is told exactly once.
  await expect.poll(() => tell.mock.calls).toEqual([['signed_out']]);
});
