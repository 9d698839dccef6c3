/*
 * Checks when the update prompt appears, using a fake `fetch` that serves the published version
 * record. `publish` sets the next answers, and `comeBack` moves the clock and sends the focus
 * event that makes the prompt look again. Other tests cover unusable answers, the layer below an
 * open dialog, and the desktop application with a fake shell.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import { createFakeShell } from '../../bridge/fakeShell';
import { settings } from '../../services/settings';
import { Dialog } from '../../ui/Dialog';
import ReloadPrompt from './ReloadPrompt';

const NOTES = { zh: '更安静', en: 'Calmer\nand quicker' };
const published = vi.fn<typeof fetch>();
const publish = (record: unknown) =>
  published.mockImplementation(async () => Response.json(record));

const prompt = page.getByRole('dialog', { name: /^New version available!/ });
const comeBack = (afterMs: number) => {
  vi.setSystemTime(Date.now() + afterMs);
  window.dispatchEvent(new Event('focus'));
};

beforeEach(() => {
  // Clears the counted calls but keeps the last implementation, so each test publishes its own
  // answer before rendering.
  published.mockClear();
  vi.stubGlobal('fetch', published);
});
afterEach(() => vi.unstubAllGlobals());

test('each newer version is offered once', async () => {
  publish({ version: '1.10.0', notes: NOTES });
  await render(<ReloadPrompt />);
  await expect
    .element(prompt)
    .toHaveTextContent('New version available! v1.10.0Calmer and quicker');
  await page.getByRole('button', { name: 'Dismiss' }).click();
  await expect.element(prompt).not.toBeInTheDocument();

  // Ten returns, one second apart, stay too close to the first request to cause another. The next
  // one, about 70 seconds after it, does.
  for (let press = 0; press < 10; press += 1) comeBack(1000);
  expect(published).toHaveBeenCalledTimes(1);
  comeBack(60_000);
  await expect.poll(() => published.mock.calls.length).toBe(2);
  // Waits for the second answer. Otherwise the check below could pass merely because nothing had
  // arrived yet.
  await published.mock.results[1]?.value;
  await expect.element(prompt).not.toBeInTheDocument();

  publish({ version: '1.10.1' });
  comeBack(60_001);
  await expect.element(prompt).toHaveTextContent('v1.10.1New improvements available.');
});

// Some cases hold 9.9.9 in the wrong shape. It would count as newer, so they fail if the prompt
// reads it without checking the record.
test.each([
  ['the running version', () => publish({ version: '1.9.4' })],
  ['a record without a version', () => publish({ notes: 'New' })],
  ['an answer that is no record', () => publish(null)],
  ['a list', () => publish([{ version: '9.9.9' }])],
  ['an invalid version', () => publish({ version: ['9.9.9', { a: 1 }], notes: [7] })],
  [
    'an error page',
    () => published.mockImplementation(async () => new Response('', { status: 500 })),
  ],
  ['no network', () => published.mockRejectedValue(new TypeError('Failed to fetch'))],
])('%s offers nothing', async (_answer, answer) => {
  vi.spyOn(console, 'warn').mockReturnValue();
  answer();
  await render(<ReloadPrompt />);
  await expect.poll(() => published.mock.settledResults.length).toBe(1);
  // Leaves a frame for a wrong prompt to render before its absence is checked.
  await new Promise(requestAnimationFrame);
  await expect.element(prompt).not.toBeInTheDocument();
});

test('an open dialog covers the offer, which cannot be used meanwhile', async () => {
  publish({ version: '2.0.0' });
  const withDialog = (isOpen: boolean) => (
    <>
      <ReloadPrompt />
      <Dialog isOpen={isOpen} onClose={() => {}} />
    </>
  );
  const screen = await render(withDialog(false));
  await expect.element(prompt).toBeVisible();
  const card = prompt.element();
  await screen.rerender(withDialog(true));
  // The z-index is read from the parent of the `aria-modal` element, as that is the dialog's
  // layer.
  const dialog = document.querySelector('[aria-modal]')?.parentElement as Element;
  const layerOf = (element: Element) => Number(getComputedStyle(element).zIndex);
  expect(layerOf(card)).toBeLessThan(layerOf(dialog));
  await expect.poll(() => card.closest('[inert]')).not.toBeNull();
});

test('the desktop application asks the public site, and opens the download', async () => {
  const shell = createFakeShell();
  vi.stubGlobal('desktopBridge', shell.bridge);
  publish({ version: '2.0.0' });
  await render(<ReloadPrompt />);
  await page.getByRole('button', { name: 'Download' }).click();
  expect(published.mock.calls[0]?.[0]).toBe(
    `${settings.publicOrigin}/version.json?t=${Date.now()}`,
  );
  expect(shell.calls).toEqual([['open-external', settings.desktopDownloadUrl]]);
  await expect.element(prompt).not.toBeInTheDocument();
  // Downloading also stores the version as dismissed, just as the other button would, so it is not
  // offered again.
  expect(localStorage.getItem('tavrin_dismissed_version')).toBe('2.0.0');
});
