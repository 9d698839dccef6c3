import { ClockIcon } from 'lucide-react';
import { useTranslation } from 'react-i18next';
import { useToday } from '../hooks/useToday';
import { Badge } from '../ui/Badge';
import { formatRelativeTime } from '../utils/dateUtils';

type DueDateBadgeProps = {
  date: string | null | undefined;
  /** Where the badge stands beside the text that it belongs to. */
  position?: 'before' | 'after';
  label?: string;
};

export function DueDateBadge({ date, position = 'after', label }: DueDateBadgeProps) {
  const { t } = useTranslation();
  // At midnight, tomorrow becomes today.
  useToday();
  if (!date) return null;
  return (
    <Badge tone="note" className={`whitespace-nowrap ${position === 'before' ? 'me-2' : 'ms-2'}`}>
      <ClockIcon />
      <time dateTime={date}>{label ?? formatRelativeTime(date, t)}</time>
    </Badge>
  );
}
