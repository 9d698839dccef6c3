import { ArrowUpIcon, CornerDownLeftIcon } from 'lucide-react';
import {
  type ElementType,
  memo,
  type Ref,
  useEffect,
  useImperativeHandle,
  useRef,
  useState,
} from 'react';
import { flushSync } from 'react-dom';
import { useTranslation } from 'react-i18next';
import { isTouchOrNarrowViewport } from '../../hooks/isTouchOrNarrowViewport';
import { isUndoKey } from '../../hooks/useIsLatestUndo';
import { useSessionDraft } from '../../hooks/useSessionDraft';
import { useTouchDevice } from '../../hooks/useTouchDevice';
import { findReferenceLinks, findReferenceTrigger } from '../../records/reference/referenceText';
import type { TaskPartition } from '../../records/task/task';
import type { TextFieldElement } from '../../references/editor/createReferenceEditor';
import { ComposerInput, composerSendButtonClass } from '../../ui/ComposerInput';
import { IME_SETTLE_MS } from '../../utils/installImeGuard';
import type { TaskOperations } from './taskOperations';

const PICKER_LOAD_MS = 800;

type ComposerProps = {
  ref: Ref<{ focus: () => void }>;
  /** Shows references as tokens. Until this editor has loaded, the user writes into a plain field. */
  editor: ElementType | undefined;
  onSubmit: TaskOperations['addTasksFromText'];
  page: TaskPartition;
  className: string;
};

/** The field for new tasks. It holds its own text, so that typing renders nothing else. */
export const Composer = memo(function Composer({
  ref,
  editor,
  onSubmit,
  page,
  className,
}: ComposerProps) {
  const { t } = useTranslation();
  const isTouch = useTouchDevice();
  const [isNarrow] = useState(isTouchOrNarrowViewport);
  const [draft, setDraft, field, attachField] = useSessionDraft('nefo-brain-dump-input-draft');
  const [shownEditor, showEditor] = useState<ElementType>();
  const placeholder = t(
    isTouch || isNarrow ? 'brainDump.placeholderTouch' : 'brainDump.placeholderDesktop',
  );
  const focusEnd = () => {
    // Brings the field into sight, too, unlike `focusEditorAt`.
    field.current?.focus();
    const { length } = field.current?.value ?? '';
    field.current?.setSelectionRange(length, length);
  };
  useImperativeHandle(ref, () => ({ focus: focusEnd }));

  /** Takes back what was just sent, until the user types or leaves the field. */
  const takeBack = useRef<(() => void) | null>(null);
  const isComposing = useRef(false);
  /** Whether the user has undone the last words, and could redo them. */
  const isUndone = useRef(false);
  // Replaces the plain field synchronously. Otherwise it could get the focus between the check and
  // its replacement, and the focus would be lost with it.
  const changeEditor = () =>
    queueMicrotask(() => {
      const plain = field.current as TextFieldElement | null;
      if (!editor || !plain || plain.isContentEditable) return;
      const { value, selectionStart, selectionEnd } = plain;
      const isWriting = document.activeElement === plain;
      // While the user writes in the plain field, it stays, because its undo history and a
      // half-composed word would be lost. It is replaced only if it is still empty, or if it holds
      // a link, which it shows as source text.
      const isFree =
        !isComposing.current && !isUndone.current && (!value || findReferenceLinks(value).length);
      if (isWriting && !isFree) return;
      flushSync(() => showEditor(() => editor));
      if (!isWriting) return;
      field.current?.focus({ preventScroll: true });
      (field.current as TextFieldElement | null)?.setSelectionRange(selectionStart, selectionEnd);
    });
  // biome-ignore lint/correctness/useExhaustiveDependencies: only a new editor or text can change the field.
  useEffect(changeEditor, [editor, draft]);

  return (
    <ComposerInput
      multiline
      editor={shownEditor}
      inputRef={attachField}
      value={draft}
      onChange={({ target, nativeEvent }) => {
        takeBack.current = null;
        isUndone.current = (nativeEvent as InputEvent).inputType === 'historyUndo';
        setDraft(target.value);
      }}
      onSubmit={() => {
        const remove = onSubmit(draft, page);
        if (!remove) return;
        setDraft('');
        takeBack.current = () => remove() && setDraft(draft);
      }}
      placeholder={placeholder}
      inputProps={{
        'aria-label': placeholder,
        'data-board-mention': 'input',
        onBlur: () => {
          takeBack.current = null;
          changeEditor();
        },
        onKeyDownCapture: (event) => {
          if (isUndoKey(event) && !event.shiftKey) takeBack.current?.();
        },
        onCompositionStart: () => {
          isComposing.current = true;
        },
        onCompositionEnd: () => {
          isComposing.current = false;
          // The key that confirmed the composed word may still be sent to this field.
          setTimeout(changeEditor, IME_SETTLE_MS);
        },
        onKeyDown: (event) => {
          if (event.key !== 'Enter' || event.shiftKey) return;
          const { currentTarget: input, nativeEvent } = event;
          const { value, selectionEnd } = input;
          const isLinking = !editor && findReferenceTrigger(value, selectionEnd ?? 0);
          if (!isLinking || !nativeEvent.isTrusted) return;
          // This Enter is for the picker, which is still loading. It is pressed again a little later.
          event.preventDefault();
          const enter = new KeyboardEvent('keydown', nativeEvent);
          setTimeout(() => input.value === value && input.dispatchEvent(enter), PICKER_LOAD_MS);
        },
      }}
      beforeButton={
        isTouch && (
          <button
            type="button"
            title={t('brainDump.newline')}
            aria-label={t('brainDump.newline')}
            // Keeps the focus in the field, so that the on-screen keyboard stays open.
            onPointerDown={(event) => event.preventDefault()}
            onMouseDown={(event) => event.preventDefault()}
            onClick={() => {
              // Ends a word that is still being composed, or the next one would replace it.
              field.current?.blur();
              field.current?.focus({ preventScroll: true });
              // Only this command also enters the line break into the undo history of the field.
              document.execCommand('insertText', false, '\n');
            }}
            className={`${composerSendButtonClass} bg-transparent text-muted`}
          >
            <CornerDownLeftIcon className="size-4" />
          </button>
        )
      }
      button={<ArrowUpIcon className="size-4" />}
      buttonProps={{ title: t('common.send') }}
      buttonDisabled={!draft.trim()}
      formClassName={className}
    />
  );
});
