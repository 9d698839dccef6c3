import { useCallback, useEffect, useLayoutEffect, useRef, useState } from 'react';
import { readDraft } from '../storage/drafts';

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
      storeDraft(key, next);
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
    let wasInert = isInert();
    const observer = new MutationObserver(() => {
      if (wasInert && !isInert()) {
        latest.current = readDraft(key) ?? '';
        show(latest.current);
      }
      wasInert = isInert();
    });
    observer.observe(document, { subtree: true, attributeFilter: ['inert'] });
    return () => observer.disconnect();
  }, [key]);

  return [text, setText, field, attach] as const;
}

/** Only this composer shows the draft, so no window needs to hear of it. */
function storeDraft(key: string, text: string) {
  try {
    if (text) sessionStorage.setItem(key, text);
    else sessionStorage.removeItem(key);
  } catch {
    // The text stays in the field.
  }
}
