import { type MouseEvent, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { getTaskLabel } from '../../../records/reference/getTaskLabel';
import type { Task } from '../../../records/task/task';
import { TaskTextEditor } from '../../pieces/TaskTextEditor';
import { TaskTextWithReferences } from '../../pieces/TaskTextWithReferences';
import { openDraft, saveDraft, type TextDraft } from '../../pieces/textDraft';

type ArchivedTextProps = {
  task: Task;
  onEdit: () => void;
  /** Answers false when the text is not stored; then it stays in its editor. */
  onSave: (edited: string, isBlur: boolean) => boolean;
};

/** What is over is rarely changed, so it takes a double click to do that. */
export function ArchivedText({ task, onEdit, onSave }: ArchivedTextProps) {
  const { t } = useTranslation();
  const [edited, setEdited] = useState<TextDraft | null>(null);

  const edit = (event: MouseEvent) => {
    setEdited(openDraft(task, event));
    onEdit();
  };

  if (edited) {
    return (
      <TaskTextEditor
        autoFocus
        initialCaretOffset={edited.caret}
        value={edited.text}
        onChange={({ target }) => setEdited({ ...edited, text: target.value })}
        onSave={(isBlur) => {
          if (saveDraft(edited, (text) => onSave(text, isBlur))) setEdited(null);
        }}
        onCancel={() => setEdited(null)}
        aria-label={t('calendar.editTaskTitle')}
        data-board-mention="archived"
        data-task-editor-focus="brainDump"
      />
    );
  }
  return (
    // biome-ignore lint/a11y: the button inside starts editing for the keyboard.
    <div
      title={t('brainDump.doubleClickEdit')}
      onDoubleClick={edit}
      className="ph-no-capture relative min-w-0 grow touch-manipulation whitespace-pre-wrap break-words py-px"
    >
      <button
        type="button"
        aria-label={`${t('calendar.editTaskTitle')}: ${getTaskLabel(task)}`}
        onClick={edit}
        data-row-start
        className="pointer-events-none absolute inset-0 rounded-control"
      />
      <TaskTextWithReferences text={task.text} task={task} />
    </div>
  );
}
