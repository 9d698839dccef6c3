/*
 * Remembers the module named by a `focus-module` command until that module is the one shown, then
 * focuses the first field inside it. The caller must attach the returned ref to the element around
 * the module, as the field is searched for there.
 */
import { useEffect, useRef, useState } from 'react';
import type { EdgeModule } from '../bridge/edgeDock';
import { getDesktopBridge } from '../bridge/pageHost';

/** Lets the user write at once in a module that they have chosen, and not just opened in passing. */
export function useChosenModule(shown: EdgeModule | null) {
  const content = useRef<HTMLDivElement>(null);
  const [chosen, setChosen] = useState<EdgeModule | null>(null);
  useEffect(
    () =>
      getDesktopBridge()?.onWidgetCommand?.((command) => {
        if (command?.type === 'focus-module') setChosen(command.module);
      }),
    [],
  );

  useEffect(() => {
    if (!chosen || chosen !== shown) return;
    // Cleared at once, so that one choice moves the focus only once, even if the module is shown
    // again later.
    setChosen(null);
    if (content.current?.contains(document.activeElement)) return;
    const field = content.current?.querySelector<HTMLTextAreaElement>(FIELD);
    field?.focus({ preventScroll: true });
    field?.setSelectionRange(field.value.length, field.value.length);
  }, [chosen, shown]);

  return content;
}

const FIELD = 'textarea, [contenteditable=true]';
