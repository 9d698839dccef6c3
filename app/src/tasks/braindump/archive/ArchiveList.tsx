/*
 * Splits the tasks into days and renders them in portions, so that a long archive opens quickly.
 * The row hook says how many tasks may be mounted, and that number is spread over the days from
 * the top.
 */
import { type ComponentProps, memo } from 'react';
import { useTranslation } from 'react-i18next';
import { useMountedRows } from '../../../hooks/useMountedRows';
import { EmptyState } from '../../../ui/EmptyState';
import { ScrollArea } from '../../../ui/ScrollArea';
import { ArchiveDay } from './ArchiveDay';
import { groupByDay } from './archiveDays';

/**
 * Everything except `tasks` is handed on to the days as it is.
 */
type ArchiveListProps = Omit<ComponentProps<typeof ArchiveDay>, 'day' | 'mounted'>;

/** How many tasks are rendered at first. They fill the view; more would delay it. */
const FIRST_ROWS = 16;

export const ArchiveList = memo(function ArchiveList({ tasks, ...shown }: ArchiveListProps) {
  const { t } = useTranslation();
  const days = groupByDay(tasks);
  const { count, endRef, isComplete } = useMountedRows(tasks.length, FIRST_ROWS);

  // This return has to stay below the hooks, which must run for an empty list too.
  if (!tasks.length) return <EmptyState title={t('brainDump.noRecords')} />;
  // `before` is how many tasks stand ahead of a day. With a count of 16 and days of 10 and 12
  // tasks, the second day mounts min(16 - 10, 12) = 6, and a third day, with 22 before it, is left
  // out.
  return (
    <ScrollArea as="ol" axis="managed" className="-mx-2 -mb-5 min-h-0 grow px-2 pb-5">
      {days
        .filter(({ before }) => before < count)
        .map(({ day, tasks, before }) => (
          <ArchiveDay
            key={day}
            day={day}
            tasks={tasks}
            mounted={Math.min(count - before, tasks.length)}
            {...shown}
          />
        ))}
      {!isComplete && <li ref={endRef} aria-hidden />}
    </ScrollArea>
  );
});
