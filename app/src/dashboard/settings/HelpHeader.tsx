/*
 * Draws the top row of the settings dialog, from the theme chooser to the close button. Theme
 * changes go straight to the setter in the preferences, and sync is read and toggled through
 * useSync, so the row keeps no state of its own. The sync switch needs a user, and the data button
 * needs a handler from the parent.
 */
import {
  CloudCheckIcon,
  CloudOffIcon,
  DatabaseIcon,
  MoonIcon,
  SunIcon,
  SunMoonIcon,
  XIcon,
} from 'lucide-react';
import { useTranslation } from 'react-i18next';
import { useSync } from '../../sync/useSync';
import { ModuleHeaderButton } from '../../ui/ModuleHeaderButton';
import type { Preferences } from '../usePreferences';
import { Chooser } from './Chooser';

/**
 * Without onData the data button is left out.
 */
type HelpHeaderProps = { preferences: Preferences; onData?: () => void; onClose: () => void };

export function HelpHeader({ preferences, onData, onClose }: HelpHeaderProps) {
  const { t } = useTranslation();
  // The sync switch keeps one accessible name and tells its state through aria-checked, while its
  // icon and tooltip change with the state.
  const { user, isSyncEnabled, toggleSyncEnabled } = useSync();
  return (
    <header className="flex items-center gap-2 px-4 py-3">
      <Chooser
        label={t('settings.theme')}
        value={preferences.darkMode}
        onChange={preferences.setDarkMode}
        options={[
          { value: 'light', label: <SunIcon />, hint: t('settings.themeLight') },
          { value: 'dark', label: <MoonIcon />, hint: t('settings.themeDark') },
          { value: 'auto', label: <SunMoonIcon />, hint: t('settings.themeAuto') },
        ]}
      />
      {user && (
        <ModuleHeaderButton
          role="switch"
          aria-checked={isSyncEnabled}
          aria-label={t('data.sync.autoSync')}
          title={isSyncEnabled ? t('data.sync.autoSync') : t('common.disabled')}
          active={isSyncEnabled}
          onClick={toggleSyncEnabled}
        >
          {isSyncEnabled ? <CloudCheckIcon /> : <CloudOffIcon />}
        </ModuleHeaderButton>
      )}
      {onData && (
        <ModuleHeaderButton title={t('nav.dataManagement')} onClick={onData}>
          <DatabaseIcon />
        </ModuleHeaderButton>
      )}
      <ModuleHeaderButton title={t('common.close')} className="ms-auto" onClick={onClose}>
        <XIcon />
      </ModuleHeaderButton>
    </header>
  );
}
