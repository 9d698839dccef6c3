import { CheckIcon, XIcon } from 'lucide-react';
import { type KeyboardEvent, type MouseEvent, useRef } from 'react';
import { flushSync } from 'react-dom';
import { useTranslation } from 'react-i18next';
import { focusNeighbour } from './focusNeighbour';
import { ModuleHeaderButton } from './ModuleHeaderButton';

type InlineConfirmProps = { onConfirm: () => void; onCancel: () => void };

/**
 * Asks for confirmation in place of a delete button. The focus returns to that button or, if its
 * row is deleted, moves to the next row. Presses and keys do not reach the elements around it.
 */
export function InlineConfirm({ onConfirm, onCancel }: InlineConfirmProps) {
  const { t } = useTranslation();
  const question = useRef<HTMLSpanElement>(null);

  const confirm = (event: MouseEvent) => {
    event.stopPropagation();
    focusNeighbour(question.current);
    onConfirm();
  };
  const cancel = (event: MouseEvent | KeyboardEvent) => {
    event.stopPropagation();
    const around = question.current?.parentElement?.children ?? [];
    const place = [...around].indexOf(question.current as Element);
    flushSync(onCancel);
    (around[place] as HTMLElement | undefined)?.focus({ preventScroll: true });
  };

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: the keys come from the two buttons inside.
    <span
      ref={question}
      data-menu=""
      onKeyDown={(event) => {
        if (event.key !== 'Escape') return;
        // Without this, the same key would also close the dialog or window around it.
        event.preventDefault();
        cancel(event);
      }}
      className="inline-flex shrink-0 gap-1"
    >
      <ModuleHeaderButton confirming title={t('common.confirm')} onClick={confirm}>
        <CheckIcon />
      </ModuleHeaderButton>
      {/* This button gets the focus, so that a delete key that is held down can't confirm. */}
      <ModuleHeaderButton autoFocus title={t('common.cancel')} onClick={cancel}>
        <XIcon />
      </ModuleHeaderButton>
    </span>
  );
}
