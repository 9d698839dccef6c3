import { useLayoutEffect, useMemo, useRef, useState } from 'react';
import { useToday } from '../../../hooks/useToday';
import { storeDraft } from '../../../storage/drafts';
import { DAY_OF } from '../../../storage/leftDrafts';
import { readText } from '../../../storage/storedText';
import { dateOnlyFromDate, parseStoredDate } from '../../../utils/dateUtils';
import { findReturnDay } from '../../../writing/returnToField';
import type { CalendarProps } from '../calendarProps';
import { type CalendarPlace, type CalendarView, passMidnight } from './calendarPlace';
import { findWrittenTask, type useWrittenTask } from './useWrittenTask';

type PlaceOptions = Pick<CalendarProps, 'isMaximized' | 'initialView' | 'initialDayCount'>;

/** The words of a half-written new task. */
export const DRAFT = 'nefo-calendar-input-draft';
/** The day for which they are meant, also after a reload. */
export const DRAFT_DAY = `${DAY_OF}${DRAFT}` as const;

/** The setters of all calendars on the page, that of the visible one last, and what this one shows. */
const calendars: ((place: CalendarPlace) => void)[] = [];
let latest: CalendarPlace | null = null;

/**
 * Which days a calendar shows. A card always shows a month, but keeps the view that was chosen in
 * the maximised calendar. The maximised calendar is a component of its own, which begins with the
 * days of the card. When it closes, the card goes on with its days.
 */
export function useCalendarPlace(
  { isMaximized, initialView, initialDayCount }: PlaceOptions,
  written: ReturnType<typeof useWrittenTask>,
) {
  const [chosen, setChosen] = useState(() => latest ?? start());

  useLayoutEffect(() => {
    latest = chosen;
    const isHalfWritten = readText(DRAFT_DAY, 'session') !== null;
    if (isHalfWritten) storeDraft(DRAFT_DAY, dateOnlyFromDate(chosen.selected));
  }, [chosen]);
  useLayoutEffect(() => {
    calendars.push(setChosen);
    return () => {
      calendars.splice(calendars.indexOf(setChosen), 1);
      const below = calendars.at(-1);
      if (below && latest) below({ ...latest, isMoving: false });
      else latest = null;
    };
  }, []);

  useLayoutEffect(() => {
    setChosen((chosen) => ({
      ...chosen,
      view: VIEWS.find((view) => view === initialView) ?? chosen.view,
      dayCount: isDayCount(initialDayCount) ? initialDayCount : chosen.dayCount,
    }));
  }, [initialView, initialDayCount]);

  // New tasks are due on the selected day. If this is only the day on which the page was opened, it
  // becomes the new day at midnight.
  const today = useToday();
  const before = useRef(today);
  useLayoutEffect(() => {
    const ended = before.current;
    // A half-written task would change its day, and Enter may just be leading from a task to its next step.
    const isHalfWritten = readText(DRAFT, 'session') !== null || findWrittenTask() !== null;
    if (ended === today || isHalfWritten || written.current) return;
    before.current = today;
    setChosen((chosen) => passMidnight(chosen, ended));
  });

  const place = useMemo(() => show(chosen, isMaximized), [chosen, isMaximized]);
  return [place, change] as const;

  function change(rule: (place: CalendarPlace) => CalendarPlace) {
    setChosen((chosen) => {
      const shown = show(chosen, isMaximized);
      const next = rule(shown);
      if (next === shown) return chosen;
      return isMaximized ? next : { ...next, view: chosen.view };
    });
  }
}

function show(chosen: CalendarPlace, isMaximized = false): CalendarPlace {
  return isMaximized ? chosen : { ...chosen, view: 'month' };
}

const VIEWS: readonly CalendarView[] = ['month', 'week', 'days'];

function start(): CalendarPlace {
  const day = parseStoredDate(findReturnDay()) ?? new Date();
  return { view: 'month', dayCount: 1, month: day, selected: day, firstDay: day, pulled: 0 };
}

function isDayCount(count: unknown): count is number {
  return Number.isInteger(count) && Number(count) >= 1 && Number(count) <= 7;
}
