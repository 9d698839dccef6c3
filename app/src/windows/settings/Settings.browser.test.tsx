/*
 * Checks the settings page as a user sees it, from clicks and keys to the requests that reach a
 * fake shell. `openSettings` installs the bridge and renders the page; the tests then steer it
 * through answers and through `push`, which plays messages from the desktop application. The last
 * test calls `getCurrentLanguage` alone, without a page.
 */
import { expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import { createFakeShell } from '../../bridge/fakeShell';
import type { Requests, SettingsState } from '../../bridge/requests';
import { DEFAULT_SHORTCUTS } from '../../records/appShortcuts';
import { Settings } from './Settings';
import { getCurrentLanguage } from './settingsCopy';

/**
 * The global shortcut and `focusBrainDump` share the title "Brain Dump" and appear as one row with
 * a choice of scope. "Solo Mode" has the label "None", so it stands for an action without keys.
 */
const STATE: SettingsState = {
  language: 'en',
  preferences: { launchAtLogin: true, openAsHiddenOnLogin: true },
  shortcuts: [
    {
      id: 'quickCaptureShortcut',
      title: 'Brain Dump',
      description: '',
      accelerator: 'Alt+B',
      problem: 'Another app has it.',
      label: '⌥B',
      defaultAccelerator: 'Alt+B',
      defaultLabel: '⌥B',
    },
  ],
  appShortcuts: (['focusBrainDump', 'toggleSoloMode'] as const).map((id) => ({
    id,
    title: id === 'focusBrainDump' ? 'Brain Dump' : 'Solo Mode',
    description: '',
    shortcut: {},
    label: id === 'focusBrainDump' ? 'B' : 'None',
    defaultShortcut: DEFAULT_SHORTCUTS[id],
    defaultLabel: DEFAULT_SHORTCUTS[id].label,
  })),
};

/**
 * Also returns `unmount`, so that a test can close the page and open it again with the same
 * browser storage.
 */
async function openSettings(answers: Partial<Requests> = {}) {
  const shell = createFakeShell(answers);
  vi.stubGlobal('desktopBridge', shell.bridge);
  const { unmount } = await render(<Settings />);
  return { ...shell, unmount };
}

const tab = (name: string) => page.getByRole('tab', { name });
const option = (name: string) => page.getByRole('switch', { name });
/**
 * Rows are found by their text, so a name must occur in one row only.
 */
const row = (name: string) => page.getByRole('listitem').filter({ hasText: name });
const keys = (name: string) => row(name).getByRole('button', { name: `${name} ` });

test('a switch always shows the setting that the desktop application has stored', async () => {
  const { push, calls } = await openSettings({
    'settings:get-state': () => ({ success: true, ...STATE }),
    'settings:update-preferences': () => ({ success: false, error: 'not_saved', ...STATE }),
  });
  await expect.element(option('Launch Hidden')).toBeChecked();
  await page.getByText('Start Tavrin automatically after you sign in.').click();
  await expect.element(page.getByRole('alert')).toHaveTextContent('Update failed.');
  // The refusal carries the old state, so the switch must show on again although the user turned
  // it off.
  await expect.element(option('Launch at Login')).toBeChecked();
  // Only the changed preference is sent, together with the language for the answer's texts.
  const change = { launchAtLogin: false, language: 'en' };
  expect(calls).toContainEqual(['settings:update-preferences', change]);

  // Without stored preferences both switches are off, and the second depends on the first, so it
  // is disabled and explains why. The new language applies at once.
  push('settings:state', { ...STATE, preferences: {}, language: 'zh-CN' });
  await expect.element(option('登录后隐藏启动')).toBeDisabled();
  await expect.element(option('登录后隐藏启动')).not.toBeChecked();
  await expect.element(page.getByText('需要先开启“开机自启动”')).toBeVisible();
});

test('a shortcut is recorded for all applications or for this one, and stays until the new one is saved', async () => {
  const answers: Partial<Requests> = {
    'settings:get-state': () => ({ success: true, ...STATE }),
    'settings:update-shortcut': () => {
      // A request that throws must end like a refused one, with "Update failed." and the old keys.
      throw new Error('gone');
    },
    'settings:update-app-shortcut': () => ({ success: true, message: 'Updated.', state: STATE }),
  };
  const today = await openSettings(answers);
  // Matches both `settings:update-shortcut` and `settings:update-app-shortcut`, in the order they
  // were sent.
  const sent = () => today.calls.filter(([channel]) => channel.endsWith('shortcut'));
  await tab('General').click();
  await userEvent.keyboard('{ArrowRight}');
  await expect.element(tab('Shortcuts')).toHaveFocus();
  await expect.element(row('Brain Dump')).toHaveTextContent('Another app has it.');

  await keys('Brain Dump').click();
  // A modifier pressed and released alone is no shortcut, so recording goes on.
  await userEvent.keyboard('{Control>}{/Control}');
  await expect.element(row('Brain Dump')).toHaveTextContent('Press a new shortcut.');
  await userEvent.keyboard('k');
  await expect.element(row('Brain Dump')).toHaveTextContent('Use at least one modifier key');
  // Escape ends the recording, so the `k` after it must be ignored.
  await userEvent.keyboard('{Escape}k');
  await expect.element(row('Brain Dump')).toHaveTextContent('Recording cancelled.');
  expect(sent()).toEqual([]);
  await row('Brain Dump').getByRole('button', { name: '清除快捷键' }).click();
  await expect.element(row('Brain Dump')).toHaveTextContent('Update failed.');
  await expect.element(keys('Brain Dump')).toHaveTextContent('⌥B');

  await keys('Brain Dump').click();
  // Changing the scope stops the recording that was just started. Control and J therefore send
  // nothing, which the list of three requests below confirms.
  await page.getByRole('radio', { name: 'In-App Only' }).click();
  await userEvent.keyboard('{Control>}j{/Control}');
  await keys('Brain Dump').click();
  // Shift is released in a separate step, after the shortcut has been taken on the press of 2.
  await userEvent.keyboard('{Shift>}2');
  await userEvent.keyboard('{/Shift}');
  await expect.element(row('Brain Dump')).toHaveTextContent('Updated.');
  // This is the restore button, which carries the default label "B".
  await row('Brain Dump').getByRole('button', { name: 'B', exact: true }).click();
  const pressed = { ...DEFAULT_SHORTCUTS.focusBrainDump, code: 'Digit2', shiftKey: true };
  // The list must have exactly these three entries: the failed clearing, the recorded Shift and 2,
  // and the restored default.
  expect(sent().map(([, change]) => change)).toMatchObject([
    { id: 'quickCaptureShortcut', shortcut: null, language: 'en' },
    { id: 'focusBrainDump', shortcut: { ...pressed, label: 'Shift + 2' } },
    { id: 'focusBrainDump', shortcut: DEFAULT_SHORTCUTS.focusBrainDump },
  ]);
  await expect.element(row('Solo Mode').getByTitle('清除快捷键')).not.toBeInTheDocument();
  await today.unmount();

  // A fresh page must read the chosen scope from storage, since the shell's answers do not contain
  // it.
  const tomorrow = await openSettings(answers);
  await expect.element(page.getByRole('radio', { name: 'In-App Only' })).toBeChecked();
  tomorrow.push('settings:select-tab', { tab: 'mcp' });
  await expect.element(page.getByRole('tab', { name: 'MCP', exact: true })).toBeVisible();
});

// A stored language wins over the browser's. Without one, `en-GB` gives English and `fr-FR` falls
// back to Chinese.
test.each([
  ['en', 'zh-CN', 'en'],
  ['zh-CN', 'en-GB', 'zh-CN'],
  [null, 'en-GB', 'en'],
  [null, 'fr-FR', 'zh-CN'],
])(
  'before the settings are known, stored language %s and browser language %s give %s',
  (stored, browser, language) => {
    if (stored) localStorage.setItem('nefo-language', stored);
    // `navigator.language` cannot be assigned, so its getter is replaced.
    vi.spyOn(navigator, 'language', 'get').mockReturnValue(browser);
    expect(getCurrentLanguage()).toBe(language);
  },
);
