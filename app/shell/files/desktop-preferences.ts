import { isRecord } from '../../src/utils/isRecord';
import type { LoginItem } from '../runtime/desktopRuntime';
import {
  DESKTOP_SHORTCUT_DEFAULTS,
  DESKTOP_SHORTCUT_DEFINITIONS,
  type DesktopShortcutId,
} from '../shortcuts/desktop-shortcut-definitions';
import { safeReadJson, safeWriteJson } from './json-files';

/** The file may hold anything: a switch counts by whether it is truthy, and fields of others stay. */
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
  /** That of the system unless the user has chosen one. */
  language?: 'zh-CN' | 'en';
  /** The keys of which the user knows that another program has them. */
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
  /** What shows preferences, and is told of each update. */
  views: {
    refreshTrayMenu: () => void;
    setApplicationMenu: () => void;
    syncWidgetLanguage: (language: string) => void;
    notifySettingsWindow: () => unknown;
  };
};

export function createDesktopPreferences({ file, setLoginItem, views }: PreferenceDeps) {
  /** From the file each time: it is the only copy. */
  function readDesktopPreferences(): DesktopPreferences {
    const stored = safeReadJson(file, {});
    return isRecord(stored)
      ? migrateDesktopPreferences(stored)
      : { ...DEFAULT_DESKTOP_PREFERENCES };
  }

  /** Earlier defaults give way to today's, unless the user chose one of them since. */
  function migrateDesktopPreferences(stored: Record<string, unknown>): DesktopPreferences {
    const preferences = { ...DEFAULT_DESKTOP_PREFERENCES, ...stored };
    const outdated = DESKTOP_SHORTCUT_DEFINITIONS.filter(
      ({ id }) => isEarlierDefault(id, stored[id]) && !stored[getChoiceMark(id)],
    );
    for (const { id, defaultAccelerator } of outdated) preferences[id] = defaultAccelerator;
    if (outdated.length) safeWriteJson(file, preferences);
    return preferences;
  }

  /** Answers whether they could be saved. */
  const writeDesktopPreferences = (preferences: Partial<DesktopPreferences>): boolean =>
    safeWriteJson(file, { ...DEFAULT_DESKTOP_PREFERENCES, ...preferences });

  /** The system follows the file at every start, whatever else has changed its settings. */
  function applyLaunchPreferences(): DesktopPreferences {
    const preferences = readDesktopPreferences();
    setLoginItem({
      openAtLogin: Boolean(preferences.launchAtLogin),
      openAsHidden: Boolean(preferences.openAsHiddenOnLogin),
    });
    return preferences;
  }

  /** Null when they could not be saved: all that shows them then says what the file still holds. */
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

/** Marks a choice that looks like an earlier default, or the next start would take it away. */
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
