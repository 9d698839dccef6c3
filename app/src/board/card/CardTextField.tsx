import type { ComponentProps } from 'react';
import { TaskTextEditor } from '../../tasks/pieces/TaskTextEditor';

/** A text field for editing a part of a card in its place. */
export function CardTextField({
  className = 'text-note leading-relaxed',
  ...field
}: ComponentProps<typeof TaskTextEditor>) {
  return <TaskTextEditor className={className} {...field} />;
}
