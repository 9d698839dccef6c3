/*
 * Connects the task list to page storage through three lists, one each for open, archived and
 * cancelled tasks. Props of the caller come last, so a test can replace any list, setter or the
 * silent sound.
 */
import BrainDump from '../../app/src/tasks/braindump/BrainDump';
import type { BrainDumpProps } from '../../app/src/tasks/braindump/brainDumpProps';
import { useTaskList } from '../../app/src/tasks/useTaskList';

/**
 * The sound is a function that also carries a method, so both are replaced.
 */
const playSound = Object.assign(() => undefined, { stopAll() {} });

/** Shows the task list with the stored tasks, as every page does. */
export function StoredBrainDump(props: Partial<BrainDumpProps>) {
  const [tasks, setTasks] = useTaskList('nefo-tasks');
  const [archivedTasks, setArchivedTasks] = useTaskList('nefo-archived-tasks');
  const [cancelledTasks, setCancelledTasks] = useTaskList('nefo-cancelled-tasks');
  return (
    <div className="h-150">
      <BrainDump
        {...{ tasks, setTasks, archivedTasks, setArchivedTasks, cancelledTasks, setCancelledTasks }}
        playSound={playSound}
        {...props}
      />
    </div>
  );
}
