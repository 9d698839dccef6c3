import type { SavedFocus, TimerState } from '../../records/timer/timerState';
import { computeTimerStatus } from '../../records/timer/timerStatus';

const BREAK_SECONDS = 300;

/** Starts the next run, or continues the paused one. */
export function startRun(state: TimerState, now: number): TimerState {
  const resumed = state.pausedLeft === null ? null : state.session;
  const deadline = state.pausedLeft === null ? state.untilTarget : (resumed?.deadline ?? null);
  const isNewDeadline = deadline !== null && !resumed;
  return {
    ...state,
    endTime: deadline ?? now + getRemaining(state, now) * 1000,
    session: {
      kind: deadline === null ? 'duration' : 'until',
      deadline,
      elapsedMs: resumed?.elapsedMs ?? 0,
      runningSince: now,
    },
    duration: isNewDeadline ? Math.max(1, Math.ceil((deadline - now) / 1000)) : state.duration,
    pausedLeft: null,
    savedFocus: shelve(state.savedFocus),
    active: true,
  };
}

/** Starts a new focus run of this length, whatever the timer was doing. */
export function startFocus(state: TimerState, seconds: number, now: number): TimerState {
  return startRun({ ...resetRun(state), mode: 'focus', duration: seconds }, now);
}

export function pauseRun(state: TimerState, now: number): TimerState {
  const { session, endTime } = state;
  return {
    ...state,
    endTime: session?.kind === 'until' ? endTime : null,
    session: session && { ...session, elapsedMs: getRunningMs(state, now), runningSince: null },
    pausedLeft: getRemaining(state, now),
    active: false,
  };
}

export function resetRun(state: TimerState): TimerState {
  return {
    ...state,
    endTime: null,
    session: null,
    pausedLeft: null,
    untilTarget: null,
    savedFocus: shelve(state.savedFocus),
    active: false,
  };
}

/** Switches between focus and break. An interrupted focus run can be continued after the break. */
export function switchMode(state: TimerState, now: number): TimerState {
  const { mode, duration, savedFocus } = state;
  const idle = resetRun(state);
  if (mode === 'focus') {
    const timeLeft = getRemaining(state, now);
    const isInterrupted = timeLeft > 0 && timeLeft < duration;
    const saved = isInterrupted ? { timeLeft, duration } : null;
    return { ...idle, mode: 'break', duration: BREAK_SECONDS, savedFocus: saved };
  }
  return {
    ...idle,
    mode: 'focus',
    duration: savedFocus?.duration ?? getUsualSeconds(state, 'focus'),
    savedFocus: savedFocus && { ...savedFocus, isNext: true },
  };
}

/** Sets the length of the next run, or its end if there is a `target`. */
export function selectDuration(
  state: TimerState,
  minutes: number,
  target: number | null = null,
): TimerState {
  if (isRunning(state)) return state;
  return {
    ...resetRun(state),
    untilTarget: target,
    customMinutes: minutes,
    duration: minutes * 60,
  };
}

/** Prepares the run that follows an ended one, without starting it. */
export function completeRun(state: TimerState): TimerState {
  const other = state.mode === 'focus' ? 'break' : 'focus';
  const mode = state.autoBreak ? other : state.mode;
  return { ...resetRun(state), mode, duration: getUsualSeconds(state, mode) };
}

/**
 * Ends a run of fixed length that ran out while no window showed the timer, without an alert. Its
 * `session` stays: a window that was only suspended sees by it that nobody stopped the run.
 */
export function dropMissedRun(state: TimerState, now: number): TimerState {
  if (state.endTime === null || state.session?.kind === 'until') return state;
  return state.endTime > now
    ? { ...state, active: true }
    : { ...state, endTime: null, active: false };
}

/** Whether nobody paused, stopped or replaced the run. A new window that dropped it does not count. */
export function isSameRun(before: TimerState, after: TimerState): boolean {
  const since = after.session?.runningSince;
  return after.endTime === before.endTime || (!!since && since === before.session?.runningSince);
}

export function isRunning({ active, endTime }: TimerState): boolean {
  return active && endTime !== null;
}

/** A run with a chosen end comes nearer to it even while it is paused. */
export function isCounting(state: TimerState): state is TimerState & { endTime: number } {
  return state.endTime !== null && (state.active || state.session?.kind === 'until');
}

export function hasEnded(
  state: TimerState,
  now: number,
): state is TimerState & { endTime: number } {
  return isCounting(state) && state.endTime <= now;
}

/** The remaining seconds. */
export function getRemaining(state: TimerState, now: number): number {
  const { mode, duration, endTime, pausedLeft, savedFocus } = state;
  const left = pausedLeft ?? (savedFocus?.isNext ? savedFocus.timeLeft : null);
  const values = [mode, duration, endTime, isCounting(state), left];
  return computeTimerStatus(values, now).remaining;
}

/** How long the run lasted in seconds, without its pauses. */
export function getActualSeconds(state: TimerState, now: number): number {
  return state.session ? Math.floor(getRunningMs(state, now) / 1000) : state.duration;
}

function getRunningMs({ session, endTime }: TimerState, now: number): number {
  if (!session) return 0;
  const { elapsedMs, runningSince } = session;
  if (runningSince === null) return elapsedMs;
  return elapsedMs + Math.max(0, Math.min(now, endTime ?? now) - runningSince);
}

/** Keeps an interrupted focus run for after the next break, but not for the next run. */
function shelve(saved: SavedFocus | null): SavedFocus | null {
  return saved && { timeLeft: saved.timeLeft, duration: saved.duration };
}

function getUsualSeconds({ customMinutes, breakMinutes }: TimerState, mode: TimerState['mode']) {
  return (mode === 'focus' ? customMinutes || 25 : breakMinutes || 5) * 60;
}
