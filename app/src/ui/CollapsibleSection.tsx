/*
 * Wraps a native `details` element and adds its content only while it is open. The browser opens
 * and closes the element, and its toggle event then updates the state that decides whether the
 * content is rendered. Closing removes the content, so state held by components inside it is lost.
 */
import { ChevronRightIcon } from 'lucide-react';
import { type ComponentProps, type ReactNode, useState } from 'react';

type CollapsibleSectionProps = Omit<ComponentProps<'details'>, 'title'> & {
  title: ReactNode;
  defaultOpen?: boolean;
  /** Shown at the end of the title's row. */
  trailing?: ReactNode;
  contentClassName?: string;
};

export function CollapsibleSection({
  title,
  children,
  defaultOpen = false,
  trailing,
  className = '',
  contentClassName = '',
  ...props
}: CollapsibleSectionProps) {
  // Starts like the `open` attribute, so a section that is open by default has its content in the
  // first render.
  const [isOpen, setOpen] = useState(defaultOpen);
  return (
    <details
      open={defaultOpen}
      className={`group/section ${className}`}
      {...props}
      onToggle={(event) => {
        // This handler replaces the one from the spread props, so it has to call the caller's
        // handler itself.
        setOpen(event.currentTarget.open);
        props.onToggle?.(event);
      }}
    >
      <summary className="flex min-h-9 cursor-pointer list-none items-center gap-1.5 rounded-control font-semibold text-hint coarse:min-h-11 [&::-webkit-details-marker]:hidden">
        <ChevronRightIcon className="size-3.5 shrink-0 text-muted transition-transform group-open/section:rotate-90 motion-reduce:transition-none" />
        <span className="min-w-0 flex-1 truncate">{title}</span>
        {trailing}
      </summary>
      {/* Not rendered while closed, as the content may have hundreds of rows. */}
      {isOpen && <div className={contentClassName}>{children}</div>}
    </details>
  );
}
