/*
 * Checks from inside a real browser what the pages refuse: inline code, and being framed. Refusals
 * arrive in `faults`, which each check empties, so that the second one counts only the refusals of
 * frames.
 */
import { expect, test } from 'vitest';
import { openApplication } from './application';

test('scripts that are injected do not run, and other sites can embed only single modules', async () => {
  const { openWindow, faults } = await openApplication();
  const page = await openWindow();
  await page.evaluate(() => {
    const script = Object.assign(document.createElement('script'), { textContent: 'isBroken = 1' });
    document.body.append(script);
    document.body.insertAdjacentHTML('beforeend', '<img alt="" src="" onerror="isBroken = 1">');
  });
  // One fault for the script element and one for the `onerror` attribute.
  await expect.poll(() => faults.splice(0)).toEqual(Array(2).fill(expect.stringMatching('inline')));
  expect(await page.evaluate(() => 'isBroken' in window)).toBe(false);

  const site = await openWindow('/icon48.png');
  await site.evaluate(() => {
    for (const src of ['/embed/clock', '/embed/settings']) {
      document.body.append(Object.assign(document.createElement('iframe'), { src }));
    }
  });
  // The first frame, the clock, must show a button. The single fault that follows therefore
  // belongs to the settings.
  await site.frameLocator('iframe').first().getByRole('button').first().waitFor();
  await expect.poll(() => faults.splice(0)).toEqual([expect.stringMatching('frame-ancestors')]);
});
