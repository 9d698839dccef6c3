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
/** The first screen waits for it, and everything else on the dashboard too. */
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
  // The dashboard itself hears the key that leads here, since it may have to leave zen mode first.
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
