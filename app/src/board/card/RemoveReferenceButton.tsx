/*
 * Shows a small button that removes a reference and leaves the removal itself to its caller.
 */
import { XIcon } from 'lucide-react';
import { useTranslation } from 'react-i18next';

type RemoveReferenceButtonProps = { name?: string; onRemove: () => void };

export function RemoveReferenceButton({ name, onRemove }: RemoveReferenceButtonProps) {
  const { t } = useTranslation();
  // The visible text stays short; with a name, the label for screen readers tells which reference
  // goes.
  const text = t('common.removeReference');
  return (
    <button
      type="button"
      aria-label={name ? t('common.removeNamedReference', { name }) : text}
      onClick={(event) => {
        // Without this, the click would also reach the handlers of elements around the button.
        event.stopPropagation();
        onRemove();
      }}
      className="touch-target press inline-flex h-7 items-center gap-1 rounded-full px-2 text-hint text-muted hover:bg-sunken hover:text-ink"
    >
      <XIcon className="size-3.5" />
      {text}
    </button>
  );
}
