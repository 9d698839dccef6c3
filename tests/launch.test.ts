/*
 * Checks what a page can do before, or without, its external scripts. The first test aborts every
 * request for a script, so theme and address can only come from the HTML itself. The second
 * answers scripts with 404, expects a usable message, then lets the scripts through and reloads.
 */
import { expect, test } from 'vitest';
import { findAccessibilityFaults } from './accessibility';
import { openApplication } from './application';
import { isLoaded } from './page/isLoaded';

test('the page gets its theme and its address before the application’s code loads', async () => {
  const { openWindow } = await openApplication();
  const page = await openWindow('/icon48.png');
  await page.route('**/*.js', (route) => route.abort());

  for (const [stored, colorScheme, theme] of [
    ['"dark"', 'light', 'dark'],
    ['"auto"', 'dark', 'dark'],
    ['"auto"', 'light', ''],
    ['no JSON', 'dark', ''],
  ] as const) {
    // The window is already at the application's origin, even while it shows only an icon, so it
    // can write the storage that the next navigation reads.
    await page.evaluate((text) => localStorage.setItem('nefo-darkmode-v3', text), stored);
    await page.emulateMedia({ colorScheme });
    await page.goto('/');
    const shown = (await page.locator('html.dark').count()) ? 'dark' : '';
    // Stored value and color scheme are compared too, so that a failure names its case.
    expect({ stored, colorScheme, theme: shown }).toEqual({ stored, colorScheme, theme });
  }

  await page.goto('/embed/clock?theme=dark');
  expect(await page.locator('html').getAttribute('class')).toBe('dark');

  // Only the start page passes such an address on to the password page, with query and fragment
  // intact; a board keeps its own address.
  const fromOldMail = '?from=mail#access_token=x&type=recovery';
  await page.goto(`/${fromOldMail}`);
  expect(page.url()).toContain(`/reset-password${fromOldMail}`);
  await page.goto(`/board/7${fromOldMail}`);
  expect(page.url()).toContain(`/board/7${fromOldMail}`);
});

test.each(['/', '/board'])(
  'if the first script of %s is missing, the page says so and offers to reload',
  async (path) => {
    const { openWindow } = await openApplication();
    const page = await openWindow('/icon48.png');
    await page.route('**/assets/*.js', (route) => route.fulfill({ status: 404 }));
    await page.goto(path);
    const reload = page.getByRole('button', { name: 'Reload' });
    await reload.waitFor();
    expect(await findAccessibilityFaults(page)).toEqual([]);

    await page.unroute('**/assets/*.js');
    await reload.click();
    await page.waitForFunction(isLoaded);
  },
);
