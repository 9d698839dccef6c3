import type { TFunction } from 'i18next';
import { CalendarIcon } from 'lucide-react';
import { useToday } from '../../../hooks/useToday';
import { formatDateForInput, formatRelativeTime } from '../../../utils/dateUtils';
import { getDayKey, getTimeOfDay } from '../calendarItems';

type DueChipProps = { dueDate: string | null | undefined; t: TFunction; className?: string };

/** A due date in words, such as "tomorrow". Its tooltip shows the date as it can be typed. */
export function DueChip({ dueDate, t, className = '' }: DueChipProps) {
  // Renders again at midnight, when a date that was "tomorrow" becomes "today".
  useToday();
  if (!dueDate) return null;
  const day = formatRelativeTime(getDayKey(dueDate), t);
  return (
    <span
      title={formatDateForInput(dueDate)}
      className={`inline-flex items-center gap-1 whitespace-nowrap rounded-full bg-surface/60 px-1.5 text-hint tabular-nums ${className}`}
    >
      <CalendarIcon className="size-3" />
      {day} {getTimeOfDay(dueDate)}
    </span>
  );
}
