/*
 * Lets the user change the look, sounds and automatic break of the timer. It keeps no state of its
 * own: values arrive as props, and changes go out through `changeSettings` or the setters. Sound
 * controls also play a sample, so the user hears the chosen volume at once.
 */
import { Volume2Icon, VolumeXIcon } from 'lucide-react';
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import type { PlaySound } from '../../services/useSound';
import { ModuleHeaderButton } from '../../ui/ModuleHeaderButton';
import { SegmentedControl } from '../../ui/SegmentedControl';
import { Switch } from '../../ui/Switch';
import { askToNotify } from './notifications';
import { type FocusTimer, playAlert } from './useFocusTimer';

export type ClockStyle = 'analog' | 'digital';

/**
 * The two setters are optional. Without them, their controls still render, but a choice changes no
 * value.
 */
type TimerSettingsProps = {
  timer: FocusTimer;
  playSound: PlaySound;
  clockStyle: ClockStyle;
  setClockStyle?: (clockStyle: ClockStyle) => void;
  soundIntensity: number;
  setSoundIntensity?: (soundIntensity: number) => void;
};

export function TimerSettings({
  timer: { state, changeSettings },
  playSound,
  clockStyle,
  setClockStyle,
  soundIntensity,
  setSoundIntensity,
}: TimerSettingsProps) {
  const { t } = useTranslation();
  const { showClock, tickSound, tickVolume, autoBreak } = state;
  // Muting shows the slider at 0, while `tickVolume` keeps the last audible value for the next
  // time the sound is switched on.
  const volume = tickSound ? tickVolume : 0;
  // Plays the sample when the slider is released, not for each step of a drag. At 0 it stays
  // silent.
  const tick = () => volume > 0 && playSound('tick', volume);

  return (
    <div className="grid grid-cols-[minmax(0,1fr)] gap-1 px-0.5">
      <SettingsRow label={t('focusPill.clockAppearance')}>
        <SegmentedControl
          label={t('helpModal.clockStyle')}
          value={clockStyle}
          onChange={(clockStyle) => setClockStyle?.(clockStyle)}
          options={[
            { value: 'analog', label: t('helpModal.analog') },
            { value: 'digital', label: t('helpModal.digital') },
          ]}
          className={COMPACT}
        />
      </SettingsRow>
      <SettingsRow label={t('focusPill.displayContent')}>
        <SegmentedControl
          label={t('focusPill.displaySettings')}
          value={showClock ? 'clock' : 'countdown'}
          onChange={(content) => changeSettings({ showClock: content === 'clock' })}
          options={[
            { value: 'clock', label: t('focusPill.currentTime') },
            { value: 'countdown', label: t('focusPill.countdown') },
          ]}
          className={COMPACT}
        />
      </SettingsRow>
      <SettingsRow label={t('focusPill.tickSound')}>
        <ModuleHeaderButton
          aria-label={t('focusPill.tickSound')}
          aria-pressed={tickSound}
          active={tickSound}
          onClick={() => {
            // A stored volume of 0 would switch on a sound that nobody hears, so it is replaced by
            // 0.8.
            const heard = tickVolume || 0.8;
            // `tickSound` is still the value from before the press. The volume is written only
            // when switching on.
            changeSettings({ tickSound: !tickSound, ...(!tickSound && { tickVolume: heard }) });
            // Uses `heard`, since `volume` is still 0 in this render.
            if (!tickSound) playSound('tick', heard);
          }}
        >
          {tickSound ? <Volume2Icon /> : <VolumeXIcon />}
        </ModuleHeaderButton>
        <input
          type="range"
          min={0}
          max={100}
          step={1}
          aria-label={t('focusPill.tickVolume')}
          value={Math.round(volume * 100)}
          onChange={({ target }) => {
            const volume = Number(target.value) / 100;
            // Position 35 stores 0.35 and switches the sound on. Position 0 only switches it off
            // and leaves `tickVolume` alone, so that the button can bring the last volume back.
            changeSettings({ tickSound: volume > 0, ...(volume > 0 && { tickVolume: volume }) });
          }}
          onPointerUp={tick}
          onKeyUp={({ key }) => RANGE_KEYS.test(key) && tick()}
          className="min-w-0 grow accent-accent"
        />
      </SettingsRow>
      <Switch checked={autoBreak} onChange={(autoBreak) => changeSettings({ autoBreak })}>
        {t('focusPill.autoRestCompact')}
      </Switch>
      <SettingsRow label={t('focusPill.completionAlert')}>
        <SegmentedControl
          label={t('focusPill.completionAlert')}
          value={String(soundIntensity)}
          onChange={(choice) => {
            // The control works with texts, so '0.6' becomes 0.6 here. A stored intensity must
            // match one of the options as text to appear selected.
            const intensity = Number(choice);
            setSoundIntensity?.(intensity);
            playAlert(playSound, intensity);
            // Asks only above 0.3, so the soft choice never opens a permission prompt. Browsers
            // may demand a user action for the prompt, and this choice is one.
            askToNotify(intensity);
          }}
          options={[
            { value: '0.3', label: t('focusPill.alertSoft') },
            { value: '0.6', label: t('focusPill.alertNormal') },
            { value: '1', label: t('focusPill.alertStrong') },
          ]}
          className={COMPACT}
        />
      </SettingsRow>
    </div>
  );
}

type SettingsRowProps = { label: string; children: ReactNode };

function SettingsRow({ label, children }: SettingsRowProps) {
  return (
    <div className="flex min-h-10 items-center gap-2">
      <span className="w-16 shrink-0 text-hint text-muted">{label}</span>
      <div className="flex min-w-0 grow items-center gap-1">{children}</div>
    </div>
  );
}

/** In the narrowest cards, the controls have little room beside their labels. */
const COMPACT = 'grow *:grow *:justify-center *:px-0.5! *:text-hint';
/**
 * The keys that move a slider. Others, such as Tab on reaching it, must not play the sample.
 */
const RANGE_KEYS = /^(Arrow|Page|Home|End)/;
