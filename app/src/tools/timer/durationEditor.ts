const MINUTE = 60_000;
const DAY = 24 * 60 * MINUTE;
const LONGEST_MINUTES = 720;

/** The length of the next run, and its end time if the user chose one. */
export type RunChoice = { minutes: number; target: number | null };

/** The texts in the fields of the editor. */
export type DurationDraft = { type: 'duration' | 'until'; minutes: string; end: string };

/** Reads the fields. Null if the end is not a valid time. */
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

/** Rounds and limits a length. A damaged value or 0 is replaced by the fallback. */
export function clampFocusMinutes(value: unknown, fallback: number): number {
  return Math.max(1, Math.min(LONGEST_MINUTES, Math.round(Number(value) || fallback)));
}

export function chooseEnd(target: number, now: number): RunChoice {
  return { minutes: Math.max(1, Math.ceil((target - now) / MINUTE)), target };
}

/** Changes a length or an end time by some minutes. An end stays within the next 24 hours. */
export function moveChoice(choice: RunChoice, minutes: number, now: number): RunChoice {
  if (choice.target === null) {
    return { minutes: clampFocusMinutes(choice.minutes + minutes, 1), target: null };
  }
  const earliest = Math.ceil((now + MINUTE) / MINUTE) * MINUTE;
  const target = choice.target + minutes * MINUTE;
  return chooseEnd(Math.max(earliest, Math.min(now + DAY - MINUTE, target)), now);
}

/** Inserts the colon into a typed time, since a numeric keyboard has none. */
export function typeEndTime(typed: string): string {
  const text = typed.replace(/[^\d:]/g, '');
  if (text.includes(':') || text.length <= 2) return text;
  return `${text.slice(0, 2)}:${text.slice(2, 4)}`;
}

/** Formats a time as 09:05 in every language, as in the field for the end. */
export function formatClock(instant: number): string {
  return new Date(instant).toTimeString().slice(0, 5);
}
