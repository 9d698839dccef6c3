/*
 * Takes the pushes through the life of a window: missing, open, then destroyed.
 */
import { expect, test, vi } from 'vitest';
import type { ShellWindow } from '../runtime/desktopRuntime';
import { createSettingsPushes } from './settings-pushes';

test('the settings window hears of changes while it is open, and opens on the last tab', async () => {
  const send = vi.fn();
  let isDestroyed = false;
  let window: ShellWindow | null = null;
  const pushes = createSettingsPushes({
    getWindow: () => window,
    getCompleteSettingsState: async () => ({ language: 'en', shortcuts: [] }),
  });
  pushes.sendSettingsTab('mcp');
  pushes.sendSettingsTab('about');
  await pushes.notifySettingsWindow();
  expect(send).not.toHaveBeenCalled();

  window = { isDestroyed: () => isDestroyed, page: { send } } as unknown as ShellWindow;
  // Asking without a tab repeats the pending `mcp`, which was kept while there was no window. The
  // later `about` has not replaced it, as the expected messages show.
  pushes.sendSettingsTab();
  await pushes.notifySettingsWindow();
  const told = [
    ['settings:select-tab', { tab: 'mcp' }],
    ['settings:state', { language: 'en', shortcuts: [] }],
  ];
  expect(send.mock.calls).toEqual(told);

  // This call still finds the window open. The window goes while the state is awaited, so the
  // check before sending has to stop it.
  const late = pushes.notifySettingsWindow();
  isDestroyed = true;
  await late;
  expect(send.mock.calls).toEqual(told);
});
