import { CheckIcon, XIcon } from 'lucide-react';
import { type KeyboardEvent, type MouseEvent, useRef } from 'react';
import { flushSync } from 'react-dom';
import { useTranslation } from 'react-i18next';
import { focusNeighbour } from './focusNeighbour';
import { ModuleHeaderButton } from './ModuleHeaderButton';

type InlineConfirmProps = { onConfirm: () => void; onCancel: () => void };

/**
 * Takes the place of a button that deletes, and leaves the keyboard there or, when a row has gone,
 * at the next one. What lies around it hears of no press.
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
    // biome-ignore lint/a11y/noStaticElementInteractions: both buttons hear the key.
    <span
      ref={question}
      onKeyDown={(event) => {
        if (event.key !== 'Escape') return;
        // What lies around it would close.
        event.preventDefault();
        cancel(event);
      }}
      className="inline-flex shrink-0 gap-1"
    >
      <ModuleHeaderButton confirming title={t('common.confirm')} onClick={confirm}>
        <CheckIcon />
      </ModuleHeaderButton>
      {/* A key that is held down asks again and again, but deletes nothing. */}
      <ModuleHeaderButton autoFocus title={t('common.cancel')} onClick={cancel}>
        <XIcon />
      </ModuleHeaderButton>
    </span>
  );
}
