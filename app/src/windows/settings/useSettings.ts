/*
 * Loads the settings, follows their changes and saves single preferences, for all tabs of the
 * window. The bridge delivers the state in three ways: as the answer to the first request, as an
 * event, and as the answer to a change. All of them end in `renderSettings`, and the language and
 * the texts are derived from that state.
 */
import { startTransition, useEffect, useOptimistic, useState } from 'react';
import { getDesktopBridge } from '../../bridge/pageHost';
import type { PreferenceChange, SettingsState } from '../../bridge/requests';
import { getCopy, getCurrentLanguage } from './settingsCopy';

/** The settings and texts that all tabs use. */
export type DesktopSettings = ReturnType<typeof useSettings>;

export type Preference = Exclude<keyof PreferenceChange, 'language'>;

/** The settings as the desktop application has confirmed them. */
export function useSettings() {
  // Undefined until the desktop application has answered. Null if it could not.
  const [settingsState, renderSettings] = useState<SettingsState | null>();
  const [preferences, showChange] = useOptimistic(
    settingsState?.preferences ?? {},
    (confirmed, change: PreferenceChange) => ({ ...confirmed, ...change }),
  );
  const [failedPreference, setFailedPreference] = useState<Preference | null>(null);
  const language = getCurrentLanguage(settingsState);

  useEffect(() => {
    const bridge = getDesktopBridge();
    const loadSettings = async () => {
      const asked = bridge?.settingsGetState?.({ language: getCurrentLanguage() });
      const answer = await asked?.catch(() => null);
      // An event may have delivered the settings before this request fails, so a failure keeps
      // what is known. Only undefined becomes null, which ends the waiting.
      renderSettings((known) => (answer?.success ? answer : (known ?? null)));
    };
    void loadSettings();
    return bridge?.onSettingsState?.(renderSettings);
  }, []);

  useEffect(() => {
    document.documentElement.lang = language;
  }, [language]);

  function updatePreference(name: Preference, value: boolean) {
    startTransition(async () => {
      // The switch moves at once. When the action ends, React drops this value and shows the
      // confirmed one, so a refused change moves back by itself.
      showChange({ [name]: value });
      const change = { [name]: value, language };
      const answer = await getDesktopBridge()
        ?.settingsUpdatePreferences?.(change)
        .catch(() => null);
      if (answer?.success) renderSettings(answer);
      setFailedPreference(answer?.success ? null : name);
    });
  }

  return {
    settingsState,
    renderSettings,
    language,
    copy: getCopy(language),
    preferences,
    failedPreference,
    updatePreference,
  };
}
