/*
 * Chooses one text for the line under the clock by going through the states in order of priority.
 * What the user is editing comes first, then a paused run, then the cases by what the clock shows.
 * The order matters, as later branches rely on earlier ones having returned. It only reads its
 * inputs, so the caller must pass a current `now`.
 */
import type { TFunction } from 'i18next';
import { chooseEnd, formatClock } from './durationEditor';
import { isRunning } from './timerRun';
import type { DurationEditor } from './useDurationEditor';
import type { FocusTimer } from './useFocusTimer';

type StatusLineOptions = {
  timer: Pick<FocusTimer, 'state' | 'now' | 'remaining' | 'hasChosen'>;
  editor: Pick<DurationEditor, 'draft' | 'choice'>;
  isAnalog: boolean;
  isZen: boolean;
  t: TFunction;
  formats: StatusFormats;
};

/** The line below the clock, which adds what the clock does not show: the end or the length of a run. */
export function getStatusLine({
  timer: { state, now, remaining, hasChosen },
  editor: { draft, choice },
  isAnalog,
  isZen,
  t,
  formats,
}: StatusLineOptions): string {
  const { mode, session, endTime, pausedLeft, untilTarget, showClock } = state;
  const about = (minutes: number) =>
    `${t('focusPill.approxDuration')} ${minutes}${t('focusPill.minuteUnit')}`;
  const endsAt = (instant: number) => `${t('focusPill.endsAt')} ${formats.time.format(instant)}`;

  // A choice wins over the draft, so the plain "end time" text appears only for a draft without a
  // choice. At 10:24, a length of 35 minutes gives the end 10:59.
  if (choice) {
    return choice.target ? about(choice.minutes) : endsAt(now + choice.minutes * 60_000);
  }
  if (draft) return t('focusPill.endTime');

  // Compared with null, because a pause with 0 seconds left is still a pause.
  if (!isRunning(state) && pausedLeft !== null) {
    const [minutes, seconds] = [Math.floor(remaining / 60), remaining % 60];
    const rest = session?.deadline
      ? t('focusPill.stillEndsAt', { time: formatClock(session.deadline) })
      : showClock && t('focusPill.remainingDuration', { minutes, seconds });
    return [t('focusPill.paused'), rest].filter(Boolean).join(' · ');
  }

  if (!showClock) {
    if (!isRunning(state)) return t('focusPill.ready');
    if (mode === 'break') return t('focusPill.recharging');
    return t(isZen ? 'focusPill.zenModeOn' : 'focusPill.focusing');
  }
  // `isRunning` already requires an end. The fallback only satisfies the type.
  if (isRunning(state)) return endsAt(endTime ?? now);
  // Counted again from `now`, since the stored duration dates from the moment of choosing.
  if (untilTarget) return about(chooseEnd(untilTarget, now).minutes);
  if (!hasChosen) return formats.day.format(now);
  if (isAnalog) return endsAt(now + remaining * 1000);
  return `${Math.max(1, Math.round(remaining / 60))}${t('focusPill.minuteUnit')}`;
}

export type StatusFormats = ReturnType<typeof createStatusFormats>;

/** Creating these takes longer than the rest of a render, so each screen keeps them. */
export function createStatusFormats(language: string) {
  return {
    time: new Intl.DateTimeFormat(language, { hour: '2-digit', minute: '2-digit' }),
    day: new Intl.DateTimeFormat(language, { month: 'long', day: 'numeric', weekday: 'short' }),
  };
}
