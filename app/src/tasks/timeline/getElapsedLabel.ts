import { LEGACY_DATE_REGEX } from '../../utils/dateUtils';

export type ElapsedMode = 'auto' | 'months' | 'days';

type TimedEntry = { value: unknown; date: Date | number | null };

const HOUR = 3_600_000;

/**
 * The text for the time between the first and the last entry: its key below `pasteBoard.links`, and the
 * number in it. `days` is the number of calendar days between the two.
 */
export function getElapsedLabel(
  entries: readonly TimedEntry[],
  days: number,
  /** True means `days`. */
  mode: ElapsedMode | true = 'auto',
) {
  const times = entries.map(({ date }) => Number(date));
  const elapsed = Math.max(...times) - Math.min(...times);
  const isTimed = entries.every(({ value }) => !LEGACY_DATE_REGEX.test(String(value)));
  if (isTimed && elapsed > 0 && elapsed < 24 * HOUR) {
    if (elapsed < HOUR) return { key: 'referenceElapsedLessHour' } as const;
    const count = Math.floor(elapsed / (HOUR / 10)) / 10;
    return { key: 'referenceElapsedHours', count } as const;
  }
  if (mode !== 'months') {
    if (mode !== 'auto' || days < 30) return { key: 'referenceElapsedDays', count: days } as const;
    if (days >= 330) return { key: 'referenceApproxYears', count: atLeastOne(days / 365) } as const;
  }
  return { key: 'referenceApproxMonths', count: atLeastOne(days / 30) } as const;
}

function atLeastOne(count: number): number {
  return Math.max(1, Math.round(count));
}
