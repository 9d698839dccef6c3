/*
 * Renders the whole application as a touch tablet with Safari and checks that the page has the
 * class for lighter effects and no button for zen mode.
 */
import { expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import { App } from '../../App';
import { SyncProvider } from '../../sync/SyncProvider';

test('a tablet with Safari gets lighter effects, and no zen mode', async () => {
  await page.viewport(1024, 768);
  // Mocked before the render, because the hook reads the navigator once, when its state is
  // created.
  vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue('(iPad) AppleWebKit/605 Safari/604');
  vi.spyOn(navigator, 'maxTouchPoints', 'get').mockReturnValue(5);
  await render(<App />, { wrapper: SyncProvider });
  await expect.element(page.getByRole('button', { name: 'Mute' })).toBeVisible();
  expect(page.getByRole('button', { name: 'Zen Mode' }).elements()).toEqual([]);
  expect(document.querySelector('.is-tablet-safari-reduced-effects')).not.toBeNull();
});
