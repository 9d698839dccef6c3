import { type RefObject, useDeferredValue, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import type { CycleSettings } from '../../records/cycleSettings';
import { dateOnlyFromDate } from '../../utils/dateUtils';
import { getTimeOfDay } from './calendarItems';
import { type DayActions, DayCell } from './cells/DayCell';
import { getPhaseTints } from './cells/phaseTint';
import type { CalendarChanges } from './changes/useCalendarChanges';
import { DayPages } from './DayPages';
import { DayTimeline } from './timeline/DayTimeline';
import { type CalendarPlace, getVisibleDays } from './view/calendarPlace';
import { getItemLimit } from './view/getItemLimit';
import type { useCalendarDays } from './view/useCalendarDays';
import { useMeasured } from './view/useMeasured';
import { useViewChange } from './view/useViewChange';

type CalendarPaneProps = {
  /** What is pulled together: the grid of days, the names over it, the hours under it. */
  layers: Record<'grid' | 'names' | 'hours', RefObject<HTMLDivElement | null>>;
  place: CalendarPlace;
  today: string;
  days: ReturnType<typeof useCalendarDays>;
  cycleData: Partial<CycleSettings> | null | undefined;
  isMaximized: boolean;
  isWidgetMode: boolean;
  isDetailed: boolean;
  isWrapping: boolean;
  changes: CalendarChanges;
  actions: DayActions;
};

/** The days of a month, a week or a few days, and the hours of the latter. */
export function CalendarPane({
  layers,
  place,
  today,
  days,
  cycleData,
  isMaximized,
  isWidgetMode,
  isDetailed,
  isWrapping,
  changes,
  actions,
}: CalendarPaneProps) {
  const { t } = useTranslation();
  const { view } = place;
  const hasHours = view === 'days';
  const [scrollbarWidth, setScrollbarWidth] = useState(0);
  // The hours have their names before the days, and a scrollbar behind them.
  const style = { marginInlineEnd: hasHours ? scrollbarWidth : 0 };

  /** A month of texts may be higher than the module. */
  const isLong = view === 'month' && isDetailed;

  // What is out of sight need not hold up a new page, unless it is being pulled into view.
  const settled = useDeferredValue(place);
  const isTurned = (['view', 'dayCount', 'pulled'] as const).every(
    (name) => settled[name] === place[name],
  );
  const beside = isTurned ? settled : place;

  const box = useRef<HTMLDivElement>(null);
  const rows = Math.ceil(getVisibleDays(place).length / 7);
  const basis = `${rows} ${isMaximized} ${isWidgetMode} ${isDetailed}`;
  const itemLimit = useMeasured(box, 2, basis, (size) => getItemLimit(size, rows, isWidgetMode));
  useViewChange(layers.grid, view);

  const names: unknown = t('calendar.weekDays', { returnObjects: true });
  const weekDays: readonly string[] = Array.isArray(names) ? names : [...'一二三四五六日'];
  const selected = dateOnlyFromDate(place.selected);

  return (
    <>
      <div style={style} className={`flex overflow-x-clip ${hasHours ? 'ms-12' : ''}`}>
        <DayPages ref={layers.names} place={place} beside={beside}>
          {(page) =>
            page.slice(0, 7).map(({ date }) => (
              <span key={date.getTime()} className="pb-1 text-center text-hint text-muted">
                {weekDays[(date.getDay() + 6) % 7]}
              </span>
            ))
          }
        </DayPages>
      </div>
      <div className={`relative flex min-h-0 ${hasHours ? 'max-h-2/5 shrink-0 ps-12' : 'grow'}`}>
        {hasHours && (
          <span className="absolute start-0 w-10 pt-2.5 text-end text-[10px] text-muted leading-4">
            {t('calendar.allDay')}
          </span>
        )}
        <div
          ref={box}
          style={style}
          className={`flex min-w-0 grow flex-col ${isLong ? 'shared-scroll-area custom-scrollbar' : 'overflow-x-clip'}`}
        >
          <DayPages ref={layers.grid} place={place} beside={beside} className={getRowHeight()}>
            {(page, isCurrent) => {
              const tints = getPhaseTints(page, cycleData);
              return page.map((cell, index) => {
                const day = dateOnlyFromDate(cell.date);
                return (
                  <DayCell
                    key={day}
                    {...tints[index]}
                    {...{ cell, isDetailed, view, itemLimit, changes, actions }}
                    isCurrentPage={isCurrent}
                    isSelected={day === selected}
                    isToday={day === today}
                    items={days.getItems(cell.date)}
                    wraps={isWrapping}
                    mark={days.getMark(cell.date)}
                  />
                );
              });
            }}
          </DayPages>
        </div>
      </div>
      {hasHours && (
        <DayTimeline
          days={getVisibleDays(place)}
          getItems={days.getItems}
          getTime={getTimeOfDay}
          onDropTask={changes.dropTaskOnDate}
          onDragTask={changes.startCalendarDrag}
          onOpenTask={actions.openTask}
          onToggleTask={changes.toggleCalendarItem}
          onScrollbarWidthChange={setScrollbarWidth}
          trackRef={layers.hours}
          adjacentDays={(page) => getVisibleDays(beside, page)}
        />
      )}
    </>
  );

  function getRowHeight(): string {
    if (isLong && isWrapping) return 'auto-rows-[minmax(max-content,auto)]';
    if (view === 'week') return 'auto-rows-[minmax(192px,1fr)]';
    if (isDetailed) return 'auto-rows-[minmax(96px,1fr)]';
    return isWidgetMode ? 'auto-rows-[minmax(36px,1fr)] *:min-h-0' : 'auto-rows-[minmax(48px,1fr)]';
  }
}
