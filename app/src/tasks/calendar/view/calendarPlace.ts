import { buildRelativeDayDate, dateOnlyFromDate } from '../../../utils/dateUtils';
import { type CalendarDay, getDaysFrom, getMonday, getMonthGrid } from '../monthGrid';

export type CalendarView = 'month' | 'week' | 'days';

/** Which days the calendar shows, and how. */
export type CalendarPlace = {
  view: CalendarView;
  /** Any moment of the month that is shown. */
  month: Date;
  selected: Date;
  /** The number of days in the days view, which begins with `firstDay`. */
  dayCount: number;
  firstDay: Date;
  /** By how many days swipes have moved the view since then. */
  pulled: number;
  /** Whether a swipe is moving the view right now. */
  isMoving?: boolean;
  /** Cells show whole texts, and not only their first line. */
  isWrapping?: boolean;
};

export function goToToday(place: CalendarPlace): CalendarPlace {
  const today = new Date();
  return { ...place, month: today, selected: today, firstDay: today, pulled: 0 };
}

/** Replaces the day that has just ended by the new one. Days that the user has chosen stay. */
export function passMidnight(place: CalendarPlace, ended: string): CalendarPlace {
  const pass = (date: Date) => (dateOnlyFromDate(date) === ended ? new Date() : date);
  const firstDay = pass(place.firstDay);
  return { ...selectDay(place, pass(place.selected)), month: pass(place.month), firstDay };
}

export function getVisibleDays(place: CalendarPlace): CalendarDay[] {
  if (place.view === 'month') return getMonthGrid(place.month).map(keepDay);
  const [start, count] = getStrip(place);
  return getDaysFrom(start, count).map(keepDay);
}

/** The visible days. During a swipe, also one more day on each side, which comes into view first. */
export function getMountedDays(place: CalendarPlace): CalendarDay[] {
  if (!place.isMoving) return getVisibleDays(place);
  const [start, count] = getStrip(place);
  return getDaysFrom(buildRelativeDayDate(start, -1), count + 2).map((day, index) =>
    keepDay({ ...day, isBeside: index === 0 || index > count }),
  );
}

/**
 * Turns a page. If swipes have moved the view, only whole pages of that count, so that the next
 * page never lies before the visible days.
 */
export function turnPage(place: CalendarPlace, direction: -1 | 1): CalendarPlace {
  const { view, month, selected, firstDay, dayCount, pulled } = place;
  if (view === 'month') {
    const next = new Date(month.getFullYear(), month.getMonth() + direction, 1);
    return { ...place, month: next, pulled: 0 };
  }
  const [start, count] = view === 'week' ? [selected, 7] : [firstDay, dayCount];
  const pages = Math.trunc(pulled / count) + direction;
  const day = buildRelativeDayDate(start, pages * count);
  return { ...showDay({ ...place, pulled: 0 }, day), firstDay: view === 'days' ? day : firstDay };
}

/** Selects a day. A week that shows this day stays where it is. */
export function selectDay(place: CalendarPlace, selected: Date): CalendarPlace {
  if (place.view !== 'week') return { ...place, selected };
  const isInView = getVisibleDays(place).some(({ date }) => isSameDay(date, selected));
  const moved = (getMonday(place.selected).getTime() - getMonday(selected).getTime()) / DAY_MS;
  return { ...place, selected, pulled: isInView ? place.pulled + Math.round(moved) : 0 };
}

/** Selects a day and shows its month in the title. */
export function showDay(place: CalendarPlace, day: Date): CalendarPlace {
  return { ...selectDay(place, day), month: day };
}

/** Changes to the days view. If another view was open, the days begin with today. */
export function showDays(place: CalendarPlace, dayCount = place.dayCount): CalendarPlace {
  const start = place.view === 'days' ? place : goToToday(place);
  return { ...start, view: 'days', dayCount };
}

/** The month in the title, of which at least one day is visible. */
export function getTitleMonth(place: CalendarPlace): Date {
  const days = getVisibleDays(place).map(({ date }) => date);
  const isInView = days.some((date) => isSameMonth(date, place.month));
  return isInView ? place.month : (days[0] ?? place.month);
}

function getStrip({ view, selected, firstDay, dayCount, pulled }: CalendarPlace) {
  const [start, count] = view === 'week' ? [getMonday(selected), 7] : [firstDay, dayCount];
  return [buildRelativeDayDate(start, pulled), count] as const;
}

const DAY_MS = 86_400_000;

const keptDays = new Map<string, CalendarDay>();

/** Returns the same object for a day wherever it is shown, so that its cell need not render again. */
function keepDay(day: CalendarDay): CalendarDay {
  const key = `${day.isInMonth} ${day.isBeside === true} ${day.date.getTime()}`;
  const kept = keptDays.get(key);
  if (!kept) keptDays.set(key, day);
  return kept ?? day;
}

const isSameDay = (left: Date, right: Date) => dateOnlyFromDate(left) === dateOnlyFromDate(right);
const isSameMonth = (left: Date, right: Date) =>
  left.getMonth() === right.getMonth() && left.getFullYear() === right.getFullYear();
