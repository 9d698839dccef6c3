import type { ReactNode } from 'react';

type CardHeaderProps = {
  title: ReactNode;
  /** Stays in the card's middle, however wide its neighbours are. */
  middle?: ReactNode;
  /** Whether the tools wait until the card is hovered; where nothing hovers they never wait. */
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
