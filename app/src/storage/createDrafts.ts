import { type DraftKey, readDraft, storeDraft } from './drafts';
import { listenToDrafts } from './leftDrafts';
import { readText } from './storedText';

/**
 * Drafts of one kind, by their keys, that several parts of a page show and change. `stringify` returns null for an
 * empty one, in whose place the draft of a closed page may still be found.
 */
export function createDrafts<Draft>(
  parse: (text: string | null) => Draft,
  stringify: (draft: Draft) => string | null,
) {
  const drafts = new Map<DraftKey, Draft>();
  const listeners = new Set<() => void>();
  const tell = () => {
    for (const listener of listeners) listener();
  };
  listenToDrafts(() => {
    for (const [key, draft] of drafts) if (stringify(draft) === null) drafts.delete(key);
    tell();
  });

  return {
    read(key: DraftKey): Draft {
      const draft = drafts.get(key) ?? parse(readDraft(key));
      drafts.set(key, draft);
      return draft;
    },
    /** Only looks in this tab, so it can be asked for thousands of drafts at once. */
    has(key: DraftKey): boolean {
      const draft = drafts.get(key);
      return (draft === undefined ? readText(key, 'session') : stringify(draft)) !== null;
    },
    keep(key: DraftKey, draft: Draft) {
      drafts.set(key, draft);
      storeDraft(key, stringify(draft));
      tell();
    },
    subscribe(listener: () => void) {
      listeners.add(listener);
      return () => void listeners.delete(listener);
    },
  };
}
