/*
 * Lists the help cards for the board, its layout, the language and the navigation bar, with the
 * settings that belong to them. The settings have three sources: the preferences passed in, the
 * hook for concurrent media, and the language of i18next. HelpCard arranges each card by what it
 * is given: children go below the text, a control beside it, and a toggle turns the title into the
 * label of a switch.
 */
import {
  FocusIcon,
  LanguagesIcon,
  LayoutDashboardIcon,
  LayoutGridIcon,
  PanelBottomCloseIcon,
} from 'lucide-react';
import { useTranslation } from 'react-i18next';
import { useConcurrentMedia } from '../../../board/media/MediaCoordinatorProvider';
import { setLanguage } from '../../../services/i18n';
import { Switch } from '../../../ui/Switch';
import type { Preferences } from '../../usePreferences';
import { Chooser } from '../Chooser';
import { BoardSketch } from './BoardSketch';
import { HelpCard } from './HelpCard';

/**
 * The switches are controlled: they call the setters in preferences, and change only when the
 * caller passes the new values down.
 */
export function InfoSection({ preferences }: { preferences: Preferences }) {
  // The language chooser has just two options, so longer codes are reduced to them: 'en-US' starts
  // with 'en' and selects 'en', while any other language, such as 'fr', selects 'zh-CN'.
  const { t, i18n } = useTranslation();
  // This setting is not part of preferences. It comes with its setter from the hook that belongs
  // to the media coordinator.
  const [allowConcurrentMedia, setAllowConcurrentMedia] = useConcurrentMedia();
  return (
    <>
      <HelpCard
        icon={LayoutDashboardIcon}
        title={t('helpModal.board')}
        feature="board"
        text={
          <>
            <p>{t('helpModal.boardDesc')}</p>
            <p>{t('helpModal.boardPhilosophy')}</p>
          </>
        }
      >
        <BoardSketch />
        <Switch checked={preferences.copyWithNote} onChange={preferences.setCopyWithNote}>
          {t('helpModal.copyIncludeNote')}
        </Switch>
        <Switch
          checked={allowConcurrentMedia}
          onChange={setAllowConcurrentMedia}
          hint={t('helpModal.concurrentMediaDesc')}
        >
          {t('helpModal.concurrentMedia')}
        </Switch>
      </HelpCard>
      <HelpCard icon={FocusIcon} title={t('helpModal.zenMode')} text={t('helpModal.zenModeDesc')} />
      <HelpCard
        icon={LayoutGridIcon}
        title={t('helpModal.layoutEdit')}
        text={t('helpModal.layoutEditDesc')}
      />
      <HelpCard
        icon={LanguagesIcon}
        title={t('helpModal.language')}
        text={t('helpModal.languageDesc')}
        control={
          <Chooser
            label={t('helpModal.language')}
            value={i18n.language.startsWith('en') ? 'en' : 'zh-CN'}
            onChange={setLanguage}
            options={[
              { value: 'zh-CN', label: '中', hint: '中文' },
              { value: 'en', label: 'EN' },
            ]}
          />
        }
      />
      <HelpCard
        icon={PanelBottomCloseIcon}
        title={t('helpModal.autoHideNav')}
        text={t('helpModal.autoHideNavDesc')}
        toggle={{ checked: preferences.autoHideNav, onChange: preferences.setAutoHideNav }}
      />
    </>
  );
}
