import type { Frame, Page } from 'playwright';
import { expect, test } from 'vitest';
import { playOutside } from '../dev/playOutside';
import { openApplication } from './application';

test('the application’s pages can look up the title of a link, other pages cannot', async () => {
  const { openWindow } = await openApplication();
  const page = await openWindow('/icon48.png');
  const question = new URL('/api/link-metadata?url=https://a.example/tea-time', page.url()).href;
  const ask = (from: Page | Frame) =>
    from.evaluate(async (address) => (await fetch(address)).json(), question);
  expect(await ask(page)).toMatchObject({ metadata: { title: 'tea time (a.example)' } });

  await page.evaluate(() => {
    const frame = Object.assign(document.createElement('iframe'), { srcdoc: '<p>Evil</p>' });
    frame.sandbox.add('allow-scripts');
    document.body.append(frame);
  });
  await page.frameLocator('iframe').getByText('Evil').waitFor();
  const [, strange] = page.frames();
  expect(strange && (await ask(strange))).toEqual({ error: 'unknown_page' });
});

test('a pasted link shows its title in every window, or the reason why it has none', async () => {
  const { openWindow } = await openApplication({
    permissions: ['clipboard-read', 'clipboard-write'],
  });
  const page = await openWindow('/icon48.png');
  await playOutside(page.context());
  await page.goto('/board');
  const other = await openWindow('/board');
  await page.bringToFront();
  await page.getByText('Drag or paste to play instantly').waitFor();
  for (const path of ['tea-time', 'busy']) {
    await page.evaluate(
      (link) => navigator.clipboard.writeText(link),
      `https://me:secret@a.example/${path}#part`,
    );
    await page.keyboard.press('Control+v');
  }
  await page.getByRole('link', { name: 'tea time (a.example)' }).waitFor();
  await other.getByRole('link', { name: 'tea time (a.example)' }).waitFor();

  const card = page.getByRole('article').filter({ has: page.locator('[href*=busy]') });
  await card.hover();
  await card.getByRole('button', { name: 'More' }).click();
  await page.getByRole('menuitem', { name: 'Update link' }).click();
  await page.getByRole('menuitem', { name: 'Too many requests' }).waitFor();
});
