/*
 * Provides a read-only field with a button beside it, and a label for such buttons that reports
 * how copying went. The two are separate, so the label also works inside plain buttons that have
 * no field. Neither copies anything itself: the caller's handler does, and the result returns
 * through the shared feedback.
 */
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { Button } from '../../../ui/Button';
import { CopyStatusIcon } from '../../../ui/CopyStatusIcon';
import { INPUT_CLASS } from '../../../ui/inputClasses';
import type { Copy } from './useCopy';

type CopyFieldProps = {
  label: string;
  value: string;
  children: ReactNode;
  /**
   * Replaces the visible text as the button's accessible name.
   */
  buttonLabel?: string;
  disabled?: boolean;
  onClick: () => void;
};

/** A field with a text to copy, and a button. */
export function CopyField({
  label,
  value,
  children,
  buttonLabel,
  disabled,
  onClick,
}: CopyFieldProps) {
  // Focus selects the whole value, so it can also be copied by hand.
  return (
    <div className="flex flex-wrap gap-2">
      <input
        readOnly
        aria-label={label}
        value={value}
        placeholder="—"
        onFocus={(event) => event.currentTarget.select()}
        className={`${INPUT_CLASS} min-w-0 flex-1 basis-32 truncate`}
      />
      <Button
        look="plain"
        aria-label={buttonLabel}
        aria-live="polite"
        disabled={disabled}
        onClick={onClick}
      >
        {children}
      </Button>
    </div>
  );
}

type CopyLabelProps = { copy: Copy; target: string; children?: ReactNode };

export function CopyLabel({ copy: { feedback }, target, children }: CopyLabelProps) {
  const { t } = useTranslation();
  // Undefined means that the latest outcome belongs to another target or that there is none. If
  // copying script failed, the label for tasks-url gets undefined and keeps its usual text, while
  // the one for script gets false and shows the failure.
  const success = feedback?.target === target ? feedback.success : undefined;
  return (
    <>
      <CopyStatusIcon success={success === true} />
      {success && <span className="sr-only">{t('helpModal.integrations.copied')}</span>}
      {success === false
        ? t('helpModal.integrations.copyFailed')
        : (children ?? t('helpModal.integrations.copy'))}
    </>
  );
}
