import { useEffectEvent, useLayoutEffect, useRef, useState } from 'react';
import { usePageLeave } from '../../hooks/usePageLeave';
import type { BoardItemId, BoardThought } from '../../records/card/boardItem';
import { trimText } from '../../records/card/trimText';
import { mergeTexts } from '../../records/mergeTexts';
import { isComposing } from '../../writing/caret';
import { keepCaretAt } from '../text/keepCaretAt';
import { UnsavedNote } from '../UnsavedNote';
import { ThoughtField } from './ThoughtField';
import { keepThoughtEdit, keepTypedThought, useThoughtEdits } from './thoughtDrafts';

type ThoughtEditorProps = {
  itemId: BoardItemId;
  /**
   * The thought as it is stored now. Another window may have changed it since the editor was
   * opened.
   */
  thought: BoardThought;
  /** False for a text that could not be stored, which nobody has opened. */
  autoFocus: boolean;
  caret: number | null;
  clickedAt: number;
  /** Returns false if the text could not be stored. */
  onSave: (text: string) => boolean;
  onClose: (end: { isSaved: boolean; keepsFocus: boolean }) => void;
};

/**
 * Edits a thought in its place. Leaving the editor saves the text or, if that fails, keeps it as a
 * draft.
 */
export function ThoughtEditor({
  itemId,
  thought,
  autoFocus,
  caret,
  clickedAt,
  onSave,
  onClose,
}: ThoughtEditorProps) {
  const kept = useThoughtEdits(itemId)[thought.id];
  const [opened, setOpened] = useState(kept?.opened ?? thought.content);
  const [first, setFirst] = useState(opened);
  const [text, setText] = useState(kept?.text ?? opened);
  const isClosed = useRef(false);

  const showCaret = useEffectEvent(() => caret !== null && keepCaretAt(clickedAt));
  useLayoutEffect(() => void showCaret(), []);

  // If only another window has changed the thought, there is nothing to save, and that change
  // stays.
  const trimmed = trimText(text);
  const isUntouched = trimmed === trimText(opened);
  const hasNews = !isUntouched && trimmed !== trimText(thought.content);

  const [stored, setStored] = useState(thought.content);
  if (thought.content !== stored && !isComposing()) {
    setStored(thought.content);
    if (thought.content !== trimmed) {
      const merge = (typed: string) => mergeTexts(opened, thought.content, typed);
      setOpened(thought.content);
      setFirst(merge);
      setText(merge);
    }
  }

  // A preview shows the same thought as the board behind it, and a closed window may have left changes: what could not
  // be stored there is also shown here, until it is stored or taken back.
  const [known, setKnown] = useState(kept);
  if (kept !== known && !isComposing()) {
    setKnown(kept);
    setText(mergeTexts(known?.text ?? kept?.opened ?? '', kept?.text ?? thought.content, text));
    if (!kept) {
      setOpened(thought.content);
      setFirst(thought.content);
    }
  }

  const close = (isSaved: boolean, keepsFocus: boolean) => {
    isClosed.current = true;
    keepThoughtEdit(itemId, thought.id);
    onClose({ isSaved, keepsFocus });
  };
  const store = () => {
    // Another window may have changed other words of the thought, which are kept.
    const isStored = onSave(mergeTexts(opened, thought.content, text));
    keepThoughtEdit(itemId, thought.id, isStored ? undefined : { opened, text });
    return isStored;
  };
  const save = (keepsFocus: boolean) => {
    if (store()) close(true, keepsFocus);
  };
  const cancel = () => {
    // Some of it was stored while the user looked at another window.
    if (opened !== first) onSave(mergeTexts(opened, thought.content, first));
    close(false, true);
  };

  // If not, the text waits for room, and the user may be writing on in the preview.
  const isTypedHere = text !== kept?.text;
  const lookAway = () => {
    // The new text for an emptied one may come from another window.
    if (!hasNews || !trimmed || !isTypedHere || !store()) return;
    setOpened(trimmed);
    setKnown(undefined);
  };

  // The editor may disappear while the user writes, for example if another window archives the
  // card.
  usePageLeave(() => {
    if (isClosed.current) return;
    // A thought that was emptied for a new text is not deleted then.
    if (!hasNews || !trimmed) keepThoughtEdit(itemId, thought.id);
    else if (isTypedHere) store();
  }, lookAway);

  return (
    <>
      <ThoughtField
        itemId={itemId}
        value={text}
        // As high as the text was before, so that the thoughts below stay where they are.
        className="min-h-0! text-note"
        autoFocus={autoFocus}
        initialCaretOffset={caret}
        onChange={(text) => {
          setText(text);
          keepTypedThought(itemId, thought.id, { opened, text });
        }}
        onSave={() => hasNews && save(true)}
        onCancel={cancel}
        onBlur={() => (hasNews ? save(false) : close(false, false))}
      />
      {kept && <UnsavedNote />}
    </>
  );
}
