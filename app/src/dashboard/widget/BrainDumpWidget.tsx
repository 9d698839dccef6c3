/*
 * Connects the task list to the stored tasks and preferences, so it works without the dashboard
 * around it.
 */
import BrainDump from '../../tasks/braindump/BrainDump';
import type { BrainDumpProps } from '../../tasks/braindump/brainDumpProps';
import { useTaskLists } from '../../tasks/useTaskLists';
import { usePreferences } from '../usePreferences';

/**
 * `pendingFocusSignal` is taken out of the other props and handed on as `pendingFocus`. The rest
 * are spread after the lists and preferences and would win over a prop of the same name.
 */
type BrainDumpWidgetProps = Pick<
  BrainDumpProps,
  'playSound' | 'isZen' | 'isMaximized' | 'titleControl' | 'initialView' | 'autoFocusOnMaximize'
> & { pendingFocusSignal?: BrainDumpProps['pendingFocus'] };

/** The task list for a page or window with a single module. */
export default function BrainDumpWidget({ pendingFocusSignal, ...props }: BrainDumpWidgetProps) {
  const lists = useTaskLists();
  const { xpMultiplier, copyFormat, copyDatePrefix, shortcuts } = usePreferences();
  return (
    <BrainDump
      {...lists}
      xpMultiplier={xpMultiplier}
      copyFormat={copyFormat}
      copyDatePrefix={copyDatePrefix}
      shortcuts={shortcuts}
      {...props}
      pendingFocus={pendingFocusSignal}
      isWidgetMode
    />
  );
}
