import type { RefObject } from 'react';
import { type CalendarPlace, getVisibleDays } from './calendarPlace';
import { useMeasured } from './useMeasured';

type Shown = { place: CalendarPlace; isMaximized: boolean; isWidgetMode: boolean };

/** What fits into the module at its size. */
export function useCalendarSize(
  root: RefObject<HTMLElement | null>,
  { place, isMaximized, isWidgetMode }: Shown,
) {
  const isNarrow = useMeasured(root, false, '', ({ width }) => width < 576);
  /** 0 where a month has room for texts. */
  const smallHeight = useMeasured(root, 0, `${isWidgetMode}`, ({ width, height }) =>
    isWidgetMode && (width < 768 || height < 560) ? height : 0,
  );
  const isMonth = place.view === 'month';
  return {
    isNarrow,
    /** Cells name what is due, and do not only mark it. */
    isDetailed: !isMonth || (isMaximized && !isNarrow && !smallHeight),
    paneHeight: getPaneHeight(),
  };

  /** Undefined where the days take what they need. */
  function getPaneHeight(): number | string | undefined {
    if (place.view === 'days') return 'clamp(24rem, 70dvh, 52rem)';
    if (!isMonth) return isNarrow ? 'clamp(16rem, 45dvh, 24rem)' : undefined;
    const rows = getVisibleDays(place).length / 7;
    return smallHeight ? Math.max(rows * 36 + 24, Math.min(smallHeight / 2, 360)) : undefined;
  }
}
