import { expect, test } from 'vitest';
import { openApplication } from './application';
import { fillStorage } from './page/fillStorage';

const TEA = { id: 1, type: 'text', content: 'Tea', createdAt: '2026-09-17T08:00:00.000Z' };
const TYPED = ' for everybody who comes on Friday';

test('drafts on the board are kept when their window closes, until they are sent', async () => {
  const { openWindow } = await openApplication({ records: { 'nefo-pasteboard': [TEA] } });
  const closed = await openWindow('/board');
  await closed.getByRole('button', { name: 'Add a thought' }).click();
  await closed.keyboard.type('With mi');
  await closed.getByRole('textbox', { name: /^Enter to send/ }).fill('Buy le');
  await closed.reload();
  await closed.getByText('Buy le').waitFor();
  await closed.close({ runBeforeUnload: true });
  await expect.poll(() => closed.isClosed()).toBe(true);

  const page = await openWindow('/board');
  const composer = page.getByRole('textbox', { name: /^Enter to send/ });
  await expect.poll(() => composer.innerText()).toContain('Buy le');
  await composer.click();
  await page.keyboard.type('mons');
  await page.keyboard.press('Enter');
  const card = page.getByRole('article').filter({ hasText: 'Tea' });
  await page.getByRole('article').filter({ hasText: 'Buy lemons' }).waitFor();
  await card.getByRole('button', { name: 'Add a thought' }).click();
  await page.keyboard.type('lk');
  await page.keyboard.press('Control+Enter');
  await card.getByText('With milk').waitFor();

  const last = await openWindow('/board');
  await last.getByText('With milk').waitFor();
  expect(await last.getByRole('textbox', { name: /^Enter to send/ }).innerText()).not.toContain(
    'B',
  );
});

test('a window asks before it closes if its changes no longer fit into the storage', async () => {
  const { openWindow } = await openApplication({ records: { 'nefo-pasteboard': [TEA] } });
  const page = await openWindow('/board');
  await page.getByText('Tea', { exact: true }).dblclick();
  await page.getByRole('textbox', { name: 'Content details' }).waitFor();
  await page.evaluate(fillStorage);
  await page.keyboard.type(TYPED);

  const question = page.waitForEvent('dialog');
  await page.close({ runBeforeUnload: true });
  const dialog = await question;
  expect(dialog.type()).toBe('beforeunload');
  await dialog.dismiss();
  await page.getByText(`Tea${TYPED}`).waitFor();
});
