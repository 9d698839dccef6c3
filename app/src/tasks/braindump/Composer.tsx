import { ArrowUpIcon, CornerDownLeftIcon } from 'lucide-react';
import { type ElementType, memo, type Ref, useEffect, useImperativeHandle, useState } from 'react';
import { flushSync } from 'react-dom';
import { useTranslation } from 'react-i18next';
import { isTouchOrNarrowViewport } from '../../hooks/isTouchOrNarrowViewport';
import { useSessionDraft } from '../../hooks/useSessionDraft';
import { useTouchDevice } from '../../hooks/useTouchDevice';
import type { TaskPartition } from '../../records/task/task';
import { ComposerInput, composerSendButtonClass } from '../../ui/ComposerInput';

type ComposerProps = {
  ref: Ref<{ focus: () => void }>;
  /** Shows references as tokens. Until it has loaded, one writes into a plain field. */
  editor: ElementType | undefined;
  /** Answers false when the text was not taken; then it stays. */
  onSubmit: (text: string, page: TaskPartition) => boolean;
  page: TaskPartition;
  className: string;
};

/** It keeps its text to itself: typing renders nothing else, and no other change renders it. */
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
  useImperativeHandle(ref, () => ({ focus: () => field.current?.focus() }), [field]);

  // Whoever is writing keeps the field with its caret, its selection and its half-written word. It is
  // exchanged at once, or it could get the focus meanwhile and take it along.
  const changeEditor = () =>
    queueMicrotask(() => {
      if (document.activeElement !== field.current) flushSync(() => showEditor(() => editor));
    });
  // biome-ignore lint/correctness/useExhaustiveDependencies: only a new editor is a reason.
  useEffect(changeEditor, [editor]);

  return (
    <ComposerInput
      multiline
      editor={shownEditor}
      inputRef={attachField}
      value={draft}
      onChange={(event) => setDraft(event.target.value)}
      onSubmit={() => {
        if (onSubmit(draft, page)) setDraft('');
      }}
      placeholder={placeholder}
      inputProps={{
        'aria-label': placeholder,
        'data-board-mention': 'input',
        onBlur: changeEditor,
        onKeyDown: (event) => {
          if (event.key !== 'Enter' || event.shiftKey) return;
          event.preventDefault();
          event.currentTarget.closest('form')?.requestSubmit();
        },
      }}
      beforeButton={
        isTouch && (
          <button
            type="button"
            title={t('brainDump.newline')}
            aria-label={t('brainDump.newline')}
            // The field keeps the focus, and with it the on-screen keyboard.
            onPointerDown={(event) => event.preventDefault()}
            onMouseDown={(event) => event.preventDefault()}
            onClick={() => {
              field.current?.focus({ preventScroll: true });
              // The one way that also goes into the field's own undo history.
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
      formClassName={`mt-3 ${className}`}
    />
  );
});
