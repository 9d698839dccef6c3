import type { SettingsState } from '../../src/bridge/requests';
import { type DesktopPreferences, setShortcutPreference } from '../files/desktop-preferences';
import type { Shell } from '../main/shell';
import { getDesktopUiStrings, interpolateDesktopMessage } from '../texts/desktop-locale';
import {
  DESKTOP_SHORTCUT_DEFAULTS,
  DESKTOP_SHORTCUT_DEFINITIONS,
  type DesktopShortcutId,
  getShortcutDefinition,
  normalizeShortcutAccelerator,
} from './desktop-shortcut-definitions';

export type DesktopShortcutsPart = {
  /** Null for a shortcut that is off. */
  getDesktopShortcutAccelerator: (
    id: DesktopShortcutId,
    preferences?: DesktopPreferences,
  ) => string | null;
  /** All of them or none. */
  registerGlobalShortcuts: (preferences?: DesktopPreferences) => Registration;
  updateDesktopShortcut: (id: unknown, shortcut: unknown, locale?: unknown) => ShortcutUpdate;
};

type Registration =
  { success: true } | { success: false; shortcutId: DesktopShortcutId; accelerator: string };
type ShortcutUpdate = { message: string; state: SettingsState } & (
  | { success: true; changed: boolean }
  | { success: false }
);

/** Which keys work whichever application is in front. */
export function createDesktopShortcuts(shell: Shell): DesktopShortcutsPart {
  const { shortcuts, application } = shell.runtime;

  function getDesktopShortcutAccelerator(
    id: DesktopShortcutId,
    preferences = shell.readDesktopPreferences(),
  ): string | null {
    return normalizeShortcutAccelerator(preferences[id], DESKTOP_SHORTCUT_DEFAULTS[id]);
  }

  function registerGlobalShortcuts(preferences = shell.readDesktopPreferences()): Registration {
    shortcuts.unregisterAll();
    for (const { id } of DESKTOP_SHORTCUT_DEFINITIONS) {
      const accelerator = getDesktopShortcutAccelerator(id, preferences);
      if (!accelerator || register(accelerator, id)) continue;
      shortcuts.unregisterAll();
      return { success: false, shortcutId: id, accelerator };
    }
    return { success: true };
  }

  function register(accelerator: string, id: DesktopShortcutId): boolean {
    try {
      return shortcuts.register(accelerator, () => void shell.runDesktopShortcutAction(id));
    } catch {
      // The file may hold any text, and this one is no shortcut.
      return false;
    }
  }

  function updateDesktopShortcut(id: unknown, shortcut: unknown, locale?: unknown): ShortcutUpdate {
    const texts = getDesktopUiStrings(locale || application.locale);
    const refuse = (message: string): ShortcutUpdate => ({
      success: false,
      message,
      state: shell.getDesktopSettingsState(locale),
    });

    const definition = getShortcutDefinition(id);
    if (!definition) return refuse(texts.messages.shortcutMissing);
    const stored = shell.readDesktopPreferences();
    const accelerator = normalizeShortcutAccelerator(shortcut, definition.defaultAccelerator);
    const holder = DESKTOP_SHORTCUT_DEFINITIONS.find(
      (other) =>
        accelerator !== null &&
        other !== definition &&
        getDesktopShortcutAccelerator(other.id, stored) === accelerator,
    );
    if (holder) {
      const { title } = texts.shortcuts[holder.id];
      return refuse(interpolateDesktopMessage(texts.messages.shortcutTaken, { title }));
    }

    const preferences = setShortcutPreference(stored, definition.id, accelerator);
    const isDone =
      registerGlobalShortcuts(preferences).success && shell.writeDesktopPreferences(preferences);
    if (!isDone) {
      registerGlobalShortcuts(stored);
      return refuse(texts.messages.shortcutUnavailable);
    }
    shell.refreshTrayMenu();
    void shell.notifySettingsWindow();
    const changed = accelerator !== getDesktopShortcutAccelerator(definition.id, stored);
    return {
      success: true,
      changed,
      message: changed ? texts.messages.shortcutUpdated : texts.messages.shortcutUnchanged,
      state: shell.getDesktopSettingsState(locale),
    };
  }

  return { getDesktopShortcutAccelerator, registerGlobalShortcuts, updateDesktopShortcut };
}
