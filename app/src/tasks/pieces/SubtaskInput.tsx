/*
 * Renders a controlled field for writing one more step, with an add button beside it. The text
 * lives with the component around it: a change goes out through `onChange` and returns as `value`,
 * while `onSubmit` carries no text, so the caller submits what it holds. The add button is
 * disabled as long as the trimmed text is empty.
 */
import { CornerDownRightIcon, PlusIcon } from 'lucide-react';
import { type FocusEvent, useLayoutEffect, useRef } from 'react';
import { useTranslation } from 'react-i18next';
import { ReferenceTextEditor } from '../../references/editor/ReferenceTextEditor';
import { ComposerInput } from '../../ui/ComposerInput';
import { isTextEntryTarget } from '../../writing/isTextEntryTarget';
import { findWrittenField } from '../../writing/stayInField';
import { focusEditorAt } from './focusEditorAt';

export type SubtaskInputProps = {
  value: string;
  onChange: (text: string) => void;
  onSubmit: () => void;
  onFocus?: () => void;
  onBlur?: (event: FocusEvent) => void;
  /** Names the field for the reference picker. */
  mentionKey?: string;
  /** Whether the field takes the focus when it appears with a half-written step. */
  autoFocus?: boolean;
};

export function SubtaskInput({
  value,
  onChange,
  onSubmit,
  onFocus,
  onBlur,
  mentionKey = 'subInput',
  autoFocus = true,
}: SubtaskInputProps) {
  const { t } = useTranslation();
  const field = useRef<HTMLTextAreaElement>(null);

  // biome-ignore lint/correctness/useExhaustiveDependencies: the field takes the focus only when it appears with a half-written step.
  useLayoutEffect(() => {
    // A text field that is already being written in keeps the focus, or the next key would land in
    // this one.
    const isWritingElsewhere = isTextEntryTarget(findWrittenField());
    // An empty field does not take the focus, even though `autoFocus` defaults to true. With 'Buy'
    // it does, and so it does with a single space, since the value is not trimmed here.
    if (autoFocus && value && field.current && !isWritingElsewhere) focusEditorAt(field.current);
  }, []);

  return (
    <ComposerInput
      editor={ReferenceTextEditor}
      inputRef={field}
      value={value}
      onChange={(event) => onChange(event.target.value)}
      onSubmit={onSubmit}
      placeholder={t('brainDump.addSubtask')}
      inputProps={{
        'data-board-mention': mentionKey,
        'data-next-step': '',
        'aria-label': t('brainDump.addSubtask'),
        onFocus,
        onBlur,
      }}
      icon={<CornerDownRightIcon className="size-4 text-muted" />}
      iconWrapperClassName="self-center"
      button={<PlusIcon className="size-4" />}
      buttonProps={{ title: t('common.add') }}
      buttonDisabled={!value.trim()}
      formClassName="border-transparent bg-transparent p-0 ps-0.5"
    />
  );
}
