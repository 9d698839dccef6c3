import type { ComponentProps } from 'react';

type ModuleHeaderButtonProps = ComponentProps<'button'> & {
  compact?: boolean;
  /** Whether the button's feature is turned on. */
  active?: boolean;
  /** Whether the button waits for a second press to confirm. */
  confirming?: boolean;
  tone?: keyof typeof TONES;
};

export function ModuleHeaderButton({
  compact = false,
  active = false,
  confirming = false,
  tone = 'default',
  title,
  'aria-label': label = title,
  className = '',
  ...props
}: ModuleHeaderButtonProps) {
  const width = compact ? 'min-w-6 px-1 coarse:min-w-8' : 'min-w-8 px-2 coarse:min-w-11';
  const look = confirming ? CONFIRMING : active ? ACTIVE : TONES[tone];
  return (
    <button
      type="button"
      title={title}
      aria-label={label}
      className={`module-header-button press inline-flex h-8 shrink-0 items-center justify-center gap-1 rounded-control font-medium text-note disabled:cursor-not-allowed disabled:opacity-40 coarse:h-11 [&_svg]:size-4 ${width} ${look} ${className}`}
      {...props}
    />
  );
}

/** Narrower buttons in a narrow card, for a header with many tools that needs room for the title. */
export const moduleToolClass = '@max-md:min-w-7 @max-md:px-1 coarse:@max-md:min-w-8';

const TONES = {
  default: 'text-muted enabled:hover:text-accent-ink',
  /** For buttons on pictures and videos. */
  overlay: 'bg-white/15 text-white enabled:hover:bg-white/25',
  inverse: 'bg-slate-950/55 text-white enabled:hover:bg-slate-950/70',
  danger: 'text-muted enabled:hover:bg-danger-soft enabled:hover:text-danger-ink',
};
const ACTIVE = 'bg-accent-soft text-accent-ink';
const CONFIRMING = 'bg-danger-solid text-white ring-2 ring-danger/40';
