import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { useStableFunctions } from '../../hooks/useStableFunctions';
import type { TimerState } from '../../records/timer/timerState';
import { formatSeconds } from '../../records/timer/timerStatus';
import type { PlaySound } from '../../services/useSound';
import { reportLocalFailure } from '../../storage/reportLocalFailure';
import { askToNotify, notify } from './notifications';
import { takeTurn } from './takeTurn';
import { clearTimerAlert, postTimerAlert } from './timerAlert';
import {
  completeRun,
  getActualSeconds,
  getRemaining,
  hasEnded,
  isCounting,
  isRunning,
  isSameRun,
  pauseRun,
  resetRun,
  selectDuration,
  startFocus,
  startRun,
  switchMode,
} from './timerRun';
import { MINUTE, SECOND, useBeat } from './useBeat';
import { useTimerAlert } from './useTimerAlert';
import { useTimerSounds } from './useTimerSounds';
import { useTimerState } from './useTimerState';

type FocusTimerOptions = {
  playSound: PlaySound;
  /** The volume of the alert. Up to 0.3 is soft, and at 1 the bell rings until the user confirms. */
  soundIntensity: number;
  onZenToggle: (isZen: boolean) => void;
};

/** The timer for a window that can also change it and announces the end of a run. */
export function useFocusTimer({ playSound, soundIntensity, onZenToggle }: FocusTimerOptions) {
  const { t, i18n } = useTranslation();
  const [state, changeTimer, readTimer] = useTimerState();
  const [now, setNow] = useState(Date.now);
  const [hasChosen, setChosen] = useState(false);

  const alert = useTimerAlert();
  const [ownAlertId, setOwnAlertId] = useState<number | null>(null);
  useTimerSounds({
    playSound,
    tickVolume: state.tickSound && isRunning(state) ? state.tickVolume : null,
    isRinging: alert?.strong === true && alert.id === ownAlertId,
  });

  useBeat(
    () => {
      const time = Date.now();
      if (isCounting(state)) document.title = getCountdown(state, time);
      // In most seconds only the title changes, so nothing is rendered.
      const hasMoved = (time - now) / SECOND > state.duration / FILL_STEPS - 0.5;
      const isSeen = !state.showClock || hasMoved || !isSameMinute(time, now);
      if (isSeen && !document.hidden) setNow(time);
      announceEnd(state);
    },
    isCounting(state) ? state.endTime : null,
    isCounting(state) || state.untilTarget ? SECOND : MINUTE,
  );

  const isShown = useRef(false);
  useEffect(() => {
    isShown.current = true;
    return () => {
      isShown.current = false;
    };
  }, []);

  /** This window entered zen mode for the run, and leaves it when any window ends that run. */
  const isZenForRun = useRef(false);
  const switchZen = (isZen: boolean) => {
    isZenForRun.current = isZen && readTimer().session !== null;
    onZenToggle(isZen);
  };

  // If this window was suspended at the end of the run, a new window may have dropped the run.
  const seen = useRef(state);
  const follow = useEffectEvent((state: TimerState) => {
    if (!isCounting(state)) announceEnd(seen.current);
    seen.current = state;
    if (isZenForRun.current && !state.session) switchZen(false);
  });
  useEffect(() => follow(state), [state]);

  const operations = useStableFunctions({
    toggleTimer() {
      const change = (state: TimerState, now: number) =>
        isRunning(state) ? pauseRun(state, now) : startRun(state, now);
      const next = changeTimer(change);
      if (next.active) welcomeRun(next);
      playSound('click');
    },
    startChosen(minutes: number, target: number | null) {
      setChosen(true);
      welcomeRun(
        changeTimer((state, now) => startRun(selectDuration(state, minutes, target), now)),
      );
      playSound('click');
    },
    startFocus(seconds: number) {
      welcomeRun(changeTimer((state, now) => startFocus(state, seconds, now)));
      playSound('click');
    },
    resetTimer() {
      clearTimerAlert();
      changeTimer(resetRun);
      switchZen(false);
    },
    switchTimerMode() {
      changeTimer(switchMode);
      switchZen(false);
      playSound('click');
    },
    selectDuration(minutes: number, target: number | null = null) {
      changeTimer((state) => selectDuration(state, minutes, target));
      setChosen(true);
    },
    changeSettings(settings: Partial<RunSettings>) {
      setNow(Date.now());
      changeTimer((state) => ({ ...state, ...settings }));
    },
    switchZen,
    confirmAlert() {
      if (alert) clearTimerAlert(alert.id);
      playSound('click');
    },
  });

  return {
    state,
    now,
    alert,
    remaining: getRemaining(state, now),
    /** Whether the user chose the next length or end in this window. */
    hasChosen,
    ...operations,
  };

  function welcomeRun({ mode }: TimerState) {
    askToNotify(soundIntensity);
    clearTimerAlert();
    if (mode === 'focus') switchZen(true);
  }

  function announceEnd(run: TimerState) {
    if (hasEnded(run, Date.now())) void takeTurn(() => announce(run));
  }

  /** Announces the end of a run. Returns false if another window has done so, or stopped the run. */
  function announce(run: TimerState & { endTime: number }): boolean {
    // Another window may have stopped the run while this one was suspended or waited for the lock.
    if (!isShown.current || !isSameRun(run, readTimer())) return false;
    const now = Date.now();
    const { endTime: id, mode, autoBreak } = run;
    const strong = soundIntensity >= 1;
    try {
      if (!postTimerAlert({ id, mode, strong, actualSeconds: getActualSeconds(run, now) }))
        return false;
    } catch (error) {
      // This window still shows the alert, though other windows may do so too.
      reportLocalFailure(error);
    }
    setOwnAlertId(id);
    changeTimer(completeRun);
    playAlert(playSound, soundIntensity);
    if (mode === 'focus') switchZen(false);

    const ended = autoBreak ? 'focusPill.focusEndedAuto' : 'focusPill.focusEnded';
    const message = t(mode === 'focus' ? ended : 'focusPill.breakEnded');
    const time = new Date(now).toLocaleTimeString(i18n.language);
    const title = t(mode === 'focus' ? 'focusPill.focusFinished' : 'focusPill.breakFinished');
    notify({ title, body: `${message} ${time}`, requireInteraction: strong }, soundIntensity);
    return true;
  }
}

/** The text for the page's title, which shows the countdown while another tab is open. */
function getCountdown(state: TimerState, now: number): string {
  const mode = state.mode === 'focus' ? 'Focus' : 'Break';
  return `${formatSeconds(getRemaining(state, now))} - ${mode}`;
}

/** The card fills up in this many steps, each of about a pixel. */
export const FILL_STEPS = 400;

const isSameMinute = (a: number, b: number) => Math.floor(a / MINUTE) === Math.floor(b / MINUTE);

export type FocusTimer = ReturnType<typeof useFocusTimer>;

type RunSettings = Pick<TimerState, 'autoBreak' | 'showClock' | 'tickSound' | 'tickVolume'>;

/** Plays the sound for the end of a run at this volume. */
export function playAlert(playSound: PlaySound, soundIntensity: number) {
  const strong = soundIntensity >= 1 ? 'bell' : 'complete';
  playSound(soundIntensity <= 0.3 ? 'bird' : strong, soundIntensity);
}
