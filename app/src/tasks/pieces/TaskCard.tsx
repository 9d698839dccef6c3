import type { ComponentProps } from 'react';
import { getTagColorClasses } from '../../records/task/stickyStyle';
import type { Task } from '../../records/task/task';
import { EDITOR_PANEL_CLASS } from '../../ui/inputClasses';

type TaskCardProps = ComponentProps<'div'> & { task: Task; expanded?: boolean };

/** A task as a sticky note, or opened as a panel in which it is edited. */
export function TaskCard({
  task,
  expanded = false,
  className = '',
  // The upper end of a long text would stand beside the list.
  style = expanded || task.text.length > LONG ? undefined : { rotate: `${task.rotation ?? 0}deg` },
  ...props
}: TaskCardProps) {
  // A finished task fades, and stays readable only in black or white.
  const done = task.done === true ? 'text-black! opacity-60 grayscale dark:text-white!' : '';
  const look = expanded
    ? EDITOR_PANEL_CLASS
    : `select-none rounded-note px-3 py-2.5 ${getTagColorClasses(task.colorClass, PLAIN)} ${done}`;
  return <div style={style} className={`text-body ${look} ${className}`} {...props} />;
}

const LONG = 500;

/** The colours of tasks that have none of their own. */
const PLAIN = 'bg-slate-100 text-slate-700 dark:bg-slate-700 dark:text-slate-200';
