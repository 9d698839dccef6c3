import type { SettingsState } from '../../src/bridge/requests';
import type { ShellPage, ShellWindow } from '../runtime/desktopRuntime';

const SETTINGS_TABS = ['general', 'shortcuts', 'mcp'] as const;
export type SettingsTab = (typeof SETTINGS_TABS)[number];

type SettingsDeps = {
  getWindow: () => ShellWindow | null;
  getCompleteSettingsState: () => Promise<SettingsState>;
};

/** What the settings window is told while it is open. */
export function createSettingsPushes({ getWindow, getCompleteSettingsState }: SettingsDeps) {
  let pendingSettingsTab: SettingsTab | null = null;

  async function notifySettingsWindow() {
    if (!isOpen()) return;
    const state = await getCompleteSettingsState();
    push('settings:state', state);
  }

  /** The window opens on the last tab that was asked for. */
  function sendSettingsTab(asked: unknown = pendingSettingsTab) {
    const tab = normalizeSettingsTab(asked);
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

const normalizeSettingsTab = (tab: unknown): SettingsTab | null =>
  SETTINGS_TABS.find((known) => known === tab) ?? null;
