import { useEffect, useState } from 'react';
import { type DraftKey, readDraft, storeDraft } from '../../storage/drafts';
import { listenToDrafts } from '../../storage/leftDrafts';

/**
 * The name that the user types for this tab or, without one, for a new tab. A half-written name is
 * kept until its field is opened again, even if the page is reloaded meanwhile.
 */
export function useTabNameDraft(tab = '') {
  const [name, show] = useState(() => readDraft(keyOf(tab)) ?? tab);
  useEffect(() => {
    const takeOver = () => show((name) => (name === tab ? (readDraft(keyOf(tab)) ?? tab) : name));
    return listenToDrafts(takeOver);
  }, [tab]);
  const setName = (next: string) => {
    storeDraft(keyOf(tab), next === tab || !next.trim() ? null : next);
    show(next);
  };
  return [name, setName] as const;
}

export const forgetTabName = (tab = '') => storeDraft(keyOf(tab), null);

const keyOf = (tab: string): DraftKey => `board-tab-name-draft:${tab}`;
