import { useEffect, useEffectEvent, useState } from 'react';
import { findWrittenField } from '../services/stayInField';

/**
 * What a module shows of its tasks. If a change takes away the row in which the user is writing, mostly one by another
 * window, `keep` puts it back until the caret leaves it, or else the rest of the sentence would become a new task. Its text
 * is stored wherever the task is then.
 */
export function useKeptRow<Rows>(stored: Rows, keep: (before: Rows) => Rows): Rows {
  const [shown, show] = useState({ stored, rows: stored });
  const update = () => show({ stored, rows: keep(shown.rows) });
  if (shown.stored !== stored) update();

  const isKept = shown.rows !== stored;
  // The caret may also go on to another field of the task, or be back after a press on a control.
  const followCaret = useEffectEvent(() =>
    setTimeout(() => findWrittenField() === document.activeElement && update()),
  );
  useEffect(() => {
    if (!isKept) return;
    const types = ['focusin', 'focusout'];
    for (const type of types) window.addEventListener(type, followCaret);
    return () => {
      for (const type of types) window.removeEventListener(type, followCaret);
    };
  }, [isKept]);

  return shown.rows;
}
