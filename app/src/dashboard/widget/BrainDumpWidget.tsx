import BrainDump from '../../tasks/braindump/BrainDump';
import type { BrainDumpProps } from '../../tasks/braindump/brainDumpProps';
import { useTaskLists } from '../../tasks/useTaskLists';
import { usePreferences } from '../usePreferences';

type BrainDumpWidgetProps = Pick<
  BrainDumpProps,
  | 'playSound'
  | 'pendingFocus'
  | 'isZen'
  | 'isMaximized'
  | 'titleControl'
  | 'initialView'
  | 'autoFocusOnMaximize'
>;

/** The user's task list for a page or window that shows nothing else. */
export default function BrainDumpWidget(props: BrainDumpWidgetProps) {
  const lists = useTaskLists();
  const { xpMultiplier, copyFormat, copyDatePrefix, shortcuts } = usePreferences();
  return (
    <BrainDump
      {...lists}
      {...{ xpMultiplier, copyFormat, copyDatePrefix, shortcuts }}
      {...props}
      isWidgetMode
    />
  );
}
