import { CheckIcon, XIcon } from 'lucide-react';
import type { KeyboardEvent, MouseEvent } from 'react';
import { useTranslation } from 'react-i18next';
import { ModuleHeaderButton } from './ModuleHeaderButton';

type InlineConfirmProps = { onConfirm: () => void; onCancel: () => void };

/** Takes the place of a button that deletes. What lies around it hears of no press. */
export function InlineConfirm({ onConfirm, onCancel }: InlineConfirmProps) {
  const { t } = useTranslation();
  const press = (act: () => void) => (event: MouseEvent) => {
    event.stopPropagation();
    act();
  };
  const cancelByKey = (event: KeyboardEvent) => {
    if (event.key !== 'Escape') return;
    // What lies around it would close.
    event.preventDefault();
    onCancel();
  };
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: both buttons hear the key.
    <span onKeyDown={cancelByKey} className="inline-flex shrink-0 gap-1">
      <ModuleHeaderButton confirming title={t('common.confirm')} onClick={press(onConfirm)}>
        <CheckIcon />
      </ModuleHeaderButton>
      {/* A key that is held down asks again and again, but deletes nothing. */}
      <ModuleHeaderButton autoFocus title={t('common.cancel')} onClick={press(onCancel)}>
        <XIcon />
      </ModuleHeaderButton>
    </span>
  );
}
