/*
 * Lists the help cards for the focus clock, the brain dump and the calendar. The brain dump card
 * also holds the settings for copied text, which are read from preferences and written back
 * through its setters. The calendar card stands in a wrapper of its own, which is there to place a
 * link badge on the card's edge.
 */
import { BrainIcon, CalendarIcon, CheckIcon, LinkIcon, TimerIcon } from 'lucide-react';
import { useTranslation } from 'react-i18next';
import { Switch } from '../../../ui/Switch';
import type { Preferences } from '../../usePreferences';
import { Chooser } from '../Chooser';
import { HelpCard } from './HelpCard';

/**
 * The badge is 7 units wide and moved 3.5 units to the left, so its centre lies on the wrapper's
 * left edge. It is hidden below the md width. As the icon has no text, the badge has the image
 * role and a label, with the same words as its tooltip. The copy format is stored as 'markdown' or
 * 'text', whatever the language of the labels.
 */
export function TimeSection({ preferences }: { preferences: Preferences }) {
  const { t } = useTranslation();
  return (
    <>
      <HelpCard
        icon={TimerIcon}
        title={t('helpModal.focusClock')}
        text={t('helpModal.focusClockDesc')}
        feature="focus-clock"
      />
      <HelpCard
        icon={BrainIcon}
        title={t('brainDump.title')}
        text={t('helpModal.brainDumpDesc')}
        feature="brain-dump"
      >
        <div className="flex min-h-11 flex-wrap items-center justify-between gap-x-1">
          {t('helpModal.copyFormat')}
          <Chooser
            label={t('helpModal.copyFormat')}
            value={preferences.copyFormat}
            onChange={preferences.setCopyFormat}
            options={[
              { value: 'markdown', label: t('helpModal.markdown') },
              { value: 'text', label: t('helpModal.plainText') },
            ]}
          />
        </div>
        <Switch checked={preferences.copyDatePrefix} onChange={preferences.setCopyDatePrefix}>
          {t('helpModal.copyDatePrefixLabel')}
        </Switch>
      </HelpCard>
      <div className="relative">
        <span
          role="img"
          title={t('helpModal.calendarLinkTip')}
          aria-label={t('helpModal.calendarLinkTip')}
          className="absolute top-6 -left-3.5 z-(--layer-lifted) hidden size-7 place-items-center rounded-full border border-line bg-raised text-(--tone) md:grid"
        >
          <LinkIcon className="size-3.5" />
        </span>
        <HelpCard
          icon={CalendarIcon}
          title={t('calendar.title')}
          feature="calendar"
          text={
            <>
              {t('helpModal.calendarDesc')}
              <ul className="mt-3 grid gap-1.5">
                {CALENDAR_POINTS.map((point) => (
                  <li key={point} className="flex gap-2">
                    <CheckIcon className="mt-0.5 size-3.5 shrink-0 text-(--tone)" />
                    {t(point)}
                  </li>
                ))}
              </ul>
            </>
          }
        />
      </div>
    </>
  );
}

/**
 * Names of translations, shown in this order as a list with check marks. Each one is also the
 * React key of its line, so none may appear twice.
 */
const CALENDAR_POINTS = [
  'helpModal.calendarVisual',
  'helpModal.energyForecast',
  'helpModal.taskPlanning',
] as const;
