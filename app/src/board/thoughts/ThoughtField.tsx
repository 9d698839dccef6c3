/*
 * Adds to the shared text editor what a thought needs: the popup for mentions and a key for
 * saving. The caller's props come after `autoFocus`, so they can turn it off, but before the
 * `data-` marks and `onKeyDown`, which they cannot replace. A mention that is picked reaches the
 * caller through the same `onChange` as typed text.
 */
import { type ComponentProps, useContext } from 'react';
import { useTranslation } from 'react-i18next';
import type { BoardItemId } from '../../records/card/boardItem';
import { BoardItemsContext } from '../../references/BoardItemsContext';
import { useMentionPicker } from '../../references/picker/useMentionPicker';
import { TaskTextEditor } from '../../tasks/pieces/TaskTextEditor';

type ThoughtFieldProps = Omit<ComponentProps<typeof TaskTextEditor>, 'onChange' | 'onSave'> & {
  itemId: BoardItemId;
  onChange: (text: string) => void;
  onSave: () => void;
};

/** The text field for a thought. It offers links to all cards but the thought's own. */
export function ThoughtField({ itemId, onChange, onSave, ...field }: ThoughtFieldProps) {
  const { t } = useTranslation();
  const items = useContext(BoardItemsContext);
  const { popup, handlers } = useMentionPicker({ thoughtDraft: onChange }, items);
  return (
    <div {...handlers} className="min-w-0 flex-1">
      {popup}
      <TaskTextEditor
        aria-label={t('pasteBoard.thoughts.placeholder')}
        autoFocus
        {...field}
        data-board-mention="thoughtDraft"
        data-board-exclude={String(itemId)}
        onKeyDown={(event) => {
          // Enter alone is not handled here, since a thought may have several lines.
          if (event.key !== 'Enter' || !(event.metaKey || event.ctrlKey)) return;
          event.preventDefault();
          onSave();
        }}
      />
    </div>
  );
}
