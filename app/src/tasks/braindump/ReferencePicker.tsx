import { type ElementType, memo, type RefObject, useEffect, useEffectEvent } from 'react';
import { ReferenceTextEditor } from '../../references/editor/ReferenceTextEditor';
import type { MentionField } from '../../references/picker/mention';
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

/**
 * Changes the text of a field as if the user had typed it, so that the component around the field
 * stores the new text.
 */
function writeText(text: string, field: MentionField) {
  if (field.value === text) return;
  // Text areas and reference editors both have `setRangeText`. If `value` was assigned instead,
  // React would take the text for its own and ignore the event.
  (field as HTMLTextAreaElement).setRangeText(text, 0, field.value.length, 'end');
  field.dispatchEvent(new InputEvent('input', { bubbles: true }));
}

const SETTERS = {
  input: writeText,
  task: writeText,
  subInput: writeText,
  subtask: writeText,
  archived: writeText,
  archivedSubInput: writeText,
  archivedSubtask: writeText,
};
