/*
 * Tests the shortcut settings in a real browser, inside the dialog that surrounds them, with real
 * key presses. The tests press the buttons of a row, then check the shown keys and what was stored
 * or sent. In-app shortcuts are checked in localStorage. System-wide ones need a fake desktop
 * shell, which has to be in place before the settings are rendered.
 */
import { useState } from 'react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import { createFakeShell } from '../../../bridge/fakeShell';
import { DEFAULT_SHORTCUTS } from '../../../records/appShortcuts';
import { Dialog } from '../../../ui/Dialog';
import { keepWriting } from '../../../writing/keepWriting';
import { usePreferences } from '../../usePreferences';
import { ShortcutSettings } from './ShortcutSettings';

// Called once, before any test renders. One test below types on in a field behind the dialog.
keepWriting();
const close = vi.fn();

/**
 * The preferences come from the real hook, so changes made in a test really reach the storage.
 */
function Settings({ isOpen = true, onClose = close as () => void }) {
  return (
    <Dialog isOpen={isOpen} onClose={onClose} aria-label="Settings" className="md:max-w-4xl">
      <ShortcutSettings {...usePreferences()} />
    </Dialog>
  );
}

/**
 * A task field with the dialog over it, for the test that interrupts a sentence to record a
 * shortcut.
 */
function Page() {
  const [isOpen, setOpen] = useState(false);
  return (
    <>
      <textarea className="composer-field" aria-label="New task" />
      <button type="button" onClick={() => setOpen(true)}>
        Help
      </button>
      <Settings isOpen={isOpen} onClose={() => setOpen(false)} />
    </>
  );
}

const row = (name: string) => page.getByRole('listitem').filter({ hasText: name });
/**
 * The name of the keys button starts with the row's title, which tells it apart from the buttons
 * for clearing and restoring.
 */
const keys = (name: string) => row(name).getByRole('button', { name: `${name} ` });
/**
 * Before anything is stored this gives an empty object, so a check fails with a clear difference
 * and not with a parse error.
 */
const stored = () => JSON.parse(localStorage.getItem('nefo-shortcuts-v4') ?? '{}');

// The mock is shared by the tests, so its calls must be cleared. The width matters too: the
// settings are hidden below the md breakpoint.
beforeEach(async () => {
  close.mockClear();
  await page.viewport(1280, 1000);
});
// A desktopBridge left behind would turn the following tests into desktop ones.
afterEach(() => vi.unstubAllGlobals());

/**
 * The rows are in a collapsed section, so it must be opened before they can be pressed.
 */
async function open() {
  await render(<Settings />);
  await page.getByText('Custom Shortcuts').click();
}

test('any key can become a shortcut, even Escape in a dialog', async () => {
  await open();
  await keys('Next Tag').click();
  await userEvent.keyboard('{Shift>}{Tab}{/Shift}');
  await expect.element(keys('Next Tag')).toHaveTextContent('Shift + Tab');
  // Shift + Tab is the default of the previous tag. The whole record is compared, and two actions
  // may hold the same keys.
  expect(stored().nextBoardTab).toEqual(DEFAULT_SHORTCUTS.prevBoardTab);

  // Started by keyboard: the Enter that starts the recording must not be recorded.
  await userEvent.keyboard('{Enter}{Escape}');
  await expect.element(keys('Next Tag')).toHaveTextContent('Escape');
  // The first Escape was recorded, so it must not reach the dialog. The second comes after the
  // recording and closes it as usual.
  expect(close).not.toHaveBeenCalled();
  await userEvent.keyboard('{Escape}');
  expect(close).toHaveBeenCalledOnce();
});

// Two ways to end a recording. A key gives the new label 'K', while a press elsewhere records
// nothing and leaves the default 'Tab'.
test.each<[string, string, () => Promise<unknown>]>([
  ['after the key', 'K', () => userEvent.keyboard('k')],
  ['after a press beside it', 'Tab', () => page.getByText('Click a shortcut').click()],
])('who records a shortcut in mid-sentence goes on there %s', async (_when, label, end) => {
  await render(<Page />);
  const task = page.getByRole('textbox', { name: 'New task' });
  await task.fill('Buy milk');
  await page.getByRole('button', { name: 'Help' }).click();
  await page.getByText('Custom Shortcuts').click();
  await keys('Next Tag').click();
  await end();
  await expect.element(keys('Next Tag')).toHaveTextContent(label);
  // Nothing puts the focus back by hand or closes the dialog, yet the words must land at the end
  // of the task.
  await userEvent.keyboard(' and bread');
  await expect.element(task).toHaveValue('Buy milk and bread');
  expect(stored().nextBoardTab.label).toBe(label);
});

test('a shortcut can be cleared, and restored alone or with all others', async () => {
  await open();
  await row('Quick Capture').getByRole('button', { name: 'Clear shortcut' }).click();
  // A cleared shortcut is stored with a null code. It is not removed.
  expect(stored().focusBrainDump).toEqual({ code: null, label: 'None' });
  await row('Solo Task Toggle').getByRole('button', { name: 'Clear shortcut' }).click();
  await row('Quick Capture').getByRole('button', { name: 'Default B' }).click();
  await expect.element(keys('Quick Capture')).toHaveTextContent('B');
  // Restoring one row must leave the other cleared. The button for all then brings that one back
  // too.
  await expect.element(keys('Solo Task Toggle')).toHaveTextContent('None');
  await page.getByRole('button', { name: 'Restore Defaults' }).click();
  expect(stored()).toEqual(DEFAULT_SHORTCUTS);
});

test('a system-wide shortcut needs a modifier key', async () => {
  const shell = createFakeShell();
  vi.stubGlobal('desktopBridge', shell.bridge);
  // The shell records calls on other channels as well, so just the changes of shortcuts are
  // counted.
  const sent = () => shell.calls.filter(([channel]) => channel === 'settings:update-shortcut');
  await open();
  // System-wide shortcuts do the same in the desktop application, so this row is left out.
  await expect.element(row('Play/Pause Timer')).not.toBeInTheDocument();

  await keys('Next Tag').click();
  await keys('Calendar').click();
  // Starting the system-wide row has ended the recording of this one, so it keeps its keys.
  await expect.element(keys('Next Tag')).toHaveTextContent('Tab');
  // A lone letter is refused but the recording goes on, which is why the Escape after it counts as
  // cancelling.
  await userEvent.keyboard('k');
  await expect.element(row('Calendar')).toHaveTextContent('Use at least one modifier key');
  await userEvent.keyboard('{Escape}');
  await expect.element(row('Calendar')).toHaveTextContent('Recording cancelled.');
  expect(sent()).toEqual([]);
  expect(close).not.toHaveBeenCalled();

  await keys('Calendar').click();
  // The recorded key belongs to this row, and the other row is still recording.
  await keys('Next Tag').click();
  // Two presses in a row: Control+Shift+K goes to Calendar and ends its recording, then N goes to
  // Next Tag.
  await userEvent.keyboard('{Control>}{Shift>}k{/Shift}{/Control}n');
  await expect.element(keys('Calendar')).toHaveTextContent('CommandOrControl+Shift+K');
  await expect.element(row('Calendar')).toHaveTextContent('Shortcut updated.');
  await expect.element(keys('Next Tag')).toHaveTextContent('N');
  const change = { id: 'calendarShortcut', shortcut: 'CommandOrControl+Shift+K', language: 'en' };
  // Exactly one change was sent in the whole test, so the refused and the cancelled attempts never
  // reached the shell.
  expect(sent()).toEqual([['settings:update-shortcut', change]]);
});

test.each([
  ['a refusal', () => ({ success: false, message: 'Already assigned to "Board".' }), 'Already'],
  [
    'no answer',
    () => {
      // Stands for a shell that fails to answer. The settings then show a message of their own.
      throw new Error('gone');
    },
    'Failed to update desktop shortcut.',
  ],
])('after %s a system-wide shortcut stays, with a message', async (_case, answer, message) => {
  const shell = createFakeShell({ 'settings:update-shortcut': answer as never });
  vi.stubGlobal('desktopBridge', shell.bridge);
  await open();
  await row('Calendar').getByRole('button', { name: 'Clear shortcut' }).click();
  await expect.element(row('Calendar')).toHaveTextContent(message);
  // The old keys stay, because the shell did not confirm the change.
  await expect.element(keys('Calendar')).toHaveTextContent('Alt+C');
});

test('the search finds shortcuts by name and by key', async () => {
  vi.stubGlobal('desktopBridge', createFakeShell().bridge);
  await open();
  const search = page.getByPlaceholder('Search shortcuts...');
  // The spaces and capitals check that the search ignores both.
  await search.fill(' TAB ');
  // This is the hint of the system-wide group, which stays visible without rows. The two in-app
  // rows below are found by their keys, as 'tab' is not in their titles.
  await expect.element(page.getByText('No matching shortcuts')).toBeVisible();
  const rows = page.getByRole('listitem').elements();
  expect(rows.map((row) => row.querySelector('p')?.textContent)).toEqual([
    'Previous Tag',
    'Next Tag',
  ]);
  await search.fill('nothing');
  await expect.element(page.getByRole('listitem')).not.toBeInTheDocument();
});
