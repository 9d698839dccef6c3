/*
 * Runs the dashboard's one-time work after mounting and keeps two things right afterwards: the
 * desktop application is told of each language change, and an unknown theme is replaced. Whatever
 * can wait, such as removing old keys and loading the icon, is left to `whenIdle`.
 */
import { useEffect, useEffectEvent } from 'react';
import { useTranslation } from 'react-i18next';
import { getDesktopBridge } from '../bridge/pageHost';
import { DEFAULT_SHORTCUTS } from '../records/appShortcuts';
import { LEGACY_XP_KEYS } from '../records/experience';
import { analytics } from '../services/analytics';
import { APP_VERSION } from '../services/appVersion';
import { autoDetectLanguage } from '../services/autoDetectLanguage';
import { whenIdle } from '../services/whenIdle';
import { readText, writeText } from '../storage/storedText';
import { APP_ICON_URL } from './settings/appIcon';
import type { Preferences } from './usePreferences';

const LEGACY_KEYS = ['nefo-layout-config-v38', 'nefo-layout-config-v39', ...LEGACY_XP_KEYS];

/** Tasks at the start of the dashboard, such as repairing settings and removing old keys. */
export function useStartUp({ darkMode, setDarkMode, shortcuts, setShortcuts }: Preferences) {
  const { i18n } = useTranslation();
  const language = i18n.resolvedLanguage ?? i18n.language;
  // `void` drops the call's result, which React would otherwise take for a cleanup function.
  useEffect(() => void getDesktopBridge()?.settingsUpdatePreferences?.({ language }), [language]);

  useEffect(() => {
    if (!['light', 'dark', 'auto'].includes(darkMode)) setDarkMode('light');
  }, [darkMode, setDarkMode]);

  // An effect event reads the current shortcuts without making the effect below run again when
  // they change.
  const open = useEffectEvent(() => {
    analytics.track('app_opened', { version: APP_VERSION });
    autoDetectLanguage();
    // Adds the default shortcuts of actions that are new in this version.
    const known = Object.entries(shortcuts).filter(([, shortcut]) => shortcut);
    // A cleared shortcut is an object with a null `code`, so it counts as known and stays cleared.
    // With five defaults and four of them known, 5 > 4 stores the completed map; with all five
    // known, nothing is written.
    const complete = { ...DEFAULT_SHORTCUTS, ...Object.fromEntries(known) };
    if (Object.keys(complete).length > known.length) setShortcuts(complete);
  });
  useEffect(() => {
    open();
    whenIdle(removeLegacyKeys);
    // Loads the icon in advance for the dialog with the settings.
    whenIdle(() => {
      new Image().src = APP_ICON_URL;
    });
  }, []);
}

function removeLegacyKeys() {
  try {
    for (const key of LEGACY_KEYS) if (readText(key) !== null) writeText(key, null);
  } catch (error) {
    // The keys are looked for again at the next start.
    console.warn('Failed to remove keys of older versions:', error);
  }
}
