import { Trash2Icon } from 'lucide-react';
import { useState } from 'react';
import { InlineConfirm } from '../../../ui/InlineConfirm';
import { ModuleHeaderButton } from '../../../ui/ModuleHeaderButton';

type DeleteButtonProps = { label: string; onDelete: () => void; compact?: boolean };

/** Asks in its own place before it deletes. */
export function DeleteButton({ label, onDelete, compact }: DeleteButtonProps) {
  const [isAsking, ask] = useState(false);
  if (isAsking) return <InlineConfirm onConfirm={onDelete} onCancel={() => ask(false)} />;
  return (
    <ModuleHeaderButton tone="danger" compact={compact} title={label} onClick={() => ask(true)}>
      <Trash2Icon />
    </ModuleHeaderButton>
  );
}
