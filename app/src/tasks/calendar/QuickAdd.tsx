import { ArrowUpIcon } from 'lucide-react';
import { memo, type Ref, useImperativeHandle } from 'react';
import { useTranslation } from 'react-i18next';
import { useSessionDraft } from '../../hooks/useSessionDraft';
import { ComposerInput } from '../../ui/ComposerInput';

type QuickAddProps = {
  ref: Ref<{ focus: () => void }>;
  /** Answers false when nothing was added; then the text stays in the field. */
  onAdd: (text: string) => boolean;
};

/** The field for a new task. It holds its own text, so that typing renders nothing else. */
export const QuickAdd = memo(function QuickAdd({ ref, onAdd }: QuickAddProps) {
  const { t } = useTranslation();
  const [draft, setDraft, field, attachField] = useSessionDraft('nefo-calendar-input-draft');
  useImperativeHandle(ref, () => ({ focus: () => field.current?.focus() }), [field]);

  return (
    <ComposerInput
      inputRef={attachField}
      value={draft}
      onChange={(event) => setDraft(event.target.value)}
      onSubmit={() => {
        if (onAdd(draft)) setDraft('');
      }}
      placeholder={t('calendar.addTaskPlaceholder')}
      inputProps={{
        'aria-label': t('calendar.addTaskPlaceholder'),
        // The Tab key would select the half-written text, and the next letter replace it.
        onFocus: ({ currentTarget: field }) => {
          field.setSelectionRange(field.value.length, field.value.length);
        },
      }}
      button={<ArrowUpIcon className="size-4" />}
      buttonProps={{ title: t('common.send') }}
      buttonDisabled={!draft.trim()}
    />
  );
});
