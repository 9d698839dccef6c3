import { useCallback, useEffect, useLayoutEffect, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { type DraftKey, readDraft, storeDraft } from '../storage/drafts';
import { listenToDrafts } from '../storage/leftDrafts';

export type DraftField = HTMLElement & Pick<HTMLTextAreaElement, 'value' | 'setSelectionRange'>;

/**
 * The unsent text of a composer, kept for this tab. Returns the text, its setter, a ref to the
 * field, and the callback ref for that field.
 */
export function useSessionDraft(key: DraftKey) {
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
      // A removed editor may not have reported its last words, so they are read from the field. A
      // field that still shows a text that was replaced meanwhile, as after sending, is outdated.
      const isSettled = latest.current === shown.current;
      if (!next && typed !== undefined && isSettled && typed !== latest.current) setText(typed);
      field.current = next;
    },
    [setText],
  );

  useLayoutEffect(() => {
    shown.current = text;
  }, [text]);

  // While a module is maximised, its card is inert, and the user writes in the large view. When the
  // card can be used again, it reads the draft again.
  useEffect(() => {
    const isInert = () => Boolean(field.current?.closest('[inert]'));
    const readAgain = () => {
      latest.current = readDraft(key) ?? '';
      show(latest.current);
    };
    let wasInert = isInert();
    const observer = new MutationObserver(() => {
      if (wasInert && !isInert()) flushSync(readAgain);
      wasInert = isInert();
    });
    observer.observe(document, { subtree: true, attributeFilter: ['inert'] });
    // This window takes over the text of a window that was closed, or has crashed, in the middle of a sentence.
    const takeOver = () => {
      if (!field.current?.value) readAgain();
    };
    window.addEventListener('focus', takeOver);
    const stopListening = listenToDrafts(takeOver);
    return () => {
      observer.disconnect();
      stopListening();
      window.removeEventListener('focus', takeOver);
    };
  }, [key]);

  return [text, setText, field, attach] as const;
}
