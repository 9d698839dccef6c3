import { Trash2Icon } from 'lucide-react';
import { useRef } from 'react';
import { flushSync } from 'react-dom';
import { InlineConfirm } from '../../../ui/InlineConfirm';
import { ModuleHeaderButton } from '../../../ui/ModuleHeaderButton';
import { focusNeighbour } from './focusNeighbour';

type DeleteButtonProps = {
  title: string;
  isQuiet?: boolean;
  isAsked: boolean;
  ask: (isAsked: boolean) => void;
  onDelete: () => void;
};

/** Asks for a second press in its own place. */
export function DeleteButton({ title, isQuiet, isAsked, ask, onDelete }: DeleteButtonProps) {
  const place = useRef<HTMLSpanElement>(null);
  return (
    <span ref={place} className={isQuiet && !isAsked ? 'quiet' : ''}>
      {isAsked ? (
        <InlineConfirm
          onConfirm={() => {
            focusNeighbour(place.current);
            ask(false);
            onDelete();
          }}
          onCancel={() => {
            flushSync(() => ask(false));
            place.current?.querySelector('button')?.focus();
          }}
        />
      ) : (
        <ModuleHeaderButton tone="danger" title={title} onClick={() => ask(true)}>
          <Trash2Icon />
        </ModuleHeaderButton>
      )}
    </span>
  );
}
