import {
  createContext,
  useEffect,
  useLayoutEffect,
  useMemo,
  useState,
  useSyncExternalStore,
} from 'react';
import { usePageLeave } from '../../hooks/usePageLeave';
import { useStableFunctions } from '../../hooks/useStableFunctions';
import type { Task } from '../../records/task/task';
import { listenToDrafts } from '../../storage/leftDrafts';
import { idEquals } from '../../utils/taskIdentity';
import {
  applyDraft,
  createTextDrafts,
  getUnsavedTexts,
  type StoreDraft,
  subscribe,
  type TextDrafts,
} from './textDrafts';

/** The texts that are being edited in the module around. Without such a module, none can be stored. */
export const TextDraftsContext = createContext<TextDrafts>(
  createTextDrafts('nefo-edited-draft:list', () => false),
);

/**
 * Holds the texts that the user is editing in the tasks of a module. If another window removes a
 * row from the view, its text is kept until the row comes back.
 */
export function useTextDrafts(
  module: 'list' | 'archive' | 'calendar',
  tasks: readonly Task[],
  store: StoreDraft,
): TextDrafts {
  const latest = useStableFunctions({ store });
  const [drafts] = useState(() => createTextDrafts(`nefo-edited-draft:${module}`, latest.store));

  // If a task left the list in another window, its edited text is stored with it.
  useEffect(() => {
    for (const draft of drafts.list()) {
      const isGone = !tasks.some(({ id }) => idEquals(id, draft.taskId));
      if (isGone && drafts.isWrittenHere(draft.taskId)) drafts.leave(draft);
    }
  }, [drafts, tasks]);

  // Before the next event, which may store what was typed in the newer text.
  useLayoutEffect(() => drafts.follow(tasks), [drafts, tasks]);

  usePageLeave(() => drafts.list().forEach(drafts.leave), drafts.lookAway);

  useLayoutEffect(() => listenToDrafts(drafts.takeOver), [drafts]);

  return drafts;
}

/** The tasks with the texts that could not be stored, for rows that show a text without its editor. */
export function useUnsavedTexts(tasks: readonly Task[]): readonly Task[] {
  const unsaved = useSyncExternalStore(subscribe, getUnsavedTexts);
  return useMemo(() => unsaved.reduce(applyDraft, tasks), [tasks, unsaved]);
}
