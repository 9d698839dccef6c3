/*
 * Keeps one result at a time, with the name of its target, so that several copy buttons can share
 * it.
 */
import { useEffect, useState } from 'react';
import { copyText } from '../../../services/copyText';

const SHOWN_MS = 2500;

export type Copy = ReturnType<typeof useCopy>;

/** Copies a text, and shows the result for a moment. */
export function useCopy() {
  const [feedback, setFeedback] = useState<{ target: string; success: boolean } | null>(null);
  useEffect(() => {
    if (!feedback) return;
    // Each copy sets a new object, so the cleanup stops the old timer and the full 2500 ms start
    // again.
    const timer = setTimeout(setFeedback, SHOWN_MS, null);
    return () => clearTimeout(timer);
  }, [feedback]);

  return {
    feedback,
    clear: () => setFeedback(null),
    async copy(target: string, text: string) {
      // A failed copy becomes false, so copy does not reject for it.
      const success = await copyText(text).then(
        () => true,
        () => false,
      );
      setFeedback({ target, success });
    },
  };
}
