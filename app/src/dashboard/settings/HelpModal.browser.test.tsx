/*
 * Exercises the settings dialog in a real browser, inside a small host that can close and reopen
 * it. Preferences are seeded and checked through localStorage, the answers to update checks come
 * from a replaced fetch, and a fake shell records what would go to the desktop application. Each
 * of these must be in place before the step that reads it, so the tests set them up first and then
 * render or press.
 */
import { useState } from 'react';
import { afterEach, expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import { finger } from '../../../../tests/page/finger';
import { createFakeShell } from '../../bridge/fakeShell';
import { settings } from '../../services/settings';
import { SyncProvider } from '../../sync/SyncProvider';
import { usePreferences } from '../usePreferences';
import HelpModal from './HelpModal';

/**
 * The dialog stays mounted while closed, so a test that closes and reopens it checks that its
 * state starts afresh. A new mount would hide a failure of that.
 */
function Dashboard() {
  const preferences = usePreferences();
  const [isOpen, setOpen] = useState(true);
  return (
    <>
      <button type="button" onClick={() => setOpen(true)}>
        Help
      </button>
      <HelpModal
        isOpen={isOpen}
        {...preferences}
        showReframer
        setShowReframer={() => {}}
        onClose={() => setOpen(false)}
      />
    </>
  );
}

const button = (name: string | RegExp) => page.getByRole('button', { name });
const dialog = page.getByRole('dialog', { name: 'Help & Settings' });
const store = (key: string, value: unknown) => localStorage.setItem(key, JSON.stringify(value));
/**
 * A missing key gives null, because the fallback text is parsed as JSON too.
 */
const stored = (key: string) => JSON.parse(localStorage.getItem(key) ?? 'null');
/**
 * Takes a function rather than a Response, since the body of a Response can be read just once and
 * each request needs a new one.
 */
const publish = (answer: () => Response) => vi.stubGlobal('fetch', async () => answer());

// Removes the replaced fetch and desktop bridge, which would otherwise leak into the next test.
afterEach(() => vi.unstubAllGlobals());

test('a press on a choice shows the others, and the next press chooses one', async () => {
  await page.viewport(1280, 900);
  await render(<Dashboard />, { wrapper: SyncProvider });
  // A closed chooser shows its current choice alone, so the other themes have no button until it
  // is pressed.
  await expect.element(button('Dark')).not.toBeInTheDocument();
  await button('Light').click();
  await button('Dark').click();
  expect(stored('nefo-darkmode-v3')).toBe('dark');
  await expect.element(button('Light')).not.toBeInTheDocument();

  await button('EN').click();
  await button('中文').click();
  await expect.element(page.getByRole('heading', { name: '帮助与设置' })).toBeVisible();
});

// A stored 0.6000001 still marks Normal and reads 0.6x, so the match allows for rounding. 0.5 fits
// no level: no radio is checked, yet the value is shown.
test.each([
  [0.6000001, 'Normal', '0.6x'],
  [0.5, null, '0.5x'],
])('a difficulty of %s marks %s', async (multiplier, marked, text) => {
  store('nefo-xp-multiplier', multiplier);
  await page.viewport(1280, 900);
  await render(<Dashboard />, { wrapper: SyncProvider });
  for (const name of ['Easy', 'Normal', 'Hard']) {
    const radio = page.getByRole('radio', { name }).element() as HTMLInputElement;
    expect(radio.checked).toBe(name === marked);
  }
  await expect.element(page.getByText(text)).toBeVisible();
});

test('the application counts as up to date only after an answer', async () => {
  vi.spyOn(console, 'warn').mockReturnValue();
  publish(() => new Response('', { status: 503 }));
  await render(<Dashboard />, { wrapper: SyncProvider });
  // Loading may pass too quickly for polling to see it, so an observer records each change of the
  // text. It must start before the press. The full list also proves that a 503 never led to the
  // message about being up to date.
  const labels: (string | null)[] = [];
  const update = button('Check for Updates').element();
  new MutationObserver(() => labels.push(update.textContent)).observe(update, {
    characterData: true,
    subtree: true,
  });
  await button('Check for Updates').click();
  await expect.poll(() => labels).toEqual(['Loading...', 'Check for Updates']);

  publish(() => Response.json({ version: '1.9.4' }));
  await button('Check for Updates').click();
  await expect.element(button('App is up to date')).toBeVisible();
  // The good news is temporary: the button returns to its first label without another press.
  await expect.element(button('Check for Updates')).toBeVisible();
});

test('a newer version is shown with its notes, and the next press downloads it once', async () => {
  const shell = createFakeShell();
  vi.stubGlobal('desktopBridge', shell.bridge);
  // The test above takes 1.9.4 as up to date and this one takes 1.10.0 as newer. Plain text order
  // could not give both, as it puts 1.10.0 before 1.9.4.
  publish(() => Response.json({ version: '1.10.0', notes: { zh: '更安静' } }));
  await render(<Dashboard />, { wrapper: SyncProvider });
  await button('Check for Updates').click();
  await expect.element(dialog).toHaveTextContent('Tavrin v1.10.0');
  // The labels are in English here, but the notes exist in Chinese alone, and they are shown all
  // the same.
  await expect.element(page.getByText('更安静')).toBeVisible();

  await button('New version available! (v1.10.0)').click();
  // The forced click skips the wait for a button that can be pressed. It tries a second download
  // while the first is under way, and the single recorded call below shows that it had no effect.
  await button('Loading...').click({ force: true });
  const opened = shell.calls.filter(([channel]) => channel === 'open-external');
  expect(opened).toEqual([['open-external', settings.desktopDownloadUrl]]);

  await button("Got it, let's explore!").click();
  await expect.element(dialog).not.toBeInTheDocument();
  await button('Help').click();
  await expect.element(button('Check for Updates')).toBeVisible();
});

test('a narrow window shows one section, and a swipe shows the next', async () => {
  await page.viewport(390, 800);
  await render(<Dashboard />, { wrapper: SyncProvider });
  // Moves one finger from x = 200 in two equal steps. A negative distance goes left, towards the
  // next section.
  const swipe = async (by: number) => {
    await finger.press(200, 500);
    await finger.move(200 + by / 2, 500);
    await finger.move(200 + by, 500);
    await finger.lift();
  };
  // Finds sections by role, which leaves out hidden ones. More than one match would throw, so each
  // call also checks that a single section is shown.
  const section = () => page.getByRole('region').element().getAttribute('aria-label');
  // 40 pixels are too few for a swipe, so the first section stays.
  await swipe(-40);
  expect(section()).toBe('Time');
  await swipe(-90);
  expect(section()).toBe('Info');
  await swipe(-90);
  // The swipe before this one reached the last section. This one has nowhere to go and must not
  // wrap round.
  await swipe(-90);
  expect(section()).toBe('Mind');
  await swipe(90);
  expect(section()).toBe('Info');

  await userEvent.keyboard('{Escape}');
  await expect.element(dialog).not.toBeInTheDocument();
  await button('Help').click();
  expect(section()).toBe('Time');
});

test('the desktop application opens its own window for the integrations', async () => {
  const shell = createFakeShell();
  vi.stubGlobal('desktopBridge', shell.bridge);
  await render(<Dashboard />, { wrapper: SyncProvider });
  await button('Configure MCP / API').click();
  // With a bridge present, the request goes to the shell and the settings dialog closes.
  expect(shell.calls).toContainEqual(['settings:open', { tab: 'mcp' }]);
  await expect.element(dialog).not.toBeInTheDocument();
});
