import { type ElementType, memo, type RefObject, useEffect, useEffectEvent } from 'react';
import { ReferenceTextEditor } from '../../references/editor/ReferenceTextEditor';
import type { MentionField } from '../../references/picker/mention';
import { useBoardReferencePicker } from '../../references/picker/useBoardReferencePicker';

/** What the fields of the task list need to hold references. */
export type References = {
  /** For the element around the fields. */
  handlers: ReturnType<typeof useBoardReferencePicker>['handlers'];
  Editor: ElementType;
};

type ReferencePickerProps = {
  /** The element around the fields. */
  root: RefObject<Element | null>;
  onReady: (references: References) => void;
};

/** Nobody needs it on the first screen, so it comes in a file of its own. */
export default memo(function ReferencePicker({ root, onReady }: ReferencePickerProps) {
  const { handlers, popup, follow } = useBoardReferencePicker(SETTERS);
  // The handlers do the same in every render.
  const report = useEffectEvent(() => {
    onReady({ handlers, Editor: ReferenceTextEditor });
    // Somebody may have typed `[[` already.
    const field = document.activeElement;
    if (field && root.current?.contains(field)) follow({ target: field });
  });
  useEffect(() => report(), []);
  return popup;
});

/** Whoever shows the field hears of its new text as if it had been typed. */
function writeText(text: string, field: MentionField) {
  if (field.value === text) return;
  // Both kinds of fields have it, and React does not take the text for its own.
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
