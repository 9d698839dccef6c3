import type { LucideIcon } from 'lucide-react';
import type { ComponentProps } from 'react';

type NavigationButtonProps = ComponentProps<'button'> & {
  icon: LucideIcon;
  iconClassName?: string;
};

/** A button named by its title. It is coloured while its panel is open or its feature is on. */
export function NavigationButton({
  icon: Icon,
  iconClassName = '',
  title,
  className = 'text-muted enabled:hover:text-ink',
  ...props
}: NavigationButtonProps) {
  return (
    <button
      type="button"
      title={title}
      aria-label={title}
      className={`press grid size-11 shrink-0 place-items-center rounded-full enabled:hover:bg-sunken aria-expanded:bg-accent-soft! aria-expanded:text-accent-ink! aria-pressed:bg-accent-soft! aria-pressed:text-accent-ink! ${className}`}
      {...props}
    >
      <Icon className={`size-5 ${iconClassName}`} strokeWidth={1.75} />
    </button>
  );
}
