import { useState } from 'react';
import { readDraft, storeDraft } from '../../storage/drafts';

/**
 * The name in a dialog that renames this tab, or makes a new one. A half-written name is kept until
 * the dialog opens again, also when the page is loaded again meanwhile.
 */
export function useTabNameDraft(tab = '') {
  const [name, show] = useState(() => readDraft(keyOf(tab)) ?? tab);
  const setName = (next: string) => {
    storeDraft(keyOf(tab), next === tab || !next.trim() ? null : next);
    show(next);
  };
  return [name, setName] as const;
}

export const forgetTabName = (tab = '') => storeDraft(keyOf(tab), null);

const keyOf = (tab: string) => `board-tab-name-draft:${tab}`;
