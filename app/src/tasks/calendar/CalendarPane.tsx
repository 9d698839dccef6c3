/*
 * Draws the days of one place as rows of names and cells, with a timetable below in the days view.
 * A single list of mounted days feeds the column layout, the tints, the names, the cells and the
 * timetable, which is what keeps them in line with each other. Two measurements flow back into the
 * layout: the size of the grid's box limits how many items a cell shows, and the width of the
 * timetable's scrollbar becomes a margin above it.
 */
import { type RefObject, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import type { CycleSettings } from '../../records/cycle/cycleSettings';
import { dateOnlyFromDate } from '../../utils/dateUtils';
import { getTimeOfDay } from './calendarItems';
import { type DayActions, DayCell } from './cells/DayCell';
import { getPhaseTints } from './cells/phaseTint';
import type { CalendarChanges } from './changes/useCalendarChanges';
import { getStripStyle } from './getStripStyle';
import { DayTimeline } from './timeline/DayTimeline';
import { type CalendarPlace, getMountedDays } from './view/calendarPlace';
import { getItemLimit } from './view/getItemLimit';
import type { useCalendarDays } from './view/useCalendarDays';
import { useSize } from './view/useSize';
import { useViewChange } from './view/useViewChange';

type CalendarPaneProps = {
  /** The elements that a swipe moves together: the grid of days, the names above and the hours below. */
  layers: Record<'grid' | 'names' | 'hours', RefObject<HTMLDivElement | null>>;
  place: CalendarPlace;
  /**
   * Compared as text with the result of dateOnlyFromDate, so it has to be in that same format, or
   * no cell is marked as today.
   */
  today: string;
  days: ReturnType<typeof useCalendarDays>;
  cycleData: Partial<CycleSettings> | null | undefined;
  isWidgetMode: boolean;
  isDetailed: boolean;
  changes: CalendarChanges;
  actions: DayActions;
};

/** The grid of a month, a week or a few days. Only the last view also has a timetable. */
export function CalendarPane({
  layers,
  place,
  today,
  days,
  cycleData,
  isWidgetMode,
  isDetailed,
  changes,
  actions,
}: CalendarPaneProps) {
  const { t } = useTranslation();
  const { view, isWrapping = false } = place;
  const hasHours = view === 'days';
  // Set by DayTimeline. The value outlives a change of view, which is why the style below uses it
  // only while there are hours.
  const [scrollbarWidth, setScrollbarWidth] = useState(0);
  // The timetable below has a scrollbar. The same width is left free here, so that all columns are
  // in line.
  const style = { marginInlineEnd: hasHours ? scrollbarWidth : 0 };

  /** Whether the grid may be higher than the module, as a month with texts is, and has to scroll. */
  const isLong = view === 'month' && isDetailed;

  const mounted = getMountedDays(place);
  // Days that are mounted outside the visible page. The timetable takes the first of them as the
  // page before and the rest as the page after, so this relies on the order in which
  // getMountedDays returns them.
  const beside = mounted.filter(({ isBeside }) => isBeside);
  // A month wraps after seven columns. The other views put all mounted days, including those
  // beside the page, in one row.
  const columns = view === 'month' ? 7 : mounted.length;
  const strip = getStripStyle(mounted);
  const tints = getPhaseTints(mounted, columns, cycleData);

  const box = useRef<HTMLDivElement>(null);
  const size = useSize(box);
  // The second argument is the number of rows: 42 cells in 7 columns make 6, and a week makes 1.
  // Until the box has been measured, a cell shows up to 2 items.
  const fitting = size ? getItemLimit(size, mounted.length / columns, isWidgetMode) : 2;
  // The days view sets no limit, because the row of cells above its timetable shows all their
  // items.
  const itemLimit = hasHours ? Number.POSITIVE_INFINITY : fitting;
  useViewChange(layers.grid, view);

  const names: unknown = t('calendar.weekDays', { returnObjects: true });
  // When the translation is not a list, t returns something other than an array, and the seven
  // characters step in. Either list has to start with Monday: getDay counts from Sunday as 0, so
  // (0 + 6) % 7 gives 6, the last name, and Monday gives (1 + 6) % 7 = 0.
  const weekDays: readonly string[] = Array.isArray(names) ? names : [...'一二三四五六日'];
  const selected = dateOnlyFromDate(place.selected);

  return (
    <>
      <div style={style} className={`flex overflow-x-clip ${hasHours ? 'ms-12' : ''}`}>
        <div ref={layers.names} style={strip} className="grid grow">
          {mounted.slice(0, columns).map(({ date, isBeside }) => (
            <span
              key={date.getTime()}
              inert={isBeside}
              className="pb-1 text-center text-hint text-muted"
            >
              {weekDays[(date.getDay() + 6) % 7]}
            </span>
          ))}
        </div>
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
          <div ref={layers.grid} style={strip} className={`grid min-h-0 grow ${getRowHeight()}`}>
            {mounted.map((cell, index) => {
              // This text is the cell's key and is also compared with the selected day and today,
              // so times of day play no part. As a key it has to be unique among the mounted days.
              const day = dateOnlyFromDate(cell.date);
              return (
                <DayCell
                  key={day}
                  {...tints[index]}
                  cell={cell}
                  isDetailed={isDetailed}
                  view={view}
                  itemLimit={itemLimit}
                  changes={changes}
                  actions={actions}
                  t={t}
                  isSelected={day === selected}
                  isToday={day === today}
                  items={days.getItems(cell.date)}
                  wraps={isWrapping}
                  mark={days.getMark(cell.date)}
                />
              );
            })}
          </div>
        </div>
      </div>
      {hasHours && (
        <DayTimeline
          days={mounted.filter(({ isBeside }) => !isBeside)}
          adjacentDays={(page) => (page < 0 ? beside.slice(0, 1) : beside.slice(1))}
          getItems={days.getItems}
          getTime={getTimeOfDay}
          onDropTask={changes.dropTaskOnDate}
          onDragTask={changes.startCalendarDrag}
          onOpenTask={actions.openTask}
          onToggleTask={changes.toggleCalendarItem}
          onScrollbarWidthChange={setScrollbarWidth}
          trackRef={layers.hours}
        />
      )}
    </>
  );

  // The order of the checks matters. Only a detailed month that wraps lets its rows grow with
  // their content, and a week keeps its 192px minimum whether it is detailed or not. The last line
  // is reached by months and days without details, where widget mode allows rows down to 36px
  // instead of 48px.
  function getRowHeight(): string {
    if (isLong && isWrapping) return 'auto-rows-[minmax(max-content,auto)]';
    if (view === 'week') return 'auto-rows-[minmax(192px,1fr)]';
    if (isDetailed) return 'auto-rows-[minmax(96px,1fr)]';
    return isWidgetMode ? 'auto-rows-[minmax(36px,1fr)] *:min-h-0' : 'auto-rows-[minmax(48px,1fr)]';
  }
}
