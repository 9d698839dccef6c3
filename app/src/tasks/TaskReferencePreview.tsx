/*
 * Reads the task, archive and cancelled lists from storage and hands them with their setters to
 * one BrainDump in widget mode, which is told the task to show.
 */
import type { TaskId } from '../records/task/task';
import type { PlaySound } from '../services/useSound';
import BrainDump from './braindump/BrainDump';
import { useTaskList } from './useTaskList';

type TaskReferencePreviewProps = { taskId: TaskId; playSound?: PlaySound };

/** Shows a single task from whichever list holds it, with everything that the task list can do with it. */
export default function TaskReferencePreview({
  taskId,
  playSound = SILENCE,
}: TaskReferencePreviewProps) {
  const [tasks, setTasks] = useTaskList('nefo-tasks');
  const [archivedTasks, setArchivedTasks] = useTaskList('nefo-archived-tasks');
  const [cancelledTasks, setCancelledTasks] = useTaskList('nefo-cancelled-tasks');
  // The key mounts BrainDump anew for another task id, so no state stays from the former task.
  return (
    <BrainDump
      key={taskId}
      previewTaskId={taskId}
      isWidgetMode
      tasks={tasks}
      setTasks={setTasks}
      archivedTasks={archivedTasks}
      setArchivedTasks={setArchivedTasks}
      cancelledTasks={cancelledTasks}
      setCancelledTasks={setCancelledTasks}
      playSound={playSound}
    />
  );
}

/**
 * Standing below the component is fine, since the default is read at render.
 */
const SILENCE: PlaySound = Object.assign(() => undefined, { stopAll() {} });
