import type { TaskId } from '../records/task/task';
import type { PlaySound } from '../services/useSound';
import BrainDump from './braindump/BrainDump';
import { useTaskList } from './useTaskList';

type TaskReferencePreviewProps = { taskId: TaskId; playSound?: PlaySound };

/** One task of the list, wherever it is stored now, with all that can be done with it there. */
export default function TaskReferencePreview({
  taskId,
  playSound = SILENCE,
}: TaskReferencePreviewProps) {
  const [tasks, setTasks] = useTaskList('nefo-tasks');
  const [archivedTasks, setArchivedTasks] = useTaskList('nefo-archived-tasks');
  const [cancelledTasks, setCancelledTasks] = useTaskList('nefo-cancelled-tasks');
  return (
    <BrainDump
      key={taskId}
      previewTaskId={taskId}
      isWidgetMode
      {...{ tasks, setTasks, archivedTasks, setArchivedTasks, cancelledTasks, setCancelledTasks }}
      playSound={playSound}
    />
  );
}

const SILENCE: PlaySound = Object.assign(() => undefined, { stopAll() {} });
