import { expect, test } from 'vitest';
import { openApplication } from './application';

test('starts', async () => {
  const { openWindow } = await openApplication({ records: { 'nefo-muted': true } });
  const page = await openWindow();
  expect(await page.getByRole('heading').textContent()).toBe('Tavrin');
  expect(await page.evaluate(() => localStorage.getItem('nefo-muted'))).toBe('true');
});
