import type { SettingsState } from '../../src/bridge/requests';
import type { Shell } from '../main/shell';
import { DESKTOP_SHORTCUT_DEFINITIONS } from '../shortcuts/desktop-shortcut-definitions';
import { getDesktopLocale, getDesktopUiStrings } from '../texts/desktop-locale';

export type SettingsStatePart = {
  getDesktopSettingsState: (locale?: unknown) => SettingsState;
  /** With the shortcuts of the pages, which stand in page storage. */
  getCompleteSettingsState: (locale?: unknown) => Promise<SettingsState>;
};

/** All that the settings show of the desktop application, in the words that they show. */
export function createSettingsState(shell: Shell): SettingsStatePart {
  const { platform, locale: systemLocale } = shell.runtime.application;

  function getDesktopSettingsState(locale?: unknown): SettingsState {
    const preferences = shell.readDesktopPreferences();
    const language = getDesktopLocale(preferences, locale, systemLocale);
    const { shortcuts: texts, messages } = getDesktopUiStrings(language);
    const shortcuts = DESKTOP_SHORTCUT_DEFINITIONS.map(({ id, defaultAccelerator }) => {
      const accelerator = shell.getDesktopShortcutAccelerator(id, preferences);
      return {
        id,
        defaultAccelerator,
        ...texts[id],
        accelerator,
        ...(shell.isShortcutTaken(id) && { problem: messages.shortcutUnavailable }),
        label: shell.formatShortcutLabel(accelerator, language),
        defaultLabel: shell.formatShortcutLabel(defaultAccelerator, language),
      };
    });
    return { preferences, language, shortcuts, desktopShortcuts: shortcuts, platform };
  }

  async function getCompleteSettingsState(locale?: unknown): Promise<SettingsState> {
    const appShortcuts = await shell.listAppShortcuts(getDesktopSettingsState(locale).language);
    return { ...getDesktopSettingsState(locale), appShortcuts };
  }

  return { getDesktopSettingsState, getCompleteSettingsState };
}
