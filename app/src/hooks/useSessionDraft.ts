import { useCallback, useEffect, useLayoutEffect, useRef, useState } from 'react';
import { readDraft, storeDraft } from '../storage/drafts';

export type DraftField = HTMLElement & { value: string };

/**
 * The unsent text of one composer, kept for this tab. Answers the text, its setter, the field for
 * focusing it, and the ref callback that the field takes.
 */
export function useSessionDraft(key: string) {
  const [text, show] = useState(() => readDraft(key) ?? '');
  const latest = useRef(text);
  const shown = useRef(text);
  const field = useRef<DraftField>(null);

  const setText = useCallback(
    (next: string) => {
      latest.current = next;
      storeDraft(key, next || null);
      show(next);
    },
    [key],
  );

  const attach = useCallback(
    (next: DraftField | null) => {
      const typed = field.current?.value;
      // An editor may go away before it has told of its last words. A field that still shows a text
      // which was replaced meanwhile, as by sending it, has nothing to tell.
      const isSettled = latest.current === shown.current;
      if (!next && typed !== undefined && isSettled && typed !== latest.current) setText(typed);
      field.current = next;
    },
    [setText],
  );

  useLayoutEffect(() => {
    shown.current = text;
  }, [text]);

  // While a module is maximised, its card on the dashboard is inert, and the text goes on in the
  // large view.
  useEffect(() => {
    const isInert = () => Boolean(field.current?.closest('[inert]'));
    const readAgain = () => {
      latest.current = readDraft(key) ?? '';
      show(latest.current);
    };
    let wasInert = isInert();
    const observer = new MutationObserver(() => {
      if (wasInert && !isInert()) readAgain();
      wasInert = isInert();
    });
    observer.observe(document, { subtree: true, attributeFilter: ['inert'] });
    // The user may come from a window that was closed in mid-sentence.
    const takeOver = () => {
      if (!field.current?.value) readAgain();
    };
    window.addEventListener('focus', takeOver);
    return () => {
      observer.disconnect();
      window.removeEventListener('focus', takeOver);
    };
  }, [key]);

  return [text, setText, field, attach] as const;
}
