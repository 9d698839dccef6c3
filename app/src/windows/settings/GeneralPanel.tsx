/*
 * Lists the switches for starting, the tray and restoring windows. The panel keeps no state: each
 * switch gets the shared settings object and the name of the preference it stands for, so a
 * further preference needs only one more entry with its texts.
 */
import { Card } from '../../ui/Card';
import { PreferenceSwitch } from './PreferenceSwitch';
import type { DesktopSettings } from './useSettings';

/** Settings for how the application starts and what its windows do. */
export function GeneralPanel({ settings }: { settings: DesktopSettings }) {
  const texts = settings.copy.general;
  // A preference that is not set counts as off. Starting hidden depends on starting at login, so
  // without that its switch is disabled and has another description.
  const opensAtLogin = Boolean(settings.preferences.launchAtLogin);
  return (
    <Card className="divide-y divide-line py-2">
      <PreferenceSwitch
        settings={settings}
        name="launchAtLogin"
        title={texts.launchTitle}
        description={texts.launchDescription}
      />
      <PreferenceSwitch
        settings={settings}
        name="openAsHiddenOnLogin"
        title={texts.hiddenTitle}
        description={opensAtLogin ? texts.hiddenDescription : texts.hiddenDisabledDescription}
        disabled={!opensAtLogin}
      />
      <PreferenceSwitch
        settings={settings}
        name="minimizeToTray"
        title={texts.trayTitle}
        description={texts.trayDescription}
      />
      <PreferenceSwitch
        settings={settings}
        name="restoreMainWindow"
        title={texts.restoreWindowTitle}
        description={texts.restoreWindowDescription}
      />
      <PreferenceSwitch
        settings={settings}
        name="restoreWidgets"
        title={texts.restoreWidgetsTitle}
        description={texts.restoreWidgetsDescription}
      />
    </Card>
  );
}
