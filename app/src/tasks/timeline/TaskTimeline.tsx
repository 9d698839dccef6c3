import { useTranslation } from 'react-i18next';
import type { Task } from '../../records/task/task';
import { getTimelineEntries } from './getTimelineEntries';
import { ReferenceTimeline } from './ReferenceTimeline';

/** The days on which something happened to a task, and how long it took. */
export function TaskTimeline({ item }: { item: Task }) {
  const { t } = useTranslation();
  const entries = getTimelineEntries(item, t);
  if (!entries.length) return null;
  const days = entries.map(({ day }) => day);
  return (
    <ReferenceTimeline
      key={item.id}
      entries={entries}
      days={Math.max(...days) - Math.min(...days)}
    />
  );
}
