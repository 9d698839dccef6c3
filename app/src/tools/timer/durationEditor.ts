const MINUTE = 60_000;
const DAY = 24 * 60 * MINUTE;
const LONGEST_MINUTES = 720;

/** How long the next run is to last, and the instant of its end where that was chosen. */
export type RunChoice = { minutes: number; target: number | null };

/** What was typed, as it stands in the fields. */
export type DurationDraft = { type: 'duration' | 'until'; minutes: string; end: string };

/** Answers null for an end that is no time of day. */
export function parseDurationEditor(
  { type, minutes, end }: DurationDraft,
  remaining: number,
  now: number,
): RunChoice | null {
  if (type === 'duration') {
    return { minutes: clampFocusMinutes(minutes, remaining / 60), target: null };
  }
  const [, hours, minute] = /^([01]\d|2[0-3]):([0-5]\d)$/.exec(end) ?? [];
  if (!minute) return null;
  const target = new Date(now);
  target.setHours(Number(hours), Number(minute), 0, 0);
  if (target.getTime() <= now) target.setDate(target.getDate() + 1);
  return chooseEnd(target.getTime(), now);
}

/** A damaged value, and 0, give way to the fallback. */
export function clampFocusMinutes(value: unknown, fallback: number): number {
  return Math.max(1, Math.min(LONGEST_MINUTES, Math.round(Number(value) || fallback)));
}

export function chooseEnd(target: number, now: number): RunChoice {
  return { minutes: Math.max(1, Math.ceil((target - now) / MINUTE)), target };
}

/** Moves a length or an end by minutes, and keeps an end within the next day. */
export function moveChoice(choice: RunChoice, minutes: number, now: number): RunChoice {
  if (choice.target === null) {
    return { minutes: clampFocusMinutes(choice.minutes + minutes, 1), target: null };
  }
  const earliest = Math.ceil((now + MINUTE) / MINUTE) * MINUTE;
  const target = choice.target + minutes * MINUTE;
  return chooseEnd(Math.max(earliest, Math.min(now + DAY - MINUTE, target)), now);
}

/** Puts in the colon that a numeric keyboard does not have. */
export function typeEndTime(typed: string): string {
  const text = typed.replace(/[^\d:]/g, '');
  if (text.includes(':') || text.length <= 2) return text;
  return `${text.slice(0, 2)}:${text.slice(2, 4)}`;
}

/** Hours and minutes as they are typed, in every language. */
export function formatClock(instant: number): string {
  return new Date(instant).toTimeString().slice(0, 5);
}
