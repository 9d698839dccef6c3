import { useLayoutEffect, useMemo, useRef, useState } from 'react';
import { useToday } from '../../../hooks/useToday';
import { isTextEntryTarget } from '../../../services/isTextEntryTarget';
import type { CalendarProps } from '../calendarProps';
import { type CalendarPlace, type CalendarView, passMidnight } from './calendarPlace';

type PlaceOptions = Pick<CalendarProps, 'isMaximized' | 'initialView' | 'initialDayCount'>;

/** The calendars on the page, the one in sight last, and where that one stands. */
const calendars: ((place: CalendarPlace) => void)[] = [];
let latest: CalendarPlace | null = null;

/**
 * A card always shows a month, and what was chosen in the large view waits there. The large view is
 * a calendar of its own: it begins where the card stands, and the card goes on from there.
 */
export function useCalendarPlace({ isMaximized, initialView, initialDayCount }: PlaceOptions) {
  const [chosen, setChosen] = useState(() => latest ?? startToday());

  useLayoutEffect(() => {
    latest = chosen;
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

  // A new task is due on the selected day, and nobody chose the one on which the page was opened.
  const today = useToday();
  const before = useRef(today);
  useLayoutEffect(() => {
    const ended = before.current;
    if (ended === today || isWritingInTask()) return;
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

function startToday(): CalendarPlace {
  const today = new Date();
  return { view: 'month', dayCount: 1, month: today, selected: today, firstDay: today, pulled: 0 };
}

/** Whoever does so over midnight goes on there. */
function isWritingInTask(): boolean {
  const { activeElement } = document;
  return (
    isTextEntryTarget(activeElement) && activeElement?.closest('[data-calendar-sidebar] li') != null
  );
}

function isDayCount(count: unknown): count is number {
  return Number.isInteger(count) && Number(count) >= 1 && Number(count) <= 7;
}
