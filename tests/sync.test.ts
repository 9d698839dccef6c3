import type { Page } from 'playwright';
import { expect, test } from 'vitest';
import { openApplication } from './application';
import { NOW } from './moment';
import { register, signIn } from './signIn';

const findTask = (page: Page, text: string) => page.getByRole('checkbox', { name: text });

async function addTask(page: Page, text: string) {
  await page.locator('[data-board-mention=input]').first().fill(text);
  await page.keyboard.press('Enter');
  await findTask(page, text).waitFor();
}

test('tasks reach the other device, also what both devices add and change offline', async () => {
  const email = `${crypto.randomUUID()}@x.example`;
  const desk = await (await openApplication()).openWindow();
  await addTask(desk, 'Water the plants');
  await register(desk, email);
  await desk.waitForFunction(() => localStorage.getItem('nefo-last-sync'));

  const phone = await (await openApplication()).openWindow();
  // Tasks that are made in the same millisecond count as one, so the phone's clock is ahead.
  await phone.clock.setFixedTime(NOW.getTime() + 60_000);
  await signIn(phone, email);
  await findTask(phone, 'Water the plants').waitFor();

  for (const page of [desk, phone]) await page.context().setOffline(true);
  await addTask(desk, 'Call Anna');
  await addTask(phone, 'Buy milk');
  // One device changes the words of a task while the other one ticks it.
  await desk.getByRole('button', { name: 'Water the plants' }).press('Enter');
  await desk.getByRole('button', { name: 'Edit task' }).press('Enter');
  await desk.getByRole('textbox', { name: 'Edit task' }).pressSequentially(' twice');
  await desk.keyboard.press('Enter');
  await findTask(phone, 'Water the plants').click();
  for (const page of [desk, phone]) await page.context().setOffline(false);
  // Both devices send their task by themselves. The first to send must then fetch the other's.
  await syncUntil(desk, 'Buy milk');
  await syncUntil(phone, 'Call Anna');
  for (const page of [desk, phone]) {
    await page.getByRole('checkbox', { name: 'Water the plants twice', checked: true }).waitFor();
  }
});

const syncUntil = (page: Page, text: string) =>
  expect
    .poll(async () => {
      await page.getByRole('button', { name: /Data Synced|Sync Error/ }).click();
      return findTask(page, text).isVisible();
    })
    .toBe(true);
