/*
 * Draws the round buttons in the row of tabs: the tabs themselves, and the button that opens the
 * menu of the selected one. Both keep no state and share `stripItemClass`, so they stay equally
 * high.
 */
import { EllipsisIcon } from 'lucide-react';
import type { ComponentProps, MouseEvent } from 'react';

type BoardTabButtonProps = ComponentProps<'button'> & {
  label: string;
  count?: number;
  active?: boolean;
  /**
   * Without it the count is not shown, whereas with it even a 0 is.
   */
  showCount?: boolean;
  dragging?: boolean;
};

/** The size of all buttons in the row of tabs. */
export const stripItemClass =
  'press relative flex h-9 shrink-0 items-center justify-center gap-1.5 rounded-full font-medium text-note any-pointer-coarse:h-11';

/**
 * All other button props are spread after the fixed ones, so a `className` or `role` passed in
 * replaces the one set here. The label and count are `relative` to stay above the coloured
 * background of the active tab, which is positioned, too.
 */
export function BoardTabButton({
  label,
  count = 0,
  active = false,
  showCount = false,
  dragging = false,
  ...props
}: BoardTabButtonProps) {
  return (
    <button
      type="button"
      role="tab"
      aria-selected={active}
      className={`ph-no-capture analytics-tab-button px-3 ${stripItemClass} ${
        active ? 'text-accent-ink' : 'text-muted hover:text-ink'
      } ${dragging ? 'scale-95 cursor-grabbing opacity-50' : ''}`}
      {...props}
    >
      {active && (
        <span className="absolute inset-0 rounded-full bg-accent-soft transition-[opacity,scale] duration-200 starting:scale-95 starting:opacity-0 motion-reduce:transition-none" />
      )}
      <span data-opens={`rename ${label}`} className="relative max-w-48 truncate">
        {label}
      </span>
      {showCount && <span className="relative text-hint tabular-nums">{count}</span>}
    </button>
  );
}

/**
 * The button shows just an icon, so `label` is its only name for screen readers.
 */
type ManageTabButtonProps = { label: string; onClick: (event: MouseEvent) => void };

/** Opens the menu of the selected tab on touch screens, which have no right-click. */
export function ManageTabButton({ label, onClick }: ManageTabButtonProps) {
  return (
    <button
      type="button"
      aria-label={label}
      onClick={onClick}
      className={`aspect-square text-muted hover:bg-sunken hover:text-ink ${stripItemClass}`}
    >
      <EllipsisIcon className="size-4" />
    </button>
  );
}
