import { createContext, useEffect, useState } from 'react';
import { usePageLeave } from '../../hooks/usePageLeave';
import { useStableFunctions } from '../../hooks/useStableFunctions';
import type { Task } from '../../records/task/task';
import { type DraftKey, listenToDrafts, readDraft, storeDraft } from '../../storage/drafts';
import { parseOr } from '../../storage/storedText';
import { idEquals } from '../../utils/taskIdentity';
import { createTextDrafts, type StoreDraft, type TextDraft, type TextDrafts } from './textDrafts';

/** The texts that are being edited in the module around. Without such a module, none can be stored. */
export const TextDraftsContext = createContext<TextDrafts>(createTextDrafts(() => false));

/**
 * Holds the texts that the user is editing in the tasks of a module. If another window removes a
 * row from the view, its text is kept until the row comes back.
 */
export function useTextDrafts(
  module: 'list' | 'archive' | 'calendar' | 'preview',
  tasks: readonly Task[],
  store: StoreDraft,
): TextDrafts {
  const key: DraftKey = `nefo-edited-draft:${module}`;
  const latest = useStableFunctions({ store });
  const [drafts] = useState(() => createTextDrafts(latest.store, readKept(key)));

  // If a task left the list in another window, its edited text is stored with it.
  useEffect(() => {
    for (const { taskId } of drafts.list()) {
      if (!tasks.some(({ id }) => idEquals(id, taskId))) drafts.save(taskId, true);
    }
  }, [drafts, tasks]);

  usePageLeave(() => {
    for (const { taskId } of drafts.list()) drafts.save(taskId, true);
  });

  // Also keeps the texts in the storage, since a page may end without an event, as when it crashes
  // or a phone needs its memory.
  useEffect(() => {
    const keep = () => {
      const texts = drafts.list();
      storeDraft(key, texts.length ? JSON.stringify(texts) : null);
    };
    keep();
    return drafts.subscribe(keep);
  }, [drafts, key]);

  useEffect(
    () =>
      listenToDrafts(() => {
        for (const draft of readKept(key)) if (!drafts.get(draft.taskId)) drafts.open(draft);
      }),
    [drafts, key],
  );

  return drafts;
}

const readKept = (key: DraftKey): TextDraft[] => parseOr(readDraft(key), []);
