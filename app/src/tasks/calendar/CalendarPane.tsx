import { type RefObject, useRef, useState } from 'react';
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
  const besideHours = hasHours ? { marginInlineStart: 48, marginInlineEnd: scrollbarWidth } : {};

  const box = useRef<HTMLDivElement>(null);
  const rows = Math.ceil(getVisibleDays(place).length / 7);
  const basis = `${rows} ${isMaximized} ${isWidgetMode} ${isDetailed}`;
  const itemLimit = useMeasured(box, 2, basis, (size) => getItemLimit(size, rows, isWidgetMode));
  useViewChange(layers.grid, view);

  const names: unknown = t('calendar.weekDays', { returnObjects: true });
  const weekDays: readonly string[] = Array.isArray(names) ? names : [...'一二三四五六日'];
  const today = dateOnlyFromDate(new Date());
  const selected = dateOnlyFromDate(place.selected);

  return (
    <>
      <div style={besideHours} className="flex overflow-x-clip">
        <DayPages ref={layers.names} place={place}>
          {(page) =>
            page.slice(0, 7).map(({ date }) => (
              <span key={date.getTime()} className="pb-1 text-center text-hint text-muted">
                {weekDays[(date.getDay() + 6) % 7]}
              </span>
            ))
          }
        </DayPages>
      </div>
      <div
        ref={box}
        style={besideHours}
        className={`relative flex min-h-0 flex-col ${hasHours ? 'max-h-2/5 shrink-0' : 'grow'} ${isWrapping ? '' : 'overflow-x-clip'}`}
      >
        {hasHours && (
          <span className="absolute -ms-12 w-11 pt-1.5 text-end text-[10px] text-muted">
            {t('calendar.allDay')}
          </span>
        )}
        <DayPages ref={layers.grid} place={place} className="auto-rows-fr">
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
          adjacentDays={(page) => getVisibleDays(place, page)}
        />
      )}
    </>
  );
}
