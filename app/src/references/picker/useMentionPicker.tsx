import { type KeyboardEvent, type SyntheticEvent, useRef } from 'react';
import type { BoardItem } from '../../records/card/boardItem';
import type { ReferenceTask } from '../../records/reference/referenceTasks';
import { IME_SETTLE_MS } from '../../utils/installImeGuard';
import { MentionPicker, type MentionPickerHandle } from './MentionPicker';
import type { MentionField, MentionOptions, MentionSetters } from './mention';

/**
 * Offers cards and tasks to link once the user types `[[` in a field with the attribute
 * `data-board-mention`. The host adds the handlers to an element around its fields and renders the
 * popup in it. Searching and choosing don't render the host again.
 */
export function useMentionPicker(
  setters: MentionSetters,
  boardItems: readonly BoardItem[],
  /** With `stored`, the popup reads all tasks itself when it opens. */
  tasks: readonly ReferenceTask[] | 'stored' = NO_TASKS,
  options: MentionOptions = {},
) {
  const picker = useRef<MentionPickerHandle>(null);
  const composedAt = useRef(Number.NEGATIVE_INFINITY);

  const follow = ({ target }: Pick<SyntheticEvent, 'target'>) => {
    const field = fieldOf(target);
    if (field && setters[field.dataset.boardMention ?? '']) picker.current?.follow(field);
  };
  const close = () => picker.current?.close();

  return {
    items: boardItems,
    follow,
    popup: <MentionPicker ref={picker} boardItems={boardItems} tasks={tasks} options={options} />,
    handlers: {
      onInputCapture: (event: SyntheticEvent<Element, InputEvent>) => {
        const field = fieldOf(event.target);
        if (field) setters[field.dataset.boardMention ?? '']?.(field.value, field);
        if (!event.nativeEvent.isComposing) follow(event);
      },
      onClickCapture: follow,
      onKeyUpCapture: (event: KeyboardEvent) => {
        if (/^(ArrowLeft|ArrowRight|Home|End)$/.test(event.key)) follow(event);
      },
      onKeyDownCapture: (event: KeyboardEvent) => {
        if (event.timeStamp - composedAt.current >= IME_SETTLE_MS) picker.current?.press(event);
      },
      onCompositionStartCapture: close,
      onCompositionEndCapture: (event: SyntheticEvent) => {
        composedAt.current = event.timeStamp;
        follow(event);
      },
      onBlurCapture: close,
    },
  };
}

const NO_TASKS: never[] = [];

function fieldOf(target: EventTarget): MentionField | null {
  return (target as Element).closest<MentionField>('[data-board-mention]');
}
