/*
 * Shows one shortcut as a list row: its title, an optional description and message, and a button
 * with the current keys. The row keeps no recording state, and reports presses through callbacks.
 * While it records, the buttons for restoring and clearing are gone, and the keys button shows a
 * waiting text.
 */
import { XIcon } from 'lucide-react';
import { useId } from 'react';
import { useTranslation } from 'react-i18next';
import { ModuleHeaderButton } from '../../../ui/ModuleHeaderButton';
import type { ShortcutStatus } from './useDesktopShortcuts';

type ShortcutRowProps = {
  title: string;
  description?: string;
  status?: ShortcutStatus;
  /** Null while the action has no keys. */
  keys: string | null;
  /**
   * Used just for the text of the restore button. What gets restored is up to onRestore.
   */
  defaultKeys: string;
  isRecording: boolean;
  /**
   * Also called by a press during a recording, so the caller decides whether that stops it.
   */
  onRecord: () => void;
  onClear: () => void;
  onRestore: () => void;
};

/**
 * Only null counts as having no keys. It gives the dashed look and the 'no shortcut' text, and
 * hides the clear button.
 */
export function ShortcutRow({
  title,
  description,
  status,
  keys,
  defaultKeys,
  isRecording,
  onRecord,
  onClear,
  onRestore,
}: ShortcutRowProps) {
  const { t } = useTranslation();
  // The keys button is labelled by the title and by itself, so a screen reader hears 'Next Tag
  // Tab' and not just 'Tab'.
  const id = useId();
  // Recording is checked first, so a row without keys also gets the accent look while it waits.
  const look = isRecording
    ? 'border-accent bg-accent-soft text-accent-ink'
    : keys === null
      ? 'border-dashed border-line-strong text-muted'
      : 'border-line-strong bg-raised';
  return (
    <li className="hover-area flex min-h-12 items-center gap-2 py-1.5">
      <div className="me-auto min-w-0">
        <p id={id}>{title}</p>
        {description && <p className="text-hint text-muted">{description}</p>}
        {status?.message && (
          <p role="status" className={`text-hint ${TONES[status.tone]}`}>
            {status.message}
          </p>
        )}
      </div>
      {!isRecording && (
        <button
          type="button"
          onClick={onRestore}
          className="quiet press touch-target shrink-0 text-hint text-muted hover:text-ink"
        >
          {t('helpModal.restoreDefaultShortcut', { shortcut: defaultKeys })}
        </button>
      )}
      {keys !== null && !isRecording && (
        <ModuleHeaderButton
          compact
          title={t('settings.clearShortcut')}
          className="quiet"
          onClick={onClear}
        >
          <XIcon />
        </ModuleHeaderButton>
      )}
      <button
        type="button"
        id={`${id}-keys`}
        aria-labelledby={`${id} ${id}-keys`}
        aria-pressed={isRecording}
        onClick={onRecord}
        className={`press touch-target min-h-8 min-w-12 shrink-0 whitespace-pre rounded-lg border px-2.5 text-note ${look}`}
      >
        {isRecording ? t('settings.waitingRecord') : (keys ?? t('settings.noShortcut'))}
      </button>
    </li>
  );
}

/**
 * Text colours by the tone of a status. The empty tone is the neutral one, for messages that are
 * neither a success nor an error.
 */
const TONES = { '': 'text-muted', success: 'text-success-ink', error: 'text-danger-ink' };
