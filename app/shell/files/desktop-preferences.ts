import { isRecord } from '../../src/utils/isRecord';
import type { LoginItem } from '../runtime/desktopRuntime';
import {
  DESKTOP_SHORTCUT_DEFAULTS,
  DESKTOP_SHORTCUT_DEFINITIONS,
  type DesktopShortcutId,
} from '../shortcuts/desktop-shortcut-definitions';
import { safeReadJson, safeWriteJson } from './json-files';

/** The file may hold other types: a switch counts as on if its value is truthy. Unknown fields are kept. */
export type DesktopPreferences = {
  launchAtLogin: boolean;
  openAsHiddenOnLogin: boolean;
  /** Closing or minimising the main window hides it. */
  minimizeToTray: boolean;
  restoreMainWindow: boolean;
  restoreWidgets: boolean;
  widgetsAlwaysOnTop: boolean;
  /** Whether other programs may change the user's data. */
  mcpAllowWrite: boolean;
  /** Until the user chooses a language, the system's language counts. */
  language?: 'zh-CN' | 'en';
  /** The taken shortcuts of which the user has already been told. */
  knownTakenKeys?: readonly string[];
} & Record<DesktopShortcutId, string | null>;

export const DEFAULT_DESKTOP_PREFERENCES: DesktopPreferences = {
  launchAtLogin: true,
  openAsHiddenOnLogin: true,
  minimizeToTray: true,
  restoreMainWindow: true,
  restoreWidgets: false,
  widgetsAlwaysOnTop: true,
  mcpAllowWrite: true,
  ...DESKTOP_SHORTCUT_DEFAULTS,
};

type PreferenceDeps = {
  file: string;
  setLoginItem: (item: LoginItem) => void;
  /** What shows preferences, and is told after each change. */
  views: {
    refreshTrayMenu: () => void;
    setApplicationMenu: () => void;
    syncWidgetLanguage: (language: string) => void;
    notifySettingsWindow: () => unknown;
  };
};

export function createDesktopPreferences({ file, setLoginItem, views }: PreferenceDeps) {
  /** Reads the file each time, since there is no copy in memory. */
  function readDesktopPreferences(): DesktopPreferences {
    const stored = safeReadJson(file, {});
    return isRecord(stored)
      ? migrateDesktopPreferences(stored)
      : { ...DEFAULT_DESKTOP_PREFERENCES };
  }

  /**
   * Replaces shortcuts that were defaults of earlier versions by today's, unless the user has
   * chosen them.
   */
  function migrateDesktopPreferences(stored: Record<string, unknown>): DesktopPreferences {
    const preferences = { ...DEFAULT_DESKTOP_PREFERENCES, ...stored };
    const outdated = DESKTOP_SHORTCUT_DEFINITIONS.filter(
      ({ id }) => isEarlierDefault(id, stored[id]) && !stored[getChoiceMark(id)],
    );
    for (const { id, defaultAccelerator } of outdated) preferences[id] = defaultAccelerator;
    if (outdated.length) safeWriteJson(file, preferences);
    return preferences;
  }

  /** Answers whether the file could be written. */
  const writeDesktopPreferences = (preferences: Partial<DesktopPreferences>): boolean =>
    safeWriteJson(file, { ...DEFAULT_DESKTOP_PREFERENCES, ...preferences });

  /**
   * Sets at every start whether the system opens the application at login, whatever has changed
   * that since.
   */
  function applyLaunchPreferences(): DesktopPreferences {
    const preferences = readDesktopPreferences();
    setLoginItem({
      openAtLogin: Boolean(preferences.launchAtLogin),
      openAsHidden: Boolean(preferences.openAsHiddenOnLogin),
    });
    return preferences;
  }

  /**
   * Answers null if the file could not be written. All that shows preferences is told anyway, and
   * shows what the file still holds.
   */
  function updateDesktopPreferences(
    change: Partial<DesktopPreferences>,
  ): DesktopPreferences | null {
    const preferences = { ...readDesktopPreferences(), ...change };
    if (!preferences.launchAtLogin) preferences.openAsHiddenOnLogin = false;
    const isSaved = writeDesktopPreferences(preferences);
    applyLaunchPreferences();
    views.refreshTrayMenu();
    if (isSaved && typeof change.language === 'string') {
      views.setApplicationMenu();
      views.syncWidgetLanguage(change.language);
    }
    views.notifySettingsWindow();
    return isSaved ? preferences : null;
  }

  return {
    readDesktopPreferences,
    writeDesktopPreferences,
    applyLaunchPreferences,
    updateDesktopPreferences,
  };
}

export const getWidgetsAlwaysOnTop = ({ widgetsAlwaysOnTop }: DesktopPreferences): boolean =>
  widgetsAlwaysOnTop !== false;

/**
 * Changes a shortcut. If the user chooses one that was a default of an earlier version, it is
 * marked, or the next start would replace it.
 */
export function setShortcutPreference(
  preferences: DesktopPreferences,
  id: DesktopShortcutId,
  accelerator: string | null,
): DesktopPreferences {
  const mark = isEarlierDefault(id, accelerator) && { [getChoiceMark(id)]: true };
  return { ...preferences, [id]: accelerator, ...mark };
}

const LEGACY_DESKTOP_SHORTCUT_DEFAULTS: Partial<Record<DesktopShortcutId, string>> = {
  mainWindowShortcut: 'Alt+M',
  quickAddShortcut: 'CommandOrControl+P',
  quickCaptureShortcut: 'CommandOrControl+Shift+B',
  focusTimerShortcut: 'CommandOrControl+Shift+F',
  boardShortcut: 'CommandOrControl+Shift+V',
};

const isEarlierDefault = (id: DesktopShortcutId, accelerator: unknown): boolean =>
  accelerator != null && accelerator === LEGACY_DESKTOP_SHORTCUT_DEFAULTS[id];

const getChoiceMark = (id: DesktopShortcutId) => `${id}IsChosen`;
