/*
 * Registers the desktop shortcuts with the system and decides at each press whether its action
 * runs or a page takes the keys. A registration starts from nothing and refills `taken`, on which
 * the marks in the settings, the notification and the answer to a change depend. A change is first
 * registered and then saved, and if either fails, the stored shortcuts are registered again.
 * `recorders` stands apart from this: it tells a press which windows may be waiting for new keys.
 */
import type { TakenKeys } from '../../src/bridge/takenKeys';
import { setShortcutPreference } from '../files/desktop-preferences';
import type { DesktopShortcutsPart, Registration, Shell, ShortcutUpdate } from '../main/shell';
import type { Application, Clock, DesktopRuntime, ShellWindow } from '../runtime/desktopRuntime';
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

type Deps = Pick<
  Shell,
  | 'readDesktopPreferences'
  | 'writeDesktopPreferences'
  | 'getDesktopSettingsState'
  | 'createSettingsWindow'
  | 'notifySettingsWindow'
  | 'refreshTrayMenu'
  | 'runDesktopShortcutAction'
> & {
  runtime: Pick<DesktopRuntime, 'shortcuts' | 'notifications'> & {
    application: Pick<Application, 'locale'>;
    clock: Pick<Clock, 'after'>;
  };
};

/** How long a page may take to say whether it records the pressed keys. A page that hangs never says it. */
const LONGEST_WAIT_MS = 100;

/** The shortcuts that work while any application is in front. */
export function createDesktopShortcuts(shell: Deps): DesktopShortcutsPart {
  const { shortcuts, application, clock, notifications } = shell.runtime;
  /**
   * The shortcuts that could not be registered: another program has their keys, or the file names
   * no valid ones.
   */
  const taken = new Set<DesktopShortcutId>();

  /** The windows that show the shortcuts, and whether each of them is waiting for new keys. */
  const recorders = new Map<ShellWindow, boolean>();

  // Without a value, a known window keeps its state and a new one starts with false. A page that
  // asks for the settings again thus doesn't end its own recording.
  function expectRecording(window: ShellWindow, isRecording = recorders.get(window) ?? false) {
    // The listeners are added just once for a window, however often its page calls.
    if (!recorders.has(window)) {
      window.on('closed', () => void recorders.delete(window));
      window.page.onLeave(() => void recorders.set(window, false));
    }
    recorders.set(window, isRecording);
  }

  function getDesktopShortcutAccelerator(
    id: DesktopShortcutId,
    preferences = shell.readDesktopPreferences(),
  ): string | null {
    return normalizeShortcutAccelerator(preferences[id], DESKTOP_SHORTCUT_DEFAULTS[id]);
  }

  // Takes the preferences as an argument so that a change can be tried before it is saved.
  function registerGlobalShortcuts(preferences = shell.readDesktopPreferences()): Registration {
    // Everything is released first, or keys that a shortcut no longer uses would go on working.
    shortcuts.unregisterAll();
    taken.clear();
    for (const { id } of DESKTOP_SHORTCUT_DEFINITIONS) {
      const accelerator = getDesktopShortcutAccelerator(id, preferences);
      // A shortcut that is switched off has no accelerator, is skipped and never counts as taken.
      if (accelerator && !register(accelerator, id)) taken.add(id);
    }
    return { success: !taken.size, taken: [...taken] };
  }

  function tellTakenShortcuts() {
    const preferences = shell.readDesktopPreferences();
    const { knownTakenKeys = [] } = preferences;
    // The keys are remembered, not the ids. If `Alt+A` is known and the shortcut moves to other
    // keys that are taken too, the user hears of it again.
    const keys = [...taken].map((id) => String(preferences[id]));
    // This also ends the call when nothing is taken, since `every` is true for an empty list.
    if (keys.every((key) => knownTakenKeys.includes(key))) return;
    shell.writeDesktopPreferences({ ...preferences, knownTakenKeys: keys });
    const { language, shortcuts } = shell.getDesktopSettingsState();
    const { messages } = getDesktopUiStrings(language);
    // The message names each shortcut that has a problem now, including those the user has heard
    // of before.
    const names = shortcuts
      .filter(({ problem }) => problem)
      .map(({ title, label }) => `${title} (${label})`);
    notifications.show({
      title: messages.shortcutsTakenTitle,
      body: interpolateDesktopMessage(messages.shortcutsTaken, { keys: names.join(', ') }),
      onClick: () => shell.createSettingsWindow({ tab: 'shortcuts' }),
    });
  }

  function register(accelerator: string, id: DesktopShortcutId): boolean {
    try {
      return shortcuts.register(accelerator, () => press(accelerator, id));
    } catch {
      // The preferences file may hold any text, and this one names no keys.
      return false;
    }
  }

  async function press(accelerator: string, id: DesktopShortcutId) {
    // Only the window in front can be receiving the user's keys, so a recording in the background
    // doesn't hold up the action.
    const inFront = [...recorders.keys()].find((window) => window.isFocused());
    if (inFront) {
      const texts = getDesktopUiStrings(shell.getDesktopSettingsState().language);
      // The page gets the finished message along with the keys, so it can say which shortcut has
      // them.
      const keys = { accelerator, message: sayTaken(texts, id) };
      if (await isRecorded(inFront, keys)) return;
    }
    void shell.runDesktopShortcutAction(id);
  }

  // The page's answer and the timer race, and the first to settle wins. If the page says true
  // after 20 ms, the timer is cleared and the action is dropped. If it hangs, `recorders` decides
  // after 100 ms, so a page that isn't recording only delays the action.
  const isRecorded = (window: ShellWindow, keys: TakenKeys) =>
    waitForFirst<boolean>((settle) => {
      // Anything but true means that the page didn't take the keys. A script that fails counts the
      // same, so the shortcut still works.
      window.page.run(buildTakenKeysScript(keys)).then(
        (answer) => settle(answer === true),
        () => settle(false),
      );
      // If a busy page is waiting for keys, it records them later.
      return [clock.after(LONGEST_WAIT_MS, () => settle(recorders.get(window) === true))];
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
    // Null is left out because several shortcuts may be switched off at once. For the board,
    // `Alt+B` finds the quick capture, whose title then appears in the refusal.
    const holder = DESKTOP_SHORTCUT_DEFINITIONS.find(
      (other) =>
        accelerator !== null &&
        other !== definition &&
        getDesktopShortcutAccelerator(other.id, stored) === accelerator,
    );
    if (holder) return refuse(sayTaken(texts, holder.id));

    const preferences = setShortcutPreference(stored, definition.id, accelerator);
    registerGlobalShortcuts(preferences);
    // The order keeps keys that can't be registered out of the file: if the shortcut is taken,
    // nothing is written. Only its own id counts, so trouble with another shortcut doesn't block
    // this change.
    const isDone = !taken.has(definition.id) && shell.writeDesktopPreferences(preferences);
    if (!isDone) {
      // The attempt has replaced both the registered keys and `taken`, and this brings back the
      // ones of the stored preferences.
      registerGlobalShortcuts(stored);
      return refuse(texts.messages.shortcutUnavailable);
    }
    shell.refreshTrayMenu();
    void shell.notifySettingsWindow();
    // The comparison needs the preferences from before the write. Setting the same keys again
    // still registers and saves, but is reported as unchanged.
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
    isShortcutTaken: (id) => taken.has(id),
    tellTakenShortcuts,
    updateDesktopShortcut,
    expectRecording,
  };
}

const sayTaken = ({ messages, shortcuts }: DesktopUiStrings, id: DesktopShortcutId): string =>
  interpolateDesktopMessage(messages.shortcutTaken, { title: shortcuts[id].title });

/**
 * `dispatchEvent` returns false once a listener has cancelled the event, so the script gives true
 * exactly when the page has claimed the keys. `JSON.stringify` turns them into an object literal
 * and escapes quotes in the message.
 */
const buildTakenKeysScript = (keys: TakenKeys) =>
  `!document.dispatchEvent(new CustomEvent('tavrin:taken-keys', {
    cancelable: true,
    detail: ${JSON.stringify(keys)},
  }))`;
