import type { SettingsState } from '../../src/bridge/requests';
import type { TakenKeys } from '../../src/bridge/takenKeys';
import { type DesktopPreferences, setShortcutPreference } from '../files/desktop-preferences';
import type { Shell } from '../main/shell';
import type { ShellWindow } from '../runtime/desktopRuntime';
import { waitForFirst } from '../runtime/waitForFirst';
import { getDesktopUiStrings, interpolateDesktopMessage } from '../texts/desktop-locale';
import type { DesktopUiStrings } from '../texts/desktop-ui-strings';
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
  /** Its page shows the shortcuts, and may wait for new keys from now on. */
  expectRecording: (window: ShellWindow) => void;
};

type Registration =
  { success: true } | { success: false; shortcutId: DesktopShortcutId; accelerator: string };
type ShortcutUpdate = { message: string; state: SettingsState } & (
  | { success: true; changed: boolean }
  | { success: false }
);

/** Nobody waits long for a page that hangs. */
const LONGEST_WAIT_MS = 100;

/** Which keys work whichever application is in front. */
export function createDesktopShortcuts(shell: Shell): DesktopShortcutsPart {
  const { shortcuts, application, clock } = shell.runtime;

  const recorders = new Set<ShellWindow>();

  function expectRecording(window: ShellWindow) {
    if (recorders.has(window)) return;
    recorders.add(window);
    window.on('closed', () => void recorders.delete(window));
  }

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
      return shortcuts.register(accelerator, () => press(accelerator, id));
    } catch {
      // The file may hold any text, and this one is no shortcut.
      return false;
    }
  }

  async function press(accelerator: string, id: DesktopShortcutId) {
    const inFront = [...recorders].find((window) => window.isFocused());
    if (inFront) {
      const texts = getDesktopUiStrings(shell.getDesktopSettingsState().language);
      const keys = { accelerator, message: sayTaken(texts, id) };
      if (await isRecorded(inFront, keys)) return;
    }
    void shell.runDesktopShortcutAction(id);
  }

  const isRecorded = ({ page }: ShellWindow, keys: TakenKeys) =>
    waitForFirst<boolean>((settle) => {
      page.run(buildTakenKeysScript(keys)).then(
        (answer) => settle(answer === true),
        () => settle(false),
      );
      return [clock.after(LONGEST_WAIT_MS, () => settle(false))];
    });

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
    if (holder) return refuse(sayTaken(texts, holder.id));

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

  return {
    getDesktopShortcutAccelerator,
    registerGlobalShortcuts,
    updateDesktopShortcut,
    expectRecording,
  };
}

const sayTaken = ({ messages, shortcuts }: DesktopUiStrings, id: DesktopShortcutId): string =>
  interpolateDesktopMessage(messages.shortcutTaken, { title: shortcuts[id].title });

const buildTakenKeysScript = (keys: TakenKeys) =>
  `!document.dispatchEvent(new CustomEvent('tavrin:taken-keys', {
    cancelable: true,
    detail: ${JSON.stringify(keys)},
  }))`;
