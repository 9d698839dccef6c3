import type { ReactNode, Ref } from 'react';
import type { CalendarDay } from './monthGrid';
import { type CalendarPlace, getVisibleDays } from './view/calendarPlace';

type DayPagesProps = {
  /** What slides while the days are pulled. */
  ref: Ref<HTMLDivElement>;
  place: CalendarPlace;
  /** Where the pages out of sight stand; they may come a moment later. */
  beside: CalendarPlace;
  className?: string;
  children: (days: readonly CalendarDay[], isCurrent: boolean) => ReactNode;
};

/** One column a day. Out of sight on both sides wait the pages that can be pulled in. */
export function DayPages({ ref, place, beside, className = '', children }: DayPagesProps) {
  const pages = place.view === 'month' ? ([0] as const) : ([-1, 0, 1] as const);
  const columns = place.view === 'days' ? place.dayCount : 7;
  return (
    <div ref={ref} className="relative flex min-h-0 grow flex-col">
      {pages.map((page) => (
        <div
          key={page}
          aria-hidden={page !== 0 || undefined}
          inert={page !== 0}
          style={{
            left: `${page * 100}%`,
            gridTemplateColumns: `repeat(${columns}, minmax(0, 1fr))`,
          }}
          className={`grid ${page === 0 ? 'min-h-0 grow' : 'absolute h-full w-full'} ${className}`}
        >
          {children(getVisibleDays(page === 0 ? place : beside, page), page === 0)}
        </div>
      ))}
    </div>
  );
}
