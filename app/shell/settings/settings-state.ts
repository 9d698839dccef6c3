/*
 * Puts the settings together from the stored preferences, the shortcut definitions and the texts
 * of one language. A build reads the preferences once and passes them on, so its language and its
 * accelerators fit together. The plain state is ready at once, while the complete one also waits
 * for the shortcuts of the pages.
 */
import type { SettingsState } from '../../src/bridge/requests';
import type { SettingsStatePart, Shell } from '../main/shell';
import type { Application } from '../runtime/desktopRuntime';
import { DESKTOP_SHORTCUT_DEFINITIONS } from '../shortcuts/desktop-shortcut-definitions';
import { getDesktopLocale, getDesktopUiStrings } from '../texts/desktop-locale';

type Deps = Pick<
  Shell,
  | 'readDesktopPreferences'
  | 'getDesktopShortcutAccelerator'
  | 'isShortcutTaken'
  | 'formatShortcutLabel'
  | 'listAppShortcuts'
> & { runtime: { application: Pick<Application, 'platform' | 'locale'> } };

/** Everything that the settings show of the desktop application, in the user's language. */
export function createSettingsState(shell: Deps): SettingsStatePart {
  const { platform, locale: systemLocale } = shell.runtime.application;

  function getDesktopSettingsState(locale?: unknown): SettingsState {
    const preferences = shell.readDesktopPreferences();
    const language = getDesktopLocale(preferences, locale, systemLocale);
    const { shortcuts: texts, messages } = getDesktopUiStrings(language);
    const shortcuts = DESKTOP_SHORTCUT_DEFINITIONS.map(({ id, defaultAccelerator }) => {
      const accelerator = shell.getDesktopShortcutAccelerator(id, preferences);
      // `problem` exists only on a shortcut that is taken, since spreading `false` adds no field.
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
    // This first build only supplies the language for the texts. The state is built again after
    // the wait, so that the answer has the preferences as they are by then.
    const appShortcuts = await shell.listAppShortcuts(getDesktopSettingsState(locale).language);
    return { ...getDesktopSettingsState(locale), appShortcuts };
  }

  return { getDesktopSettingsState, getCompleteSettingsState };
}
