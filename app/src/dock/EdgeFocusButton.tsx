/*
 * Turns the timer's status and a possible alert about a finished run into one button with its
 * label, tooltip and picture. An alert comes before everything else: it hides a failed or pending
 * command and changes the action to confirming. Otherwise a failure is shown if there is one, or
 * else the indicator with its ring and time. Each press goes to the same toggleTimer, so the texts
 * here only describe what it will do.
 */
import { CoffeeIcon, PartyPopperIcon, PauseIcon, TimerIcon } from 'lucide-react';
import { useTranslation } from 'react-i18next';
import type { EdgeDockState } from '../bridge/edgeDock';
import type { TimerStatus } from '../records/timer/timerStatus';
import { joinParts } from './edgeModules';
import { ModuleButton } from './ModuleButton';
import type { DockControls } from './useDockControls';

type EdgeFocusButtonProps = { dock: EdgeDockState; controls: DockControls };

/** Shows the timer. A press starts, pauses or continues it, or confirms the end of a run. */
export function EdgeFocusButton({ dock, controls }: EdgeFocusButtonProps) {
  const { t } = useTranslation();
  const { status, alert, toggleTimer } = controls;
  const { mode, state, formatted } = status;

  // An alert wins over an error, so the user can still see and confirm the end of the run.
  const hasFailed = dock.focusControlError && !alert;
  const title = t('focusPill.title');
  const action = t(alert ? 'common.confirm' : getAction(status));
  // The alert's own mode goes first, so the text names the run that ended, even if the status has
  // another mode by then.
  const isBreak = (alert?.mode ?? mode) === 'break';
  const done = t(isBreak ? 'focusPill.breakFinished' : 'focusPill.focusFinished');
  const modeName = t(isBreak ? 'focusPill.break' : 'focusPill.focus');
  // A lookup by state. Running shows only the time, while paused also says so in words.
  const progress = {
    idle: t('edgeDock.timerIdle'),
    paused: joinParts(t('edgeDock.timerPaused'), formatted),
    running: formatted,
    finished: done,
  }[state];

  return (
    <ModuleButton
      module="focus"
      opensByArrow
      busy={dock.focusCommandPending && !alert}
      aria-pressed={!alert && state === 'running'}
      aria-label={
        hasFailed
          ? joinParts(title, t('edgeDock.timerControlFailed'))
          : joinParts(title, ...(alert ? [done] : [modeName, progress]), action)
      }
      title={joinParts(action, t('edgeDock.openFocusHint'))}
      onClick={toggleTimer}
    >
      {hasFailed ? (
        <span role="status" className="edge-control-failed">
          {t('edgeDock.timerControlFailed')}
        </span>
      ) : alert ? (
        <span
          className="edge-focus-indicator has-timer edge-focus-complete"
          data-mode={alert.mode}
          data-state="finished"
        >
          <span className="edge-focus-halo" />
          <PartyPopperIcon size={23} strokeWidth={1.6} />
          <span className="edge-focus-time">{t('edgeDock.timerDone')}</span>
        </span>
      ) : (
        <TimerIndicator status={status} modeName={modeName} />
      )}
    </ModuleButton>
  );
}

/**
 * Idle and finished both end at the last line, so after a finished run the button offers a start
 * in the status's current mode.
 */
function getAction({ state, mode }: TimerStatus) {
  if (state === 'running') return 'common.pause';
  if (state === 'paused') return 'common.play';
  return mode === 'break' ? 'focusPill.startBreak' : 'focusPill.startFocus';
}

type TimerIndicatorProps = { status: TimerStatus; modeName: string };

/**
 * An idle timer has no ring and no time. In a break the name of the mode takes the place of the
 * time, and in focus mode that place stays empty.
 */
function TimerIndicator({ status, modeName }: TimerIndicatorProps) {
  // The ring's length is set to 100, so the fraction works as a percentage: 0.25 gives the dashes
  // '25 100', a quarter drawn and the rest a gap.
  const { mode, state, fraction, formatted } = status;
  const hasTimer = state !== 'idle';
  const ModeIcon = mode === 'break' ? CoffeeIcon : TimerIcon;
  return (
    <span
      className={`edge-focus-indicator ${hasTimer ? 'has-timer' : ''}`}
      data-mode={mode}
      data-state={state}
    >
      {hasTimer && (
        <svg className="edge-focus-ring" viewBox="0 0 36 36" aria-hidden="true">
          <circle cx="18" cy="18" r="16" />
          <circle
            cx="18"
            cy="18"
            r="16"
            pathLength={100}
            strokeDasharray={`${fraction * 100} 100`}
          />
        </svg>
      )}
      <ModeIcon size={22} strokeWidth={1.6} className="edge-focus-clock" />
      {state === 'paused' && <PauseIcon size={9} className="edge-focus-badge" />}
      <span className="edge-focus-time">{hasTimer ? formatted : mode === 'break' && modeName}</span>
    </span>
  );
}
