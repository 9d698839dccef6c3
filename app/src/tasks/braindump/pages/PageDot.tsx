import { CheckIcon } from 'lucide-react';
import type { ComponentProps } from 'react';
import { useTranslation } from 'react-i18next';
import { PAGE_COLORS } from './pageSettings';
import type { TaskPage } from './useTaskPages';

type PageDotProps = ComponentProps<'button'> & {
  page: TaskPage;
  isCurrent: boolean;
  isOpen: boolean;
  drag?: 'source' | 'target';
};

/** The dot of a page: the number of its tasks, in a ring that shows how many of them are done. */
export function PageDot({
  page: { id, title, name, color, count, done },
  isCurrent,
  isOpen,
  drag,
  ...props
}: PageDotProps) {
  const { t } = useTranslation();
  const { progress, track, tint, text } = PAGE_COLORS[color];
  const share = count && Math.min(done / count, 1);
  return (
    <button
      type="button"
      aria-label={`${name.trim() || title}, ${t('brainDump.pageCount', { count })}`}
      aria-current={isCurrent ? 'page' : undefined}
      data-braindump-page-id={id}
      data-opens={isCurrent && id !== 'all' ? t('brainDump.renamePartition') : undefined}
      data-partition-drag-state={drag}
      style={{ background: `conic-gradient(${progress} ${share}turn, ${track} 0)` }}
      className={`touch-target press grid size-4 shrink-0 place-items-center rounded-full ${text} ${isCurrent ? '' : 'scale-94 opacity-75 hover:opacity-100'} ${drag === 'target' ? 'scale-150 opacity-100 ring-2 ring-accent ring-offset-2 ring-offset-surface' : ''}`}
      {...props}
    >
      <span
        className={`grid size-3.5 place-items-center rounded-full font-semibold tabular-nums leading-none ${isOpen && (isCurrent || id !== 'all') ? tint : 'bg-surface'}`}
        style={{ fontSize: FONT_SIZES[String(count).length - 1] ?? 4 }}
      >
        {count > 0 && (done === count ? <CheckIcon className="size-2.5" strokeWidth={4} /> : count)}
      </span>
    </button>
  );
}

/** Sizes in pixels for numbers of one to four digits, since all dots have the same size. */
const FONT_SIZES = [9, 8, 6.5, 5];
