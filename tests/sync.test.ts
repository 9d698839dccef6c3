import type { Page } from 'playwright';
import { expect, test } from 'vitest';
import { openApplication, readMailedCode } from './application';
import { NOW } from './moment';

const findTask = (page: Page, text: string) => page.getByRole('checkbox', { name: text });

async function addTask(page: Page, text: string) {
  await page.locator('[data-board-mention=input]').first().fill(text);
  await page.keyboard.press('Enter');
  await findTask(page, text).waitFor();
}

async function openData(page: Page) {
  await page.goto('/?panel=data');
  // The account comes after the first screen.
  await page.getByRole('button', { name: 'Login', exact: true }).waitFor();
}

async function sendForm(page: Page, email: string, name: string) {
  await page.getByLabel('Email').pressSequentially(email);
  await page.getByLabel('Password', { exact: true }).pressSequentially('correct horse');
  await page.getByRole('button', { name, exact: true }).click();
}

test('what one device adds is on the next, and what both add offline is on both', async () => {
  const email = `${crypto.randomUUID()}@x.example`;
  const desk = await (await openApplication()).openWindow();
  await addTask(desk, 'Water the plants');
  await openData(desk);
  await desk.getByRole('button', { name: 'No account?' }).click();
  await sendForm(desk, email, 'Register');
  const code = desk.getByLabel('8-digit email code');
  await code.waitFor();
  await code.fill(await readMailedCode(email));
  await desk.getByRole('button', { name: 'Verify Code' }).click();
  await desk.getByText('Last sync').waitFor();
  await desk.keyboard.press('Escape');

  const phone = await (await openApplication()).openWindow();
  // Two tasks are the same one if they are made in the same millisecond.
  await phone.clock.setFixedTime(NOW.getTime() + 60_000);
  await openData(phone);
  await sendForm(phone, email, 'Login');
  await phone.getByText('Last sync').waitFor();
  await phone.keyboard.press('Escape');
  await findTask(phone, 'Water the plants').waitFor();

  for (const page of [desk, phone]) await page.context().setOffline(true);
  await addTask(desk, 'Call Anna');
  await addTask(phone, 'Buy milk');
  for (const page of [desk, phone]) await page.context().setOffline(false);
  // Both send their task by themselves, and whoever was first has to ask for the other's.
  await syncUntil(desk, 'Buy milk');
  await syncUntil(phone, 'Call Anna');
});

const syncUntil = (page: Page, text: string) =>
  expect
    .poll(async () => {
      await page.getByRole('button', { name: 'Data Synced' }).click();
      return findTask(page, text).isVisible();
    })
    .toBe(true);
