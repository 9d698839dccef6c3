import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { formatDateDisplay } from '../../../utils/dateUtils';

type DueDateFieldProps = {
  dueDate: string | null | undefined;
  onSave: (text: string) => void;
  onCancel: () => void;
};

/** Takes dates as one writes or says them. An empty field means no date. */
export function DueDateField({ dueDate, onSave, onCancel }: DueDateFieldProps) {
  const { t } = useTranslation();
  const [opened] = useState(() => formatDateDisplay(dueDate));
  const [text, setText] = useState(opened);
  // What was only looked at may have been changed in another window.
  const save = () => (text === opened ? onCancel() : onSave(text));
  return (
    <input
      // biome-ignore lint/a11y/noAutofocus: the user pressed the date to write here.
      autoFocus
      value={text}
      aria-label={t('brainDump.clickToEditDate')}
      onChange={({ target }) => setText(target.value)}
      onClick={(event) => event.stopPropagation()}
      onBlur={save}
      onKeyDown={(event) => event.key === 'Enter' && save()}
      className="ph-no-capture relative me-2 w-32 coarse:w-40 rounded-full bg-surface/80 px-2 py-0.5 text-hint tabular-nums coarse:text-base"
    />
  );
}
