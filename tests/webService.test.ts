import type { Frame, Page } from 'playwright';
import { expect, test } from 'vitest';
import { openApplication } from './application';

test('a page learns what is behind a link, and a page of strangers does not', async () => {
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
