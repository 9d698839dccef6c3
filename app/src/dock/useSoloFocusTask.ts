import { useLayoutEffect, useReducer } from 'react';
import type { Task } from '../records/task/task';
import { listenToStorage, parseOr, readText } from '../storage/storedText';
import { readOpenTask } from '../tasks/useSoloMode';

const SOLO_FOCUS_KEYS = [
  'nefo-brain-solo-mode',
  'nefo-brain-focused-task-id',
  'nefo-tasks',
  'nefo-brain-dump-page',
];

/** The single task that solo mode shows. Null if the list shows all tasks. */
export function useSoloFocusTask(): Task | null {
  // Read only when storage changes, since the moving island renders this in every frame.
  const [task, follow] = useReducer(readSoloFocusTask, null, readSoloFocusTask);
  useLayoutEffect(() => {
    follow();
    return listenToStorage((key) => {
      if (key === null || SOLO_FOCUS_KEYS.includes(key)) follow();
    });
  }, []);
  return task;
}

function readSoloFocusTask(): Task | null {
  const isSolo = parseOr<unknown>(readText('nefo-brain-solo-mode'), false) === true;
  return isSolo ? readOpenTask(parseOr(readText('nefo-brain-focused-task-id'), null)) : null;
}
