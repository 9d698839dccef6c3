import type { SettingsState } from '../../src/bridge/requests';
import { isSettingsTab, type SettingsTab } from '../../src/bridge/settingsTabs';
import type { ShellPage, ShellWindow } from '../runtime/desktopRuntime';

type SettingsDeps = {
  getWindow: () => ShellWindow | null;
  getCompleteSettingsState: () => Promise<SettingsState>;
};

/** Tells the settings window what has changed, while it is open. */
export function createSettingsPushes({ getWindow, getCompleteSettingsState }: SettingsDeps) {
  let pendingSettingsTab: SettingsTab | null = null;

  async function notifySettingsWindow() {
    if (!isOpen()) return;
    const state = await getCompleteSettingsState();
    push('settings:state', state);
  }

  /** Shows a tab in the settings window. Without one, shows the last tab that was asked for. */
  function sendSettingsTab(asked?: unknown) {
    const tab = isSettingsTab(asked) ? asked : pendingSettingsTab;
    if (!tab) return;
    pendingSettingsTab = tab;
    push('settings:select-tab', { tab });
  }

  const isOpen = () => getWindow()?.isDestroyed() === false;

  const push: ShellPage['send'] = (...push) => {
    if (isOpen()) getWindow()?.page.send(...push);
  };

  return { notifySettingsWindow, sendSettingsTab };
}
