/*
 * Binds one stored preference to a switch. A click only calls `updatePreference`; the shown
 * position comes back through `preferences`.
 */
import { Switch } from '../../ui/Switch';
import type { DesktopSettings, Preference } from './useSettings';

type PreferenceSwitchProps = {
  settings: DesktopSettings;
  name: Preference;
  title: string;
  description: string;
  disabled?: boolean;
};

export function PreferenceSwitch({
  settings: { preferences, failedPreference, updatePreference, copy },
  name,
  title,
  description,
  disabled,
}: PreferenceSwitchProps) {
  // A preference that is not stored counts as off. The failure text appears only beside the switch
  // whose name equals `failedPreference`.
  return (
    <div className="py-2">
      <Switch
        checked={Boolean(preferences[name])}
        onChange={(checked) => updatePreference(name, checked)}
        disabled={disabled}
        hint={
          <>
            {description}
            {name === failedPreference && (
              <span role="alert" className="ms-2 text-danger-ink">
                {copy.shortcuts.failed}
              </span>
            )}
          </>
        }
      >
        {title}
      </Switch>
    </div>
  );
}
