import { type MouseEvent, memo, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { getClickTextOffset } from '../../../hooks/getClickTextOffset';
import type { Task } from '../../../records/task/task';
import { Checkbox } from '../../../ui/Checkbox';
import type { TaskListDrag } from '../../drag/taskListDrag';
import { TaskCard } from '../../pieces/TaskCard';
import { TaskTextEditor } from '../../pieces/TaskTextEditor';
import { getEditText } from '../getEditText';
import { ClosedTask } from './ClosedTask';
import { OpenTask } from './OpenTask';
import type { EditedPart, RowActions } from './rowActions';

type TaskRowProps = {
  task: Task;
  isExpanded: boolean;
  edited: EditedPart | null;
  actions: RowActions;
  /** For the expanded task, whose steps can be dragged too. */
  drag: TaskListDrag | null;
};

/** Hundreds of rows may be mounted: one renders again only when its own record or state changes. */
export const TaskRow = memo(function TaskRow({
  task,
  isExpanded,
  edited,
  actions,
  drag,
}: TaskRowProps) {
  const { t } = useTranslation();
  const [draft, setDraft] = useState('');
  const [caret, setCaret] = useState<number | null>(null);
  const isComposing = useRef(false);

  const editText = (event: MouseEvent) => {
    const text = getEditText(task);
    setDraft(text);
    setCaret(getClickTextOffset(event, text));
    actions.edit(task.id, 'text');
  };
  const saveText = () => {
    if (actions.saveTaskEdit(task.id, draft)) actions.edit(task.id);
  };

  const checkbox = (
    <Checkbox
      variant="brainDump"
      checked={task.done}
      ariaLabel={task.text}
      onChange={() => actions.toggleTask(task.id)}
      className="analytics-task-checkbox"
    />
  );
  const editor = edited === 'text' && (
    <TaskTextEditor
      autoFocus
      initialCaretOffset={caret}
      value={draft}
      onChange={({ target }) => setDraft(target.value)}
      onSave={saveText}
      onCancel={() => actions.edit(task.id)}
      onCompositionStart={() => {
        isComposing.current = true;
      }}
      onCompositionEnd={() => {
        isComposing.current = false;
      }}
      aria-label={t('calendar.editTaskTitle')}
      data-board-mention="task"
      data-task-editor-focus="brainDump"
    />
  );

  if (isExpanded) {
    return (
      <OpenTask
        {...{ task, checkbox, editor, actions, drag }}
        onEditText={editText}
        onCollapse={() => {
          if (editor && !isComposing.current) saveText();
          actions.collapse();
        }}
      />
    );
  }
  // The editor stays when another task is opened over a text that could not be saved.
  if (editor) {
    return (
      <TaskCard task={task} style={{}} className="flex items-start gap-2.5">
        {checkbox}
        {editor}
      </TaskCard>
    );
  }
  return <ClosedTask {...{ task, checkbox, actions }} isEditingDate={edited === 'date'} />;
});
