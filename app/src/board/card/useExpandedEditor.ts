import { type RefObject, useLayoutEffect, useRef, useState } from 'react';
import { useBackButton } from '../../hooks/useBackButton';
import { useExpandCollapseAnimation } from '../../ui/useExpandCollapseAnimation';
import { findWrittenField } from '../../writing/stayInField';
import { showCaret } from '../text/keepCaretAt';

export type ExpandedEditor = ReturnType<typeof useExpandedEditor>;

type Field = Pick<
  HTMLTextAreaElement,
  'ariaLabel' | 'blur' | 'focus' | 'selectionStart' | 'setSelectionRange'
>;

/** Lets the editor of a card cover the whole list, for long texts in narrow columns. */
export function useExpandedEditor(
  root: RefObject<HTMLElement | null>,
  isEditing: boolean,
  isWide: boolean,
  isFullscreen: boolean,
) {
  const [stage, setStage] = useState<{ target: HTMLElement; height: number } | null>(null);
  const isExpanded = isEditing && stage !== null;
  const isLeft = !isEditing && stage !== null;
  const focused = useRef<{ written?: Field; caret: number }>(null);

  // The expanded editor closes when the card is no longer edited, and when the board changes
  // between its small and its large view, since each has a list of its own.
  // biome-ignore lint/correctness/useExhaustiveDependencies: a change of either closes it.
  useLayoutEffect(() => {
    focused.current = null;
    setStage(null);
  }, [isEditing, isFullscreen]);

  // React creates the card's elements anew in their new place, where the user has to find the caret
  // as before.
  // biome-ignore lint/correctness/useExhaustiveDependencies: only the change moves the card.
  useLayoutEffect(() => {
    const { written, caret = 0 } = focused.current ?? {};
    const fields = listFields(root.current);
    const field = fields.find(({ ariaLabel }) => ariaLabel === written?.ariaLabel);
    // The field for a new thought opens again when it gets the caret back.
    if (written && !field) fields[0]?.blur();
    field?.focus({ preventScroll: true });
    field?.setSelectionRange(caret, caret);
    focused.current = null;
    if (field) showCaret();
    // The keyboard goes on from the card, as it does after an edit in the column. Not at once: a field that is pressed
    // gets the focus only after the editor has lost it.
    if (isLeft) {
      setTimeout(() => {
        if (document.activeElement === document.body) root.current?.focus({ preventScroll: true });
      });
    }
  }, [isExpanded]);
  // Has to follow the effect above, which may scroll the list: the animation leads to where the
  // card is then.
  const capture = useExpandCollapseAnimation(isExpanded, root);

  const toggle = () => {
    const card = root.current;
    if (!card) return;
    const written = listFields(card).find((field) => Object.is(field, findWrittenField()));
    focused.current = { written, caret: written?.selectionStart ?? 0 };
    capture(card, stage?.target);
    const target = card.closest<HTMLElement>('[data-board-list-surface]') ?? document.body;
    setStage(stage ? null : { target, height: card.offsetHeight });
  };
  useBackButton(isExpanded, toggle);

  const isOverPage = stage?.target === document.body;
  return {
    // In a single column, an editor covers the list only if another window has changed the columns.
    canExpand: isEditing && (!isWide || isExpanded),
    isExpanded,
    isLeft,
    /** Whether the caret is on its way back to its text, and leaves nothing. */
    isMoving: () => focused.current !== null,
    toggle,
    target: isExpanded ? stage.target : null,
    height: stage?.height,
    className: isExpanded
      ? `inset-0 overflow-y-auto overscroll-contain rounded-none! border-transparent! px-[max(20px,calc(50%-360px))]! py-5! ${isOverPage ? 'fixed! z-(--layer-maximized)' : 'absolute! z-(--layer-lifted)'}`
      : '',
  };
}

/** The text fields of a card that is edited. */
export function listFields(card: HTMLElement | null): Field[] {
  return [
    ...(card?.querySelectorAll<HTMLTextAreaElement>('textarea, input, [contenteditable]') ?? []),
  ];
}
