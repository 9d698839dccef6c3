import type { MouseEvent, ReactNode } from 'react';

type EditableTextProps = {
  /** The name of the button that opens the editor by keyboard. */
  label: string;
  onEdit: (event: MouseEvent<HTMLElement>) => void;
  className?: string;
  children: ReactNode;
};

/** A text that opens its editor when it is clicked. */
export function EditableText({ label, onEdit, className = '', children }: EditableTextProps) {
  return (
    // biome-ignore lint/a11y: the button inside does the same for the keyboard.
    <div
      onClick={onEdit}
      // The second press of a double click may miss the text, because the first one has opened its task.
      onDoubleClick={onEdit}
      className={`ph-no-capture relative min-w-0 grow cursor-text whitespace-pre-wrap break-words ${className}`}
    >
      {/* The button covers the text only for its focus ring. Clicks reach the text and its links. */}
      <button
        type="button"
        aria-label={label}
        data-row-start
        className="pointer-events-none absolute inset-0 rounded-control"
      />
      {children}
    </div>
  );
}
