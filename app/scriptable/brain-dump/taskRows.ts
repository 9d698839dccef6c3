/*
 * Turns one task into rows for a table: a main row with checkbox, text and expand button, and
 * below it, when expanded, the details. Nothing here changes a task. Taps go back to the caller
 * through the callbacks in the options, with the sub-task as an argument, or without one when the
 * task itself is meant.
 */
import { notice } from '../core/ask';
import { createRow, fitHeight } from '../core/table';
import { COLORS } from '../core/widget';
import type { PhoneRow } from '../phone';
import { labelDate } from './dueDate';
import { getSubtasks, isDone, type Subtask, type Task } from './task';

type TaskRowOptions = {
  /** What the row says about its last change. */
  feedback?: string;
  isExpanded: boolean;
  /** Missing if the list has no sub-tasks, as with reminders. */
  onExpand?: () => void;
  onEdit: (subtask?: Subtask) => void;
  onCheck: (done: boolean, subtask?: Subtask) => void;
  onAddSubtask: () => void;
};

/** The row of a task. When expanded, rows with its whole text and its sub-tasks follow. */
export function createTaskRows(task: Task, options: TaskRowOptions): PhoneRow[] {
  const { feedback, onExpand, onEdit, onCheck, onAddSubtask } = options;
  const subtasks = getSubtasks(task);
  // A list without `onExpand` stays collapsed, even if `isExpanded` is true.
  const isExpanded = Boolean(onExpand) && options.isExpanded;
  const progress = `${subtasks.filter(isDone).length}/${subtasks.length}`;
  // With 1 of 3 sub-tasks done, the button reads 1/3 whether expanded or not. The arrows appear
  // only without sub-tasks.
  const toggle = subtasks.length ? progress : isExpanded ? '▾' : '▸';
  const row = createRow({
    ...describe(task, feedback),
    before: createCheckbox(task),
    height: fitHeight(task.text, 22, 30, [72, 120]),
    after: onExpand ? [{ title: toggle, onTap: onExpand, color: COLORS.muted }] : [],
    onSelect: () => onEdit(),
  });
  if (!isExpanded) return [row];
  const rows = [row];
  // In the main row, 60 characters get a height of 22 × 3 + 30 = 96. From 81 on, 22 × 5 + 30 = 140
  // is cut to 120, so a long text is repeated in a roomier row.
  if (task.text.length > 60) {
    rows.push(
      createRow({
        title: task.text,
        isChild: true,
        height: fitHeight(task.text, 24, 0, [64, 240]),
        onSelect: () => onEdit(),
      }),
    );
  }
  rows.push(...subtasks.map(createSubtaskRow));
  rows.push(
    createRow({
      title: '    ＋ 添加子任务',
      color: COLORS.accent,
      isChild: true,
      onSelect: onAddSubtask,
    }),
  );
  return rows;

  function createSubtaskRow(subtask: Subtask) {
    // The loose comparison accepts an id of 0. Without an id there is no checkbox, and a tap only
    // shows a notice.
    const hasId = subtask.id != null;
    return createRow({
      ...describe(subtask),
      before: hasId ? createCheckbox(subtask, subtask) : undefined,
      isChild: true,
      height: fitHeight(subtask.text, 21, 20, [60, 110]),
      onSelect: () => void (hasId ? onEdit(subtask) : notice('该子任务缺少 ID，暂时无法编辑。')),
    });
  }

  function createCheckbox(entry: Subtask, subtask?: Subtask) {
    const done = isDone(entry);
    return {
      title: done ? '☑' : '☐',
      color: done ? COLORS.accent : COLORS.muted,
      // Asks for the opposite of the state at drawing time, so the rows must be created anew after
      // a change.
      onTap: () => onCheck(!done, subtask),
    };
  }
}

const describe = (entry: Subtask, feedback?: string) => ({
  title: entry.text,
  subtitle: [labelDate(entry.dueDate), feedback].filter(Boolean).join(' · '),
  color: isDone(entry) ? COLORS.muted : COLORS.text,
});
