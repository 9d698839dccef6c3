import type { ReactNode } from 'react';

type EmptyStateProps = { title: ReactNode; hint?: ReactNode; children?: ReactNode };

/** The text of an empty list. Its children can offer a first step. */
export function EmptyState({ title, hint, children }: EmptyStateProps) {
  return (
    <div className="flex flex-col items-center justify-center gap-1 px-4 py-8 text-center text-muted">
      <p className="text-balance text-body text-ink">{title}</p>
      {hint && <p className="text-balance text-note">{hint}</p>}
      {children && <div className="mt-3">{children}</div>}
    </div>
  );
}
