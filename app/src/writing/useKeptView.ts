import { useEffect, useEffectEvent, useState } from 'react';
import { findWrittenField } from './stayInField';

/**
 * What a part of the page shows. If a change takes away the place where the user is writing, mostly one by another window,
 * `keep` puts it back until the caret leaves it, or else the rest of the sentence would become a new task or shortcuts.
 */
export function useKeptView<View>(stored: View, keep: (before: View) => View): View {
  const [shown, show] = useState({ stored, view: stored });
  const update = () => show({ stored, view: keep(shown.view) });
  if (shown.stored !== stored) update();

  const isKept = shown.view !== stored;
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

  return shown.view;
}
