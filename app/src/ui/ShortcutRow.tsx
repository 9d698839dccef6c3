/*
 * Renders one list item with the name of an action, its shortcut and the buttons to change it. The
 * row keeps no state and listens to no keys: `keys` and `isRecording` come from the caller, and
 * each press only calls back. Recording takes precedence over the stored shortcut in the text, the
 * colours and the choice of buttons.
 */
import { XIcon } from 'lucide-react';
import { type ReactNode, useId } from 'react';
import { ModuleHeaderButton } from './ModuleHeaderButton';

/**
 * An empty `message` hides the status whatever its tone, so a caller can keep the object and blank
 * the text.
 */
export type ShortcutStatus = { message: string; tone: '' | 'success' | 'error' };

type ShortcutRowProps = {
  title: string;
  description?: string;
  status?: ShortcutStatus;
  /** Null while the action has no shortcut. */
  keys: string | null;
  isRecording: boolean;
  /**
   * The caller passes all wording, so the row does no translation itself.
   */
  texts: {
    none: string;
    recording: string;
    recordingHint?: string;
    clear: string;
    restore: ReactNode;
    restoreHint?: string;
  };
  /**
   * Called on each press of the shortcut button, also while recording. The caller decides what a
   * second press means.
   */
  onRecord: () => void;
  onClear: () => void;
  /**
   * Without it, the restore button is not rendered.
   */
  onRestore?: () => void;
  /** Controls that choose where the shortcut works. */
  children?: ReactNode;
};

/** An action and its shortcut, which the user can record, remove and restore. */
export function ShortcutRow({
  title,
  description,
  status,
  keys,
  isRecording,
  texts,
  onRecord,
  onClear,
  onRestore,
  children,
}: ShortcutRowProps) {
  // The title has this id and the shortcut button has it with `-keys` added. The button is
  // labelled by both, so it is read as the action followed by its keys, not as the keys alone.
  const id = useId();
  const columns = children ? COLUMNS : NO_COLUMNS;
  // The order of the tests matters. With `keys` null and recording on, the row gets the accent
  // colours and not the dashed border of an empty shortcut.
  const look = isRecording
    ? 'border-accent bg-accent-soft text-accent-ink'
    : keys === null
      ? 'border-dashed border-line-strong text-muted'
      : 'border-line-strong bg-raised';
  // The clear button needs both a shortcut and no recording, so there is nothing to clear by
  // mistake while new keys are awaited.
  return (
    <li className={`hover-area flex min-h-12 items-center gap-2 py-1.5 ${columns.row}`}>
      <div className={`me-auto min-w-0 ${columns.name}`}>
        <div className="flex flex-wrap items-baseline gap-x-3">
          <p id={id}>{title}</p>
          {status?.message && (
            <p role="status" className={`text-hint ${TONES[status.tone]}`}>
              {status.message}
            </p>
          )}
        </div>
        {description && <p className="text-hint text-muted">{description}</p>}
      </div>
      {children}
      <div className={`flex shrink-0 items-center justify-end gap-2 ${columns.tools}`}>
        {onRestore && (
          <button
            type="button"
            title={texts.restoreHint}
            onClick={onRestore}
            className="quiet press touch-target shrink-0 text-hint text-muted hover:text-ink"
          >
            {texts.restore}
          </button>
        )}
        {keys !== null && !isRecording && (
          <ModuleHeaderButton compact title={texts.clear} className="quiet" onClick={onClear}>
            <XIcon />
          </ModuleHeaderButton>
        )}
        <button
          type="button"
          id={`${id}-keys`}
          aria-labelledby={`${id} ${id}-keys`}
          aria-pressed={isRecording}
          data-takes-keys={isRecording}
          title={isRecording ? texts.recordingHint : undefined}
          onClick={onRecord}
          className={`press touch-target min-h-8 min-w-12 shrink-0 whitespace-pre rounded-lg border px-2.5 text-note ${look}`}
        >
          {isRecording ? texts.recording : (keys ?? texts.none)}
        </button>
      </div>
    </li>
  );
}

/** With children, columns keep them aligned between rows. A narrow window puts them below the name. */
const COLUMNS = {
  row: 'max-[760px]:flex-wrap',
  name: 'max-[760px]:w-full',
  tools: 'min-w-54 max-[760px]:ms-auto',
};
const NO_COLUMNS = { row: '', name: '', tools: '' };

/**
 * The empty tone is a key too, so each `ShortcutStatus` finds a colour without a fallback.
 */
const TONES = { '': 'text-muted', success: 'text-success-ink', error: 'text-danger-ink' };
