/*
 * Takes a page through registration or sign-in by way of the visible forms. `register` and
 * `signIn` return once the account dialog has appeared and been closed, while `enter` stops right
 * after sending the form. All accounts get the same password, so an email is enough to sign in on
 * another page.
 */
import type { Page } from 'playwright';
import { readMail } from './application';

/** Creates an account through the pages, as a user does. */
export async function register(page: Page, email: string) {
  await page.goto('/login');
  await page.getByRole('button', { name: 'No account? Register' }).click();
  await sendForm(page, email, 'Register');
  const code = page.getByRole('textbox', { name: '8-digit email code' });
  // The mail is read only after the page asks for the code, when the form has been dealt with.
  await code.waitFor();
  await code.fill((await readMail(email)).code);
  await page.getByRole('button', { name: 'Verify Code' }).click();
  await closeAccount(page);
}

export async function signIn(page: Page, email: string) {
  await enter(page, email);
  await closeAccount(page);
}

/** Signs in and leaves open whatever the page shows next. */
export async function enter(page: Page, email: string) {
  await page.goto('/login');
  await sendForm(page, email, 'Login');
}

async function sendForm(page: Page, email: string, name: string) {
  await page.getByRole('textbox', { name: 'Email' }).pressSequentially(email);
  await page.getByLabel('Password', { exact: true }).pressSequentially('correct horse');
  // Without `exact`, "Register" would also match "No account? Register".
  await page.getByRole('button', { name, exact: true }).click();
}

async function closeAccount(page: Page) {
  await page.getByRole('switch', { name: 'Auto-Sync' }).waitFor();
  await page.getByRole('dialog').getByRole('button', { name: 'Close' }).click();
}
