import type { RefObject } from 'react';
import { type CalendarPlace, getVisibleDays } from './calendarPlace';
import { useSize } from './useSize';

type Shown = { place: CalendarPlace; isMaximized: boolean; isWidgetMode: boolean };

/** The size that is assumed until the module has been measured. */
const UNKNOWN = { width: 768, height: 560 };

/** What fits into the module at its size. */
export function useCalendarSize(
  root: RefObject<HTMLElement | null>,
  { place, isMaximized, isWidgetMode }: Shown,
) {
  const { width, height } = useSize(root) ?? UNKNOWN;
  const isNarrow = width < 576;
  const isMonth = place.view === 'month';
  const isSmallMonth = isMonth && isWidgetMode && (width < 768 || height < 560);
  return {
    isNarrow,
    /** Whether cells list what is due, and do not only mark it. */
    isDetailed: !isMonth || (isMaximized && !isNarrow && !isSmallMonth),
    /**
     * In px for a month in a small widget. Undefined otherwise, when the grid takes the height that
     * it needs.
     */
    monthHeight: isSmallMonth ? getSmallMonthHeight() : undefined,
  };

  function getSmallMonthHeight(): number {
    const rows = getVisibleDays(place).length / 7;
    return Math.max(rows * 36 + 24, Math.min(height / 2, 360));
  }
}
