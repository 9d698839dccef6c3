import type { Page } from 'playwright';
import { expect, test } from 'vitest';
import { openApplication, readMail } from './application';

const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name });

const EMAIL = 'mails@x.example';

test('the links in mails lead to the account, and to the choice of a new password', async () => {
  const { openWindow } = await openApplication();
  const page = await openWindow('/login');
  await button(page, 'No account? Register').click();
  await page.getByRole('textbox', { name: 'Email' }).fill(EMAIL);
  await page.getByLabel('Password', { exact: true }).fill('correct horse');
  await button(page, 'Register').click();
  await page.getByRole('textbox', { name: '8-digit email code' }).waitFor();

  const { link } = await readMail(EMAIL);
  await page.goto(link);
  await page.getByText(EMAIL).waitFor();
  expect(page.url()).not.toContain('token');
  await button(page, 'Close').click();
  expect(new URL(page.url()).pathname).toBe('/');

  const other = await (await openApplication()).openWindow(link);
  await other.getByText('Code expired, please try again').waitFor();
  await other.getByRole('textbox', { name: 'Email' }).fill(EMAIL);
  await button(other, 'Forgot password?').click();
  await other.getByText('Password reset email sent').waitFor();
  await other.goto((await readMail(EMAIL)).link);
  await other.getByLabel('New password', { exact: true }).fill('battery staple');
  await other.getByLabel('Repeat the new password').fill('battery staple');
  await button(other, 'Save password').click();
  await button(other, 'Back to Tavrin').click();
  await other.getByText(EMAIL).waitFor();
});
