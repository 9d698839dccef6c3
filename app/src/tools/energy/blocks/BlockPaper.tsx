import type { ComponentProps, ReactNode } from 'react';
import type { EnergyCategory } from '../../../records/energy/energyMenu';

type BlockPaperProps = ComponentProps<'li'> & { block: EnergyCategory; heading: ReactNode };

/** A block of the menu as a coloured box. The stored block names the classes of its colours. */
export function BlockPaper({
  block: { id, bg, border },
  heading,
  className = '',
  children,
  ...props
}: BlockPaperProps) {
  return (
    <li className={`min-w-0 rounded-note border p-3 ${bg} ${border} ${className}`} {...props}>
      <h3
        data-record-id={id}
        className="mb-2 flex min-h-6 min-w-0 items-center gap-1 font-semibold text-note"
      >
        {heading}
      </h3>
      <ul className="flex flex-wrap gap-1.5">{children}</ul>
    </li>
  );
}
