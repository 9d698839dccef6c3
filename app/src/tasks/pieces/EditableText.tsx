import type { MouseEvent, ReactNode } from 'react';

type EditableTextProps = {
  /** What the keyboard's way to the editor is called. */
  label: string;
  onEdit: (event: MouseEvent<HTMLElement>) => void;
  className?: string;
  children: ReactNode;
};

/** A user's text that turns into its editor where it is clicked. */
export function EditableText({ label, onEdit, className = '', children }: EditableTextProps) {
  return (
    // biome-ignore lint/a11y: the button inside does the same for the keyboard.
    <div
      onClick={onEdit}
      className={`ph-no-capture relative min-w-0 grow cursor-text whitespace-pre-wrap break-words ${className}`}
    >
      {/* It covers the text for the focus ring alone: a pointer reaches the text and its links. */}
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
