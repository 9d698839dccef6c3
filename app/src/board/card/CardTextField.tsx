import type { ComponentProps } from 'react';
import { TaskTextEditor } from '../../tasks/pieces/TaskTextEditor';

/** A text of a card while it is edited in its place. */
export function CardTextField({
  className = 'text-note leading-relaxed',
  ...field
}: ComponentProps<typeof TaskTextEditor>) {
  return <TaskTextEditor className={className} {...field} />;
}
