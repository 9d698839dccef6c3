import type { ReactNode } from 'react';

type BadgeProps = { tone?: keyof typeof TONES; children: ReactNode; className?: string };

/** A word or a number that describes the text beside it. */
export function Badge({ tone = 'neutral', children, className = '' }: BadgeProps) {
  return (
    <span
      className={`inline-flex min-h-5 max-w-full items-center gap-1 rounded-full px-2 py-0.5 font-medium text-hint tabular-nums [&_svg]:size-3 [&_svg]:shrink-0 ${TONES[tone]} ${className}`}
    >
      {children}
    </span>
  );
}

const TONES = {
  neutral: 'bg-sunken text-muted',
  accent: 'bg-accent-soft text-accent-ink',
  clay: 'bg-clay-soft text-clay-ink',
  success: 'bg-success-soft text-success-ink',
  warning: 'bg-warning-soft text-warning-ink',
  danger: 'bg-danger-soft text-danger-ink',
  /** For a badge on a coloured note, with the note's text colour. */
  note: 'bg-surface/60',
};
