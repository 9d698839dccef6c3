import { CornerDownRightIcon, PlusIcon } from 'lucide-react';
import { useTranslation } from 'react-i18next';
import { ReferenceTextEditor } from '../../references/editor/ReferenceTextEditor';
import { ComposerInput } from '../../ui/ComposerInput';

type SubtaskInputProps = {
  value: string;
  onChange: (text: string) => void;
  onSubmit: () => void;
  /** Names the field for the reference picker. */
  mentionKey?: string;
  autoFocus?: boolean;
};

export function SubtaskInput({
  value,
  onChange,
  onSubmit,
  mentionKey = 'subInput',
  autoFocus = false,
}: SubtaskInputProps) {
  const { t } = useTranslation();
  return (
    <ComposerInput
      editor={ReferenceTextEditor}
      value={value}
      onChange={(event) => onChange(event.target.value)}
      onSubmit={onSubmit}
      placeholder={t('brainDump.addSubtask')}
      inputProps={{
        'data-board-mention': mentionKey,
        'aria-label': t('brainDump.addSubtask'),
        autoFocus,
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
