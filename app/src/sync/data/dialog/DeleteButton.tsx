/*
 * Swaps a delete button for an inline confirmation, while the parent holds the state that decides
 * which of the two is drawn.
 */
import { Trash2Icon } from 'lucide-react';
import { InlineConfirm } from '../../../ui/InlineConfirm';
import { ModuleHeaderButton } from '../../../ui/ModuleHeaderButton';

type DeleteButtonProps = {
  title: string;
  isQuiet?: boolean;
  isAsked: boolean;
  ask: (isAsked: boolean) => void;
  onDelete: () => void;
};

/** A button that deletes. Its first press puts a question in its place. */
export function DeleteButton({ title, isQuiet, isAsked, ask, onDelete }: DeleteButtonProps) {
  return (
    <span className={isQuiet && !isAsked ? 'quiet' : ''}>
      {isAsked ? (
        <InlineConfirm
          onConfirm={() => {
            // The question is withdrawn before the deletion runs, so it does not stay open if the
            // entry remains or onDelete throws.
            ask(false);
            onDelete();
          }}
          onCancel={() => ask(false)}
        />
      ) : (
        <ModuleHeaderButton tone="danger" title={title} onClick={() => ask(true)}>
          <Trash2Icon />
        </ModuleHeaderButton>
      )}
    </span>
  );
}
