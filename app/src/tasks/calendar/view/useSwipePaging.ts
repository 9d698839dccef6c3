import { type RefObject, useEffectEvent, useLayoutEffect, useRef } from 'react';
import { flushSync } from 'react-dom';
import type { CalendarPlace } from './calendarPlace';
import { followSwipes } from './followSwipes';

type SwipePaging = {
  pane: RefObject<HTMLElement | null>;
  /** The elements that move sideways together, the grid of days first. */
  layers: readonly RefObject<HTMLElement | null>[];
  place: CalendarPlace;
  isNarrow: boolean;
  changePlace: (rule: (place: CalendarPlace) => CalendarPlace) => void;
};

/**
 * Lets swipes move the days of all views except the month. Returns the function that ends a swipe
 * at once.
 */
export function useSwipePaging({ pane, layers, place, isNarrow, changePlace }: SwipePaging) {
  const { view, dayCount } = place;
  const swipes = useRef<ReturnType<typeof followSwipes>>(null);

  // Rendered at once. The strip is then moved back by as many columns, and both must show in the
  // same frame.
  const shiftDays = useEffectEvent((days: number) =>
    flushSync(() => changePlace((place) => ({ ...place, pulled: place.pulled + days }))),
  );
  const showBeside = useEffectEvent((isMoving: boolean) => {
    const change = () => changePlace((place) => ({ ...place, isMoving }));
    // The days beside must be there before the strip moves. Removing them later is not urgent.
    if (isMoving) flushSync(change);
    else change();
  });
  const startAnew = useEffectEvent(() =>
    changePlace((place) => (place.pulled ? { ...place, pulled: 0 } : place)),
  );
  const listLayers = useEffectEvent(() => layers.flatMap(({ current }) => current ?? []));

  useLayoutEffect(() => {
    startAnew();
    const element = pane.current;
    if (!element || view === 'month') return;
    const columns = view === 'week' ? 7 : dayCount;
    const following = followSwipes(element, {
      getLayers: () => listLayers(),
      getColumnWidth() {
        const day = element.querySelector('[data-calendar-date]')?.getBoundingClientRect();
        return day?.width || (listLayers()[0]?.offsetWidth || 350) / columns;
      },
      shiftDays: (days) => shiftDays(days),
      showBeside: (isMoving) => showBeside(isMoving),
      isTouchLike: () =>
        isNarrow || navigator.maxTouchPoints > 0 || matchMedia('(pointer: coarse)').matches,
    });
    swipes.current = following;
    return following.stop;
  }, [pane, view, dayCount, isNarrow]);

  return () => swipes.current?.rest();
}
