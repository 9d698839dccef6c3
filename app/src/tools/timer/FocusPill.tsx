/*
 * Draws the focus timer's card and connects its controls to the run. `useFocusTimer` supplies the
 * shared state and the actions, `useDurationEditor` builds on it for changing the next run, and
 * commands and shortcuts act on the same timer. The middle of the card shows the dial, the editing
 * fields or the digital time, and the main button starts from the draft if one is open. What the
 * card itself keeps is only whether the settings are open; clock style, sound intensity and zen
 * state come from the parent.
 */
import {
  Maximize2Icon,
  Minimize2Icon,
  PauseIcon,
  PlayIcon,
  RotateCcwIcon,
  TimerIcon,
} from 'lucide-react';
import { useEffect, useLayoutEffect, useMemo, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import type { KeyCombo } from '../../records/appShortcuts';
import type { TimerState } from '../../records/timer/timerState';
import { formatSeconds } from '../../records/timer/timerStatus';
import { useGlobalShortcut } from '../../services/useGlobalShortcut';
import { Button } from '../../ui/Button';
import { Card } from '../../ui/Card';
import { ModuleHeaderButton } from '../../ui/ModuleHeaderButton';
import { ModuleTitleToggle } from '../../ui/ModuleTitleToggle';
import type { ModuleProps } from '../../ui/moduleProps';
import { Popover } from '../../ui/Popover';
import { SettingsToggleButton } from '../SettingsToggleButton';
import { DialFace } from './DialFace';
import { DurationFields } from './DurationFields';
import { createStatusFormats, getStatusLine } from './getStatusLine';
import { TimeDisplay } from './TimeDisplay';
import { MODE_ICONS, TimerAlertCover } from './TimerAlertCover';
import { type ClockStyle, TimerSettings } from './TimerSettings';
import { isCounting, isRunning } from './timerRun';
import { useDurationEditor } from './useDurationEditor';
import { FILL_STEPS, useFocusTimer } from './useFocusTimer';
import { useLowWindow } from './useLowWindow';
import { type CommandReceipt, type FocusTimerCommand, useTimerCommands } from './useTimerCommands';

/**
 * The part of the state that is reported to the parent. It leaves out the remaining time, which
 * would change every second.
 */
export type FocusTimerState = Pick<TimerState, 'active' | 'mode' | 'duration' | 'endTime'>;

export type FocusPillProps = Omit<
  ModuleProps,
  'isMaximized' | 'toggleMaximize' | 'pendingFocus' | 'onFocusApplied'
> & {
  onZenToggle: (isZen: boolean) => void;
  clockStyle?: ClockStyle;
  /**
   * Without this callback, a style picked in the settings has no effect here, since the value
   * belongs to the parent. The same goes for the sound intensity.
   */
  setClockStyle?: (clockStyle: ClockStyle) => void;
  soundIntensity?: number;
  setSoundIntensity?: (soundIntensity: number) => void;
  triggerTimer?: number;
  shortcuts?: { toggleFocusTimer?: KeyCombo };
  isStandalone?: boolean;
  /**
   * Recognised by its id: the same command passed again on a later render is not carried out
   * twice.
   */
  externalCommand?: FocusTimerCommand | null;
  onExternalCommandApplied?: (receipt: CommandReceipt) => void;
  onStateChange?: (state: FocusTimerState) => void;
};

/** The focus timer. All windows show the same run. */
export default function FocusPill({
  playSound,
  onZenToggle,
  isZen = false,
  clockStyle = 'analog',
  setClockStyle,
  soundIntensity = 0.6,
  setSoundIntensity,
  isLayoutEditing = false,
  triggerTimer = 0,
  shortcuts,
  isWidgetMode = false,
  isStandalone = false,
  titleControl,
  externalCommand = null,
  onExternalCommandApplied,
  onStateChange,
}: FocusPillProps) {
  const { t, i18n } = useTranslation();
  const timer = useFocusTimer({ playSound, soundIntensity, onZenToggle });
  const editor = useDurationEditor(timer);
  const { state, now, remaining, alert } = timer;
  const { mode, duration, active, endTime, untilTarget, pausedLeft, showClock } = state;
  // Kept until the language changes, as the card is drawn again with each new `now`.
  const formats = useMemo(() => createStatusFormats(i18n.language), [i18n.language]);
  const runs = isRunning(state);
  const isFocus = mode === 'focus';
  // In a low window, the dial would push the start button out of sight.
  const isLow = useLowWindow(titleControl ? 480 : 340) && isWidgetMode;
  // A low window shows the digital time even if the analog style is set. The setting itself is not
  // changed, so the dial returns once there is room.
  const isAnalog = clockStyle === 'analog' && !isLow;

  const [isSettingsOpen, setSettingsOpen] = useState(false);
  const card = useRef<HTMLElement>(null);
  // The popover needs the button's element as its trigger, which exists only after the first
  // render.
  const settings = useRef<HTMLButtonElement>(null);
  // Setting state while rendering makes React start this render over before anything is shown. The
  // condition is then false, so it does not repeat.
  if (isLayoutEditing && isSettingsOpen) setSettingsOpen(false);

  // Also closes the settings when a command starts the timer, so they do not cover the run.
  useTimerCommands({
    timer,
    externalCommand,
    onExternalCommandApplied,
    triggerTimer,
    onStart: () => setSettingsOpen(false),
  });
  // The last argument is true only for a widget whose layout is not being edited.
  useGlobalShortcut(
    shortcuts?.toggleFocusTimer,
    timer.toggleTimer,
    isWidgetMode && !isLayoutEditing,
  );

  // Reports once on mounting and then when one of these values changes. A callback that is new on
  // every render would be called on every render.
  useEffect(() => {
    onStateChange?.({ active, mode, duration, endTime });
  }, [onStateChange, active, mode, duration, endTime]);

  const idleTitle = isStandalone ? `${t('focusPill.title')} · Tavrin` : 'Tavrin';
  const counts = isCounting(state);
  // Sets only the title at rest and leaves it alone while the timer counts. The cleanup restores
  // it on unmounting, so no old countdown stays in the title.
  useLayoutEffect(() => {
    if (!counts) document.title = idleTitle;
    return () => {
      document.title = idleTitle;
    };
  }, [counts, idleTitle]);

  // A running end comes first, then a fixed target. Otherwise a chosen length is projected from
  // now: 900 seconds left at 10:24 gives 10:39. Without a choice, the dial gets null and shows no
  // end.
  const chosenEnd = endTime ?? untilTarget ?? (timer.hasChosen ? now + remaining * 1000 : null);
  // The share of the run that has passed, rounded to whole steps so that the fill moves only when
  // a step is reached. With 900 of 1500 seconds left it is about 0.4, and the fill is shifted down
  // by 60%. The lower limit keeps it at 0 if more time remains than `duration`.
  const elapsed = Math.max(0, Math.round((1 - remaining / duration) * FILL_STEPS) / FILL_STEPS);
  const ModeIcon = MODE_ICONS[mode];
  const ZenIcon = isZen ? Minimize2Icon : Maximize2Icon;
  const modeName = t(isFocus ? 'focusPill.focus' : 'focusPill.break');
  // Names the mode that a press leads to, while `modeName` names the present one. The button's
  // label for screen readers joins both.
  const switchLabel = t(isFocus ? 'focusPill.switchToBreak' : 'focusPill.switchToFocus');
  const startLabel = isFocus ? 'focusPill.startFocus' : 'focusPill.startBreak';
  const resumeLabel = isFocus ? 'focusPill.resumeFocus' : 'focusPill.resumeBreak';

  return (
    <Card
      ref={card}
      data-edge-module-surface={isWidgetMode || undefined}
      className={`relative isolate flex h-full flex-col ${
        isWidgetMode ? 'rounded-none border-0 shadow-none' : isZen ? 'ring-2 ring-accent' : ''
      } ${isLow ? 'px-4 py-3' : ''}`}
    >
      <div className="-z-(--layer-lifted) absolute inset-0 overflow-hidden rounded-[inherit]">
        <div
          // Moving it needs no layout, unlike resizing. In long runs it moves so slowly that a
          // transition would be invisible, and yet be drawn in every frame.
          style={{ translate: `0 ${100 - 100 * elapsed}%` }}
          className={`size-full ease-linear motion-reduce:transition-none ${runs && duration > SHORT_RUN ? '' : 'transition-[translate] duration-1000'} ${isFocus ? 'bg-accent-soft' : 'bg-success-soft'}`}
        />
      </div>
      {/* The alert covers these controls, so the keyboard must not reach them. */}
      <div inert={alert !== null} className="contents">
        {titleControl && (
          <h2 className="mb-2 flex">
            <ModuleTitleToggle icon={TimerIcon} control={titleControl}>
              {t('focusPill.title')}
            </ModuleTitleToggle>
          </h2>
        )}
        <header className="flex items-center justify-between gap-2">
          <ModuleHeaderButton
            title={switchLabel}
            aria-label={`${modeName} · ${switchLabel}`}
            onClick={timer.switchTimerMode}
            className={`rounded-full! ${isFocus ? 'bg-accent-soft text-accent-ink!' : 'bg-success-soft text-success-ink!'}`}
          >
            <ModeIcon aria-hidden />
            {modeName}
          </ModuleHeaderButton>
          <div className={`-me-2 flex items-center ${isStandalone ? '' : 'quiet'}`}>
            <SettingsToggleButton
              ref={settings}
              active={isSettingsOpen}
              aria-label={t('common.settings')}
              aria-haspopup="dialog"
              onClick={() => setSettingsOpen(!isSettingsOpen)}
              className={isStandalone ? 'h-11 min-w-11' : ''}
            />
            {isFocus && !isWidgetMode && (
              <ModuleHeaderButton
                title={t('focusPill.zenMode')}
                active={isZen}
                aria-pressed={isZen}
                onClick={(event) => {
                  // Keeps the click from also reaching handlers on the elements around the card.
                  event.stopPropagation();
                  // Goes through the timer instead of calling `onZenToggle` directly, so the timer
                  // knows about a change made by hand.
                  timer.switchZen(!isZen);
                }}
              >
                <ZenIcon aria-hidden />
              </ModuleHeaderButton>
            )}
            <ModuleHeaderButton title={t('common.reset')} onClick={timer.resetTimer}>
              <RotateCcwIcon aria-hidden />
            </ModuleHeaderButton>
          </div>
        </header>
        <div
          className={`grid grow justify-items-center ${isLow ? 'min-h-0 place-content-center-safe overflow-y-auto' : 'place-content-center gap-2 py-2'}`}
        >
          {isAnalog ? (
            <div
              className={isStandalone ? 'size-60 [@media(max-height:600px)]:size-45' : 'size-45'}
            >
              <DialFace
                now={Math.floor(now / DIAL_STEP) * DIAL_STEP}
                end={chosenEnd}
                mode={mode}
                readOnly={runs}
                label={showClock ? null : formatSeconds(remaining)}
                selectDuration={timer.selectDuration}
              />
            </div>
          ) : editor.draft ? (
            <DurationFields editor={editor} draft={editor.draft} now={now} />
          ) : (
            <TimeDisplay timer={timer} editor={editor} />
          )}
          <p className="min-h-4.5 text-center text-muted text-note tabular-nums">
            {getStatusLine({ timer, editor, isAnalog, isZen, t, formats })}
          </p>
        </div>
        <Button
          look={runs ? 'plain' : mode}
          aria-pressed={runs}
          // If the press took the focus, the editor would close before the click arrives.
          onMouseDown={(event) => event.preventDefault()}
          disabled={editor.draft !== null && !editor.choice}
          onClick={editor.draft ? editor.start : timer.toggleTimer}
          className="self-center"
        >
          {runs ? (
            <PauseIcon aria-hidden className="fill-current" />
          ) : (
            <PlayIcon aria-hidden className="fill-current" />
          )}
          {t(runs ? 'focusPill.pause' : pausedLeft === null ? startLabel : resumeLabel)}
        </Button>
      </div>

      {isSettingsOpen && settings.current && (
        <Popover
          label={t('common.settings')}
          trigger={settings.current}
          card={card.current}
          onClose={() => setSettingsOpen(false)}
          className="w-70"
        >
          <TimerSettings
            timer={timer}
            playSound={playSound}
            clockStyle={clockStyle}
            soundIntensity={soundIntensity}
            setSoundIntensity={setSoundIntensity}
            setClockStyle={(style) => {
              setClockStyle?.(style);
              // The fields are shown only with the digital style, but the start button follows the
              // draft in both. A draft left open behind the dial could keep the button disabled
              // with no field in sight to correct it.
              editor.close();
            }}
          />
        </Popover>
      )}
      {alert && <TimerAlertCover alert={alert} onConfirm={timer.confirmAlert} />}
    </Card>
  );
}

/** Up to this length in seconds, the movement is fast enough for a visible transition. */
const SHORT_RUN = 200;
/** Within this time in milliseconds, the dial's hand moves by less than a pixel. */
const DIAL_STEP = 10_000;
