/*
 * Fades and slides the grid once per view change, before the new view is painted; the first render
 * and a zero duration play nothing.
 */
import { type RefObject, useLayoutEffect, useRef } from 'react';
import { motion } from '../../../ui/motion';
import type { CalendarView } from './calendarPlace';

/** Animates the grid of days when the view changes. */
export function useViewChange(grid: RefObject<HTMLElement | null>, view: CalendarView) {
  const before = useRef(view);

  useLayoutEffect(() => {
    if (before.current === view) return;
    before.current = view;
    const { duration } = motion('leave');
    if (!duration) return;
    // The week view slides down from -4px, any other view up from 4px.
    const way = { opacity: [0.3, 1], translate: [`0 ${view === 'week' ? -4 : 4}px`, '0 0'] };
    const easing = 'cubic-bezier(0.2, 0.8, 0.2, 1)';
    const animation = grid.current?.animate(way, { duration, easing });
    return () => animation?.cancel();
  }, [grid, view]);
}
