import { createContext, useEffect, useState } from 'react';
import { useStableFunctions } from '../../hooks/useStableFunctions';
import type { Task } from '../../records/task/task';
import { idEquals } from '../../utils/taskIdentity';
import { createTextDrafts, type StoreDraft, type TextDrafts } from './textDrafts';

/** The drafts of the module around. Without one, none is stored. */
export const TextDraftsContext = createContext<TextDrafts>(createTextDrafts(() => false));

/**
 * Holds what is being written in a module's tasks. Rows come and go with whatever another window
 * does, and a text waits until its row comes back.
 */
export function useTextDrafts(tasks: readonly Task[], store: StoreDraft): TextDrafts {
  const latest = useStableFunctions({ store });
  const [drafts] = useState(() => createTextDrafts(latest.store));

  // A task that another window put away takes its text along.
  useEffect(() => {
    for (const { taskId } of drafts.list()) {
      if (!tasks.some(({ id }) => idEquals(id, taskId))) drafts.save(taskId, true);
    }
  }, [drafts, tasks]);

  useEffect(() => {
    const saveAll = () => {
      for (const { taskId } of drafts.list()) drafts.save(taskId, true);
    };
    window.addEventListener('pagehide', saveAll);
    return () => {
      window.removeEventListener('pagehide', saveAll);
      saveAll();
    };
  }, [drafts]);

  return drafts;
}
