/*
 * Lists the help cards for energy, calm and motivation, some with a link to a page of their own
 * and some with a switch. The values and their setters come from the caller, so the section keeps
 * no state. The last card holds the difficulty control, which translates between the stored number
 * and the three named levels.
 */
import {
  AudioLinesIcon,
  LifeBuoyIcon,
  MessageSquareQuoteIcon,
  RadarIcon,
  SparklesIcon,
  UtensilsIcon,
  WindIcon,
} from 'lucide-react';
import { useTranslation } from 'react-i18next';
import { SegmentedControl } from '../../../ui/SegmentedControl';
import type { Preferences } from '../../usePreferences';
import { HelpCard } from './HelpCard';

export type MindSectionProps = {
  preferences: Preferences;
  /**
   * Passed beside preferences because the reframer's switch has a value and a setter of its own.
   */
  showReframer: boolean;
  setShowReframer: (shown: boolean) => void;
};

export function MindSection({ preferences, showReframer, setShowReframer }: MindSectionProps) {
  const { t } = useTranslation();
  return (
    <>
      <HelpCard
        icon={UtensilsIcon}
        title={t('helpModal.energyMenu')}
        feature="energy-menu"
        text={
          <>
            {t('helpModal.energyMenuDesc')}
            <br />
            {t('helpModal.energyMenuSub')}
          </>
        }
      />
      <HelpCard
        icon={RadarIcon}
        title={t('helpModal.hormoneRadar')}
        text={t('helpModal.hormoneRadarDesc')}
        feature="hormone-radar"
      />
      <HelpCard
        icon={WindIcon}
        title={t('helpModal.breathBall')}
        text={t('helpModal.breathBallDesc')}
        feature="breath-orb"
      />
      <HelpCard
        icon={AudioLinesIcon}
        title={t('helpModal.brainMute')}
        text={t('helpModal.brainMuteDesc')}
      />
      <HelpCard
        icon={LifeBuoyIcon}
        title={t('helpModal.sosMode')}
        text={t('helpModal.sosModeDesc')}
        toggle={{ checked: preferences.showStuckSOS, onChange: preferences.setShowStuckSOS }}
      />
      <HelpCard
        icon={MessageSquareQuoteIcon}
        title={t('helpModal.reframer')}
        text={t('helpModal.reframerDesc')}
        toggle={{ checked: showReframer, onChange: setShowReframer }}
      />
      <HelpCard
        icon={SparklesIcon}
        title={t('helpModal.xpSystem')}
        text={t('helpModal.xpSystemDesc')}
      >
        <Difficulty {...preferences} />
      </HelpCard>
    </>
  );
}

/**
 * Gets all preferences spread as props, but uses just the multiplier and its setter.
 */
function Difficulty({ xpMultiplier, setXpMultiplier }: Preferences) {
  const { t } = useTranslation();
  // Compares with a tolerance, since a stored fraction may not be exact: 0.6000000000000001 still
  // selects '0.6'. A value such as 0.5 is 0.1 away from the nearest level, so no level is
  // selected, but the number beside the control still shows 0.5x.
  const current = DIFFICULTIES.find(({ value }) => Math.abs(Number(value) - xpMultiplier) < 0.01);
  return (
    <div className="flex flex-wrap items-center gap-3">
      <SegmentedControl
        label={t('helpModal.difficulty')}
        value={current?.value ?? ''}
        onChange={(value) => setXpMultiplier(Number(value))}
        options={DIFFICULTIES.map(({ value, name }) => ({ value, label: t(name) }))}
      />
      <span className="text-muted text-note tabular-nums">{xpMultiplier.toFixed(1)}x</span>
    </div>
  );
}

/**
 * The values are strings for the segmented control, and Number turns them back before they are
 * stored. Keep them more than 0.02 apart, or one multiplier could fit two levels and the first
 * would win. A harder level has a smaller multiplier.
 */
const DIFFICULTIES = [
  { value: '1', name: 'helpModal.easy' },
  { value: '0.6', name: 'helpModal.normal' },
  { value: '0.2', name: 'helpModal.hard' },
] as const;
