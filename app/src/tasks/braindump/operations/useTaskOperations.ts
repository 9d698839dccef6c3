/*
 * Joins the edit, archive, copy and toggle operations into the one object that a task list uses.
 * The operations are created once and kept while the setters and `playSound` stay the same, so
 * they read anything else that changes between renders from `latest`. All mounted lists share the
 * same undoable deletions.
 */
import { type RefObject, useLayoutEffect, useMemo, useRef } from 'react';
import { useFlashId } from '../../../hooks/useFlashId';
import type { Task } from '../../../records/task/task';
import { copyText } from '../../../services/copyText';
import type { SoundName } from '../../../services/sounds';
import { createStoredTaskLists, type StoredTaskLists } from '../../createStoredTaskLists';
import type { TaskLists } from '../../taskLists';
import { useToggleTask } from '../../useToggleTask';
import type { TaskOperations, UndoableDeletion } from '../taskOperations';
import { createArchiveOperations } from './createArchiveOperations';
import { createEditOperations } from './createEditOperations';
import { type CopySettings, formatCopiedTasks } from './formatCopiedTasks';

type TaskOperationOptions = TaskLists &
  CopySettings & {
    playSound: (name: SoundName) => void;
    addXP?: (points: number) => void;
    xpMultiplier?: number;
  };

export type OperationContext = {
  lists: StoredTaskLists;
  /** The options of the last render. */
  latest: RefObject<TaskOperationOptions>;
  undos: RefObject<readonly UndoableDeletion[]>;
  play: (name: SoundName) => void;
};

/**
 * Kept outside of the component, which is mounted anew when it is maximised, so that a deletion can
 * still be undone then.
 */
const undos: OperationContext['undos'] = { current: [] };

export function useTaskOperations(options: TaskOperationOptions): TaskOperations {
  const { setTasks, setArchivedTasks, setCancelledTasks, playSound } = options;
  const latest = useRef(options);
  // Set once the render is committed and before the browser paints, so an abandoned render leaves
  // no options behind.
  useLayoutEffect(() => {
    latest.current = options;
  });

  const [copiedKey, markCopied] = useFlashId<string>();
  const toggleTask = useToggleTask(options.tasks, setTasks, playSound);

  // The copy settings and `addXP` are no dependencies. Code in here has to take them from
  // `latest`, or it would keep old values.
  const operations = useMemo(() => {
    const lists = createStoredTaskLists({ setTasks, setArchivedTasks, setCancelledTasks });
    const context: OperationContext = { lists, latest, undos, play: playSound };
    return {
      ...createEditOperations(context),
      ...createArchiveOperations(context),
      async copyTasks(copied: readonly Task[] | Task | string, copyKey: string) {
        try {
          const isText = typeof copied === 'string';
          // A string is copied unchanged. `flat` makes a list of a single task and leaves a list
          // of tasks as it is.
          await copyText(isText ? copied : formatCopiedTasks([copied].flat(), latest.current));
          // Reached only when the copy succeeded; a rejected one goes to `catch` and marks
          // nothing.
          markCopied(copyKey);
          playSound('success');
        } catch (error) {
          console.error('Error copying tasks', error);
          playSound('error');
        }
      },
    };
  }, [setTasks, setArchivedTasks, setCancelledTasks, playSound, markCopied]);

  // These two can change with a render, so they are added outside of the memo.
  return { ...operations, toggleTask, copiedKey };
}
