import { useEffectEvent, useLayoutEffect, useRef, useState } from 'react';
import { usePageLeave } from '../../hooks/usePageLeave';
import type { BoardItemId, BoardThought } from '../../records/card/boardItem';
import { mergeTexts } from '../../records/mergeTexts';
import { keepCaretAt } from '../text/keepCaretAt';
import { UnsavedNote } from '../UnsavedNote';
import { ThoughtField } from './ThoughtField';
import { keepThoughtEdit, keepTypedThought, useThoughtEdits } from './thoughtDrafts';

type ThoughtEditorProps = {
  itemId: BoardItemId;
  /** As it is now, which may differ from what was opened. */
  thought: BoardThought;
  caret: number | null;
  clickedAt: number;
  /** Answers false when the text was not stored. */
  onSave: (text: string) => boolean;
  onClose: (end: { isSaved: boolean; byKey: boolean }) => void;
};

/** A thought that is changed in its place. Leaving it saves it, or keeps it as a draft. */
export function ThoughtEditor({
  itemId,
  thought,
  caret,
  clickedAt,
  onSave,
  onClose,
}: ThoughtEditorProps) {
  const kept = useThoughtEdits(itemId)[thought.id];
  const [opened] = useState(kept?.opened ?? thought.content);
  const [text, setText] = useState(kept?.text ?? opened);
  const isClosed = useRef(false);

  const showCaret = useEffectEvent(() => caret !== null && keepCaretAt(clickedAt));
  useLayoutEffect(() => void showCaret(), []);

  // Where only another window has changed the thought, that change stays.
  const trimmed = text.trim();
  const hasNews = trimmed !== opened.trim() && trimmed !== thought.content.trim();

  const close = (isSaved: boolean, byKey: boolean) => {
    isClosed.current = true;
    keepThoughtEdit(itemId, thought.id);
    onClose({ isSaved, byKey });
  };
  const store = () => {
    // Another window may have changed other words of it.
    const isStored = onSave(mergeTexts(opened, thought.content, text).trim());
    keepThoughtEdit(itemId, thought.id, isStored ? undefined : { opened, text });
    return isStored;
  };
  const save = (byKey: boolean) => {
    if (store()) close(true, byKey);
  };

  // A card can go from the screen while one writes, as when another window puts it away.
  usePageLeave(() => {
    if (isClosed.current) return;
    if (!hasNews) keepThoughtEdit(itemId, thought.id);
    else if (text !== kept?.text) store();
  });

  return (
    <>
      <ThoughtField
        itemId={itemId}
        value={text}
        // As high as the text was, so that the thoughts below stay where they are.
        className="min-h-0! text-note"
        initialCaretOffset={caret}
        onChange={(text) => {
          setText(text);
          keepTypedThought(itemId, thought.id, { opened, text });
        }}
        onSave={() => hasNews && save(true)}
        onCancel={() => close(false, true)}
        onBlur={() => (hasNews ? save(false) : close(false, false))}
        onPaste={(event) => {
          // Pictures belong to new thoughts; the browser would put one among the letters.
          if (!event.clipboardData.getData('text/plain').trim()) event.preventDefault();
        }}
      />
      {kept && <UnsavedNote />}
    </>
  );
}
