/*
 * Draws one row of the result grid, either the typed text as a new task or an earlier task with
 * its state and age. The row's `source` decides the icon, the badge and the hint at the end.
 * Selection and mouse handling belong to the parent, which passes them in as props.
 */
import { ClockIcon, PlusIcon } from 'lucide-react';
import type { ComponentProps } from 'react';
import { getTaskLabel } from '../../records/reference/getTaskLabel';
import { Badge } from '../../ui/Badge';
import { Checkbox } from '../../ui/Checkbox';
import { formatRelative, type HistoryItem, type QuickAddRow } from './quickAddRows';

/**
 * All other props go to the `tr` after its own attributes, so a `className` given here would
 * replace the row's classes, not add to them.
 */
type QuickAddResultProps = ComponentProps<'tr'> & {
  row: QuickAddRow;
  isActive: boolean;
  onComplete: (item: HistoryItem) => void;
};

const SOURCE_LABELS = {
  waiting: { text: '等待保存', tone: 'warning' },
  active: { text: '进行中', tone: 'accent' },
  completed: { text: '已完成', tone: 'success' },
  archived: { text: '已归档', tone: 'neutral' },
  cancelled: { text: '已取消', tone: 'warning' },
} as const;

/** A new or earlier task. A press adds its text as a new task. */
export function QuickAddResult({ row, isActive, onComplete, ...props }: QuickAddResultProps) {
  const isNew = row.source === 'create';
  // Null only for a new row. A source that is missing from the table still gets a neutral badge.
  const label = isNew ? null : (SOURCE_LABELS[row.source] ?? { text: '历史', tone: 'neutral' });
  return (
    <tr
      aria-selected={isActive}
      className="flex cursor-pointer scroll-mt-12 items-center gap-2 rounded-control px-3 py-2 aria-selected:bg-sunken"
      {...props}
    >
      <td className="grid size-6 shrink-0 place-items-center text-muted">
        {row.source === 'active' ? (
          <Checkbox ariaLabel="完成任务" onChange={() => onComplete(row)} />
        ) : isNew ? (
          <PlusIcon className="size-4 text-accent-ink" />
        ) : (
          <ClockIcon className="size-4" />
        )}
      </td>
      <td className="min-w-0 flex-1">
        <p className={`truncate text-body ${isNew ? 'font-semibold' : ''}`}>{getTaskLabel(row)}</p>
        <p className="flex items-center gap-2 text-hint text-muted">
          {isNew || !label ? (
            '直接创建为一条新任务'
          ) : (
            <>
              <Badge tone={label.tone}>{label.text}</Badge>
              {formatRelative(row.updatedAt, Date.now())}
            </>
          )}
        </p>
      </td>
      <td className="shrink-0 text-hint text-muted">{isNew ? '立即创建' : '再次添加'}</td>
    </tr>
  );
}
