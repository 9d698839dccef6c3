import type { BoardCardProps } from '../cardProps';

/**
 * Whether a card need not be rendered again. Callbacks are not compared, since older ones act on the
 * current board as well. The form counts only for the card that is being edited.
 */
export function areBoardCardPropsEqual(before: BoardCardProps, after: BoardCardProps): boolean {
  return (Object.keys(after) as (keyof BoardCardProps)[]).every(
    (name) =>
      Object.is(before[name], after[name]) ||
      typeof after[name] === 'function' ||
      (!after.isEditing && FORM.includes(name)),
  );
}

const FORM: readonly (keyof BoardCardProps)[] = [
  'editTitle',
  'editText',
  'editNote',
  'editThoughts',
  'editSourceUrl',
];
