import { ClockIcon } from 'lucide-react';
import { useTranslation } from 'react-i18next';
import { useToday } from '../hooks/useToday';
import { Badge } from '../ui/Badge';
import { formatRelativeTime } from '../utils/dateUtils';

type DueDateBadgeProps = {
  date: string | null | undefined;
  /** On which side of its text the badge stands. */
  position?: 'before' | 'after';
  label?: string;
};

export function DueDateBadge({ date, position = 'after', label }: DueDateBadgeProps) {
  const { t } = useTranslation();
  // Renders again at midnight, when a date that was "tomorrow" becomes "today".
  useToday();
  if (!date) return null;
  return (
    <Badge tone="note" className={`whitespace-nowrap ${position === 'before' ? 'me-2' : 'ms-2'}`}>
      <ClockIcon />
      <time dateTime={date}>{label ?? formatRelativeTime(date, t)}</time>
    </Badge>
  );
}
