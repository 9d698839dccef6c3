import type { CapturedTask } from '../../../supabase/functions/_shared/brainDumpInput';
import type { CycleSettings } from '../../records/cycle/cycleSettings';
import type { Task, TaskId } from '../../records/task/task';
import type { ModuleProps } from '../../ui/moduleProps';

/** The changes that a page lets the calendar make. Those that are missing cannot be made there. */
export type CalendarActions = {
  /** Answers false when the task could not be stored. */
  onAddTask?: (text: string, fields: Partial<Task>) => boolean;
  /** For several lines. Answers false when the tasks could not be stored. */
  onAddTasks?: (tasks: readonly CapturedTask[]) => boolean;
  /** Returns a task to the list that another window has deleted while the user was writing in it here. */
  onReturnTask?: (task: Task) => boolean;
  onUpdateTask?: (id: TaskId, fields: Partial<Task>) => boolean;
  /** The same for many tasks with one write, by their ids as texts. */
  onUpdateTasks?: (fields: ReadonlyMap<string, Partial<Task>>) => boolean;
  onCompleteTask?: (id: TaskId, completedAt: string) => boolean;
  onUnarchiveTask?: (id: TaskId) => boolean;
  onCancelTask?: (id: TaskId) => boolean;
  onUncancelTask?: (id: TaskId) => boolean;
  onDeleteArchivedTask?: (id: TaskId) => boolean;
};

export type CalendarProps = CalendarActions &
  Pick<ModuleProps, 'isMaximized' | 'toggleMaximize' | 'titleControl' | 'isWidgetMode'> & {
    tasks?: readonly Task[];
    archivedTasks?: readonly Task[];
    cycleData?: Partial<CycleSettings> | null;
    initialView?: string;
    initialDayCount?: number;
  };
