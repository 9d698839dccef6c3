import { useEffect, useState } from 'react';
import { type DraftKey, readDraft, storeDraft } from '../storage/drafts';
import { listenToDrafts } from '../storage/leftDrafts';

/**
 * The text of a field that gives something a name, or another one in place of `name`. Half-written, it is kept
 * until the field is opened again, even if the page is reloaded or crashes meanwhile.
 */
export function useNameDraft(key: DraftKey, name = '') {
  const [text, show] = useState(() => readDraft(key) ?? name);
  useEffect(() => {
    const takeOver = () => show((text) => (text === name ? (readDraft(key) ?? name) : text));
    return listenToDrafts(takeOver);
  }, [key, name]);
  const setText = (next: string) => {
    storeDraft(key, next === name || !next.trim() ? null : next);
    show(next);
  };
  return [text, setText] as const;
}
