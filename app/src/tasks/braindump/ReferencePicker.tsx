import { type ElementType, memo, type RefObject, useEffect, useEffectEvent } from 'react';
import { ReferenceTextEditor } from '../../references/editor/ReferenceTextEditor';
import { useBoardReferencePicker } from '../../references/picker/useBoardReferencePicker';

/** What the fields of the task list need to hold references. */
export type References = {
  /** Handlers for the element around the fields. */
  handlers: ReturnType<typeof useBoardReferencePicker>['handlers'];
  Editor: ElementType;
};

type ReferencePickerProps = {
  /** The element around the fields. */
  root: RefObject<Element | null>;
  onReady: (references: References) => void;
};

/**
 * Offers cards and tasks to link to while the user types in a field of the task list. The first
 * screen does not need it, so it stands in a file of its own, which loads later.
 */
export default memo(function ReferencePicker({ root, onReady }: ReferencePickerProps) {
  const { handlers, popup, follow } = useBoardReferencePicker(SETTERS);
  // Reported only once, because the handlers of every render do the same.
  const report = useEffectEvent(() => {
    onReady({ handlers, Editor: ReferenceTextEditor });
    // The user may have typed `[[` before the picker was loaded.
    const field = document.activeElement;
    if (field && root.current?.contains(field)) follow({ target: field });
  });
  useEffect(() => report(), []);
  return popup;
});

/** These fields store their text by themselves. */
const store = () => {};
const SETTERS = {
  input: store,
  task: store,
  subInput: store,
  subtask: store,
  archived: store,
  archivedSubInput: store,
  archivedSubtask: store,
};
