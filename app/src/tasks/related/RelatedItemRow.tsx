/*
 * Lays out one line of a related list: a leading control or icon, the content with its due date,
 * and an arrow link. The caller supplies the address and the click handler, so nothing here
 * depends on what kind of record is shown. `title` stands in for both `content` and `label` when
 * they are left out.
 */
import { ArrowUpRightIcon } from 'lucide-react';
import type { MouseEvent, ReactNode } from 'react';
import { DueDateBadge } from '../DueDateBadge';

type RelatedItemRowProps = {
  leading: ReactNode;
  title: string;
  content?: ReactNode;
  href: string;
  onOpen: (event: MouseEvent) => void;
  /** The name of the link for screen readers. */
  label?: string;
  /** Whether this is a sub-task. */
  nested?: boolean;
  /**
   * A sub-task has its date after the content, any other row before it.
   */
  date?: string | null;
  /**
   * Without the arrow link, `href`, `label` and `onOpen` have no effect.
   */
  showPreview?: boolean;
};

/** A related task or card, with a link to it. */
export function RelatedItemRow({
  leading,
  title,
  content = title,
  href,
  onOpen,
  label = title,
  nested = false,
  date,
  showPreview = true,
}: RelatedItemRowProps) {
  return (
    <div className={`flex items-start gap-2 py-1 ${nested ? 'ps-6' : ''}`}>
      {leading}
      <span className="ph-no-capture min-w-0 grow whitespace-pre-wrap break-words py-[3px]">
        {!nested && <DueDateBadge date={date} position="before" />}
        {content}
        {nested && <DueDateBadge date={date} />}
      </span>
      {showPreview && (
        <a
          href={href}
          aria-label={label}
          onClick={onOpen}
          className="quiet touch-target press grid size-6 shrink-0 place-items-center rounded-full text-muted hover:text-accent-ink"
        >
          <ArrowUpRightIcon className="size-4" />
        </a>
      )}
    </div>
  );
}
