import { mkdtempSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { openDesktop } from './openDesktop';

test('the main window hides, comes back, and stands at the next start where it was left', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'tavrin-'));
  const today = await openDesktop({ folder });
  const window = await today.window('index.html');
  const composer = window.page.locator('[data-board-mention=input]');
  await composer.fill('Buy milk');
  await composer.press('Enter');

  await window.close();
  expect(today.windows()).toMatchObject([{ visible: false }]);
  today.activate();
  expect(today.windows()).toMatchObject([{ visible: true, focused: true }]);

  window.minimize();
  expect(today.windows()).toMatchObject([{ visible: false }]);
  await expect(openDesktop({ folder })).rejects.toThrow('runs already');
  await expect.poll(today.windows).toMatchObject([{ visible: true, focused: true }]);

  const place = { x: 200, y: 60, width: 1000, height: 700 };
  window.setBounds(place);
  await today.quit();

  const tomorrow = await openDesktop({ folder });
  const again = await tomorrow.window('index.html');
  expect(again.bounds).toEqual(place);
  await again.page.getByText('Buy milk').waitFor();
});
