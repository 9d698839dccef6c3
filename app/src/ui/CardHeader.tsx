import type { ReactNode } from 'react';

type CardHeaderProps = {
  title: ReactNode;
  /** An element that stays centred in the card, whatever the width of the others. */
  middle?: ReactNode;
  /** Hides the tools until the card is hovered. On touch screens they are always visible. */
  quiet?: boolean;
  /** The tools at the end of the row. */
  children?: ReactNode;
};

export function CardHeader({ title, middle, quiet = true, children }: CardHeaderProps) {
  return (
    <header className="mb-3 grid min-h-8 grid-cols-[1fr_auto_minmax(auto,1fr)] items-center gap-2">
      <h2 className="flex min-w-0 font-semibold text-body">{title}</h2>
      <div>{middle}</div>
      <div
        className={`flex justify-end gap-0.5 has-[>.module-header-button:last-child]:-me-2 ${quiet ? 'quiet' : ''}`}
      >
        {children}
      </div>
    </header>
  );
}
