import { ChevronDownIcon } from 'lucide-react';
import type { ComponentProps, ReactNode } from 'react';

type CollapsibleProps = ComponentProps<'details'> & { label: ReactNode };

/** A section that can be opened. Of several with the same `name`, only one is open at a time. */
export function Collapsible({ label, children, className = '', ...props }: CollapsibleProps) {
  return (
    <details className={`collapsible group/collapsible ${className}`} {...props}>
      <summary className="flex min-h-11 cursor-pointer list-none items-center justify-between gap-2 rounded-control font-medium [&::-webkit-details-marker]:hidden">
        <span className="min-w-0">{label}</span>
        <ChevronDownIcon className="size-4 shrink-0 text-muted transition group-open/collapsible:rotate-180" />
      </summary>
      <div className="pb-3">{children}</div>
    </details>
  );
}
