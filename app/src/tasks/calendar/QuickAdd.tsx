import { ArrowUpIcon } from 'lucide-react';
import { memo, type Ref, useImperativeHandle, useLayoutEffect } from 'react';
import { useTranslation } from 'react-i18next';
import { useSessionDraft } from '../../hooks/useSessionDraft';
import { ComposerInput } from '../../ui/ComposerInput';
import { DRAFT } from './view/useCalendarPlace';

type QuickAddProps = {
  ref: Ref<{ focus: () => void }>;
  /** Answers false when nothing was added; then the text stays in the field. */
  onAdd: (text: string) => boolean;
  /** Hears whether there is a half-written task. */
  onWritten: (isWritten: boolean) => void;
};

/** The field for a new task. It holds its own text, so that typing renders nothing else. */
export const QuickAdd = memo(function QuickAdd({ ref, onAdd, onWritten }: QuickAddProps) {
  const { t } = useTranslation();
  const [draft, setDraft, field, attachField] = useSessionDraft(DRAFT);
  useImperativeHandle(ref, () => ({ focus: () => field.current?.focus() }), [field]);
  const isWritten = draft !== '';
  useLayoutEffect(() => onWritten(isWritten), [isWritten, onWritten]);

  return (
    <ComposerInput
      multiline
      inputRef={attachField}
      value={draft}
      onChange={(event) => setDraft(event.target.value)}
      onSubmit={() => {
        if (onAdd(draft)) setDraft('');
      }}
      placeholder={t('calendar.addTaskPlaceholder')}
      inputProps={{
        'aria-label': t('calendar.addTaskPlaceholder'),
        enterKeyHint: 'send',
        // The Tab key would select the half-written text, and the next letter replace it.
        onFocus: ({ currentTarget: field }) => {
          field.setSelectionRange(field.value.length, field.value.length);
        },
      }}
      // The field has little room, and shows each pasted task in a line of its own.
      inputClassName="overflow-x-hidden whitespace-pre"
      button={<ArrowUpIcon className="size-4" />}
      buttonProps={{ title: t('common.send') }}
      buttonDisabled={!draft.trim()}
    />
  );
});
