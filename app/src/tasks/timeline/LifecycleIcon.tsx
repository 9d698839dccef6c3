import { BanIcon, Undo2Icon } from 'lucide-react';
import type { TimelineEntry } from './getTimelineEntries';

/** Nothing for what is no turn in a task's life. */
export function LifecycleIcon({ type }: Pick<TimelineEntry, 'type'>) {
  if (type === 'cancelled') return <BanIcon className="size-3.5 shrink-0 text-danger" />;
  return type === 'restored' && <Undo2Icon className="size-3.5 shrink-0 text-success" />;
}
