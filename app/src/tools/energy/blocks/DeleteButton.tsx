import { Trash2Icon } from 'lucide-react';
import { useState } from 'react';
import { InlineConfirm } from '../../../ui/InlineConfirm';
import { ModuleHeaderButton } from '../../../ui/ModuleHeaderButton';

type DeleteButtonProps = { label: string; onDelete: () => void; compact?: boolean };

/** Asks for confirmation in its own place. The question closes when the focus moves elsewhere. */
export function DeleteButton({ label, onDelete, compact }: DeleteButtonProps) {
  const [isAsking, ask] = useState(false);
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: the event comes from the buttons inside.
    <span
      onBlur={({ currentTarget, relatedTarget }) => {
        if (relatedTarget && !currentTarget.contains(relatedTarget)) ask(false);
      }}
    >
      {isAsking ? (
        <InlineConfirm onConfirm={onDelete} onCancel={() => ask(false)} />
      ) : (
        <ModuleHeaderButton tone="danger" compact={compact} title={label} onClick={() => ask(true)}>
          <Trash2Icon />
        </ModuleHeaderButton>
      )}
    </span>
  );
}
