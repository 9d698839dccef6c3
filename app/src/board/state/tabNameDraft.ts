import { useNameDraft } from '../../hooks/useNameDraft';
import { type DraftKey, storeDraft } from '../../storage/drafts';

/** The name that the user types for this tab or, without one, for a new tab. */
export const useTabNameDraft = (tab = '') => useNameDraft(keyOf(tab), tab);

export const forgetTabName = (tab = '') => storeDraft(keyOf(tab), null);

const keyOf = (tab: string): DraftKey => `board-tab-name-draft:${tab}`;
