import type { MouseEvent } from 'react';
import { useTranslation } from 'react-i18next';
import { getTaskLabel } from '../../../records/reference/getTaskLabel';
import type { Task } from '../../../records/task/task';
import { TaskTextWithReferences } from '../../pieces/TaskTextWithReferences';

type ArchivedTextProps = { task: Task; onEdit: (event: MouseEvent) => void };

/** The text of an archived task. It is rarely changed, so editing it takes a double click. */
export function ArchivedText({ task, onEdit }: ArchivedTextProps) {
  const { t } = useTranslation();
  return (
    // biome-ignore lint/a11y: the button inside starts editing for the keyboard.
    <div
      title={t('brainDump.doubleClickEdit')}
      onDoubleClick={onEdit}
      className="ph-no-capture relative min-w-0 grow touch-manipulation whitespace-pre-wrap break-words py-px"
    >
      <button
        type="button"
        aria-label={`${t('calendar.editTaskTitle')}: ${getTaskLabel(task)}`}
        onClick={onEdit}
        data-row-start
        className="pointer-events-none absolute inset-0 rounded-control"
      />
      <TaskTextWithReferences text={task.text} task={task} />
    </div>
  );
}
