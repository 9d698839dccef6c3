import { createContext, useEffect, useState } from 'react';
import { useStableFunctions } from '../../hooks/useStableFunctions';
import type { Task } from '../../records/task/task';
import { storeDraft } from '../../storage/drafts';
import { parseOr, readText } from '../../storage/storedText';
import { idEquals } from '../../utils/taskIdentity';
import { createTextDrafts, type StoreDraft, type TextDraft, type TextDrafts } from './textDrafts';

/** The drafts of the module around. Without one, none is stored. */
export const TextDraftsContext = createContext<TextDrafts>(createTextDrafts(() => false));

/**
 * Holds what is being written in a module's tasks. Rows come and go with whatever another window
 * does, and a text waits until its row comes back.
 */
export function useTextDrafts(
  module: 'list' | 'archive' | 'calendar' | 'preview',
  tasks: readonly Task[],
  store: StoreDraft,
): TextDrafts {
  const key = `nefo-edited:${module}`;
  const latest = useStableFunctions({ store });
  const [drafts] = useState(() =>
    createTextDrafts(latest.store, parseOr<TextDraft[]>(readText(key, 'session'), [])),
  );

  // A task that another window put away takes its text along.
  useEffect(() => {
    for (const { taskId } of drafts.list()) {
      if (!tasks.some(({ id }) => idEquals(id, taskId))) drafts.save(taskId, true);
    }
  }, [drafts, tasks]);

  useEffect(() => {
    const keep = (texts: readonly TextDraft[]) =>
      storeDraft(key, texts.length ? JSON.stringify(texts) : null);
    // What a full storage refuses goes on when the page has loaded again.
    const saveAll = () => {
      for (const { taskId } of drafts.list()) drafts.save(taskId, true);
      keep(drafts.list());
    };
    // A phone may end a page that is out of sight, and the page hears no more of it.
    const follow = () => keep(document.hidden ? drafts.list() : []);
    follow();
    window.addEventListener('pagehide', saveAll);
    document.addEventListener('visibilitychange', follow);
    return () => {
      window.removeEventListener('pagehide', saveAll);
      document.removeEventListener('visibilitychange', follow);
      saveAll();
    };
  }, [drafts, key]);

  return drafts;
}
