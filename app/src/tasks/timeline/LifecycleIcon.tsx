import { BanIcon, Undo2Icon } from 'lucide-react';
import type { TimelineEntry } from './getTimelineEntries';

/** The icon of a cancelled or restored task. Other entries have none. */
export function LifecycleIcon({ type }: Pick<TimelineEntry, 'type'>) {
  if (type === 'cancelled') return <BanIcon className="size-3.5 shrink-0 text-danger" />;
  return type === 'restored' && <Undo2Icon className="size-3.5 shrink-0 text-success" />;
}
