import { type KeyboardEvent, useState } from 'react';
import { useTranslation } from 'react-i18next';
import type { TaskId } from '../../../records/task/task';
import { isTextEntryTarget } from '../../../writing/isTextEntryTarget';
import { endByKey } from '../../pieces/endByKey';
import { useTextDraft } from '../../pieces/useTextEditing';

/**
 * Edits the due date as text, which may be a date or a phrase such as 明天. An empty field removes
 * the date.
 */
export function DueDateField({ taskId }: { taskId: TaskId }) {
  const { t } = useTranslation();
  const { draft, autoFocus, change, save, cancel } = useTextDraft(taskId);
  const [isWritingElsewhere] = useState(() => isTextEntryTarget(document.activeElement));
  const end = (event: KeyboardEvent) => {
    if (event.key !== 'Enter' && event.key !== 'Escape') return;
    // The focus goes back to the note, which would take the same key as a press.
    event.preventDefault();
    endByKey(event, () => (event.key === 'Enter' ? save(false) : cancel()));
  };
  return (
    <input
      // biome-ignore lint/a11y/noAutofocus: the user pressed the date to write here.
      autoFocus={autoFocus && !isWritingElsewhere}
      value={draft?.text ?? ''}
      enterKeyHint="done"
      aria-label={t('brainDump.clickToEditDate')}
      onChange={({ target }) => change(target.value, target.selectionStart)}
      // Whoever types a new date replaces the old one.
      onFocus={({ target }) => draft?.text === draft?.opened && target.select()}
      onClick={(event) => event.stopPropagation()}
      onBlur={() => save(true)}
      onKeyDown={end}
      className="ph-no-capture relative me-2 w-32 coarse:w-40 rounded-full bg-surface/80 px-2 py-0.5 text-hint tabular-nums coarse:text-base"
    />
  );
}
