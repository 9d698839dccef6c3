/*
 * Builds a question with two buttons on top of the shared dialog frame. Escape and a press on the
 * backdrop count as cancelling, because the frame's close callback is `onCancel`. The dialog holds
 * no open state, so both callbacks have to lead the caller to change `isOpen`.
 */
import { type ReactNode, useId } from 'react';
import { useTranslation } from 'react-i18next';
import { Button } from './Button';
import { Dialog } from './Dialog';

type ConfirmDialogProps = {
  isOpen: boolean;
  title: ReactNode;
  message: ReactNode;
  /**
   * Called at each press of the confirm button. The dialog stays open until the caller sets
   * `isOpen` to false.
   */
  onConfirm: () => void;
  onCancel: () => void;
  confirmText?: ReactNode;
  cancelText?: ReactNode;
  isDanger?: boolean;
  children?: ReactNode;
};

/** Asks before a change that can't be undone. Other changes happen at once, with an undo in a toast. */
export function ConfirmDialog({
  isOpen,
  title,
  message,
  onConfirm,
  onCancel,
  confirmText,
  cancelText,
  isDanger = false,
  children,
}: ConfirmDialogProps) {
  // The translated labels are used only when a text is null or undefined.
  const { t } = useTranslation();
  // The frame is named and described by id, so the ids must differ between dialogs on the same
  // page.
  const id = useId();
  return (
    <Dialog
      isOpen={isOpen}
      onClose={onCancel}
      aria-labelledby={`${id}-title`}
      aria-describedby={`${id}-message`}
    >
      <h2 id={`${id}-title`} className="text-balance font-semibold text-body">
        {title}
      </h2>
      <p id={`${id}-message`} className="mt-2 whitespace-pre-line text-muted wrap-anywhere">
        {message}
      </p>
      {children && <div className="mt-4">{children}</div>}
      <div className="mt-6 flex flex-wrap justify-end gap-2">
        <Button look="plain" autoFocus onClick={onCancel}>
          {cancelText ?? t('common.cancel')}
        </Button>
        <Button look={isDanger ? 'danger' : 'solid'} onClick={onConfirm}>
          {confirmText ?? t('common.confirm')}
        </Button>
      </div>
    </Dialog>
  );
}
