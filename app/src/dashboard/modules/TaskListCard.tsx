import { memo } from 'react';
import type { ModuleId } from '../../records/layout/layoutItems';
import { lazyWithRetry } from '../../services/lazyWithRetry';
import type { BrainDumpProps } from '../../tasks/braindump/brainDumpProps';
import type { TaskLists } from '../../tasks/taskLists';
import { ComponentSkeleton } from '../../ui/ComponentSkeleton';
import { useDashboardTasks } from './DashboardTasks';

const BrainDump = lazyWithRetry(
  () => import('../../tasks/braindump/BrainDump'),
  'brain-dump',
  <ComponentSkeleton />,
  'first',
);
/** Loads at once, since the first screen and all other modules wait for the task list. */
export const taskListLoaded = BrainDump.preload();

type TaskListCardProps = Omit<BrainDumpProps, keyof TaskLists | 'toggleMaximize'> & {
  toggleModuleMaximize: (id: ModuleId) => void;
};

export const TaskListCard = memo(function TaskListCard({
  toggleModuleMaximize,
  shortcuts,
  ...props
}: TaskListCardProps) {
  const lists = useDashboardTasks();
  // The dashboard handles the shortcut to the task list itself, as it may have to end zen mode first.
  const ownShortcuts = { toggleSoloMode: shortcuts?.toggleSoloMode };
  return (
    <BrainDump
      {...lists}
      {...props}
      shortcuts={ownShortcuts}
      toggleMaximize={() => toggleModuleMaximize('brainDump')}
    />
  );
});
