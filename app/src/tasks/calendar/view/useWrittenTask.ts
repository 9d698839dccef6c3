import { useEffect, useRef } from 'react';
import { isTextEntryTarget } from '../../../writing/isTextEntryTarget';
import { findWrittenField } from '../../../writing/stayInField';
import { findWrittenRow } from '../../pieces/findWrittenRow';

/** What `findWrittenTask` answered when a drag or a key began, as a drag and Enter take the caret away. */
export function useWrittenTask() {
  const written = useRef<string | null>(null);
  useEffect(() => {
    const note = () => {
      // After a drag, nothing has the focus. Whoever drags the next task still means the same text.
      if (document.activeElement !== document.body) written.current = findWrittenTask();
    };
    const forget = () => {
      written.current = null;
    };
    // A click comes after a press, but not after a drag.
    const listeners = { pointerdown: note, click: forget, keydown: note, keyup: forget };
    const types = Object.entries(listeners);
    for (const [type, listener] of types) window.addEventListener(type, listener, true);
    return () => {
      for (const [type, listener] of types) window.removeEventListener(type, listener, true);
    };
  }, []);
  return written;
}

/** The id of the task in which the user is writing beside the days, empty for a new task. Null if there is none. */
export function findWrittenTask(): string | null {
  const field = findWrittenField();
  if (!isTextEntryTarget(field) || !field?.closest('[data-calendar-sidebar]')) return null;
  const { recordId } = findWrittenRow(field)?.dataset ?? {};
  return recordId ?? ((field as HTMLInputElement).value ? '' : null);
}
