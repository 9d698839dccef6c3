import { type PointerEvent, useEffect, useRef, useState } from 'react';
import { useStableFunctions } from '../../hooks/useStableFunctions';
import type { PlaySound } from '../../services/useSound';
import { isAllTabName } from './tabRules';
import type { StoredBoardState } from './useStoredBoard';

/** A tab can be dragged after it was held for this long. A shorter press selects it. */
const HOLD_MS = 220;
/**
 * The dragged tab takes the place of another one after the pointer has rested on that for this
 * long.
 */
const REST_MS = 300;

/** Lets the user reorder the tabs by holding one and dragging it onto others. */
export function useTabDrag(
  { setUserTabs }: Pick<StoredBoardState, 'setUserTabs'>,
  isTabsExpanded: boolean,
  playSound: PlaySound,
) {
  const [draggedTab, showDragged] = useState<string | null>(null);
  /**
   * The dragged tab. Unlike the state, it is up to date when the next event comes before the next
   * render.
   */
  const dragged = useRef<string>(null);
  const drag = (name: string | null) => {
    dragged.current = name;
    showDragged(name);
  };
  const pressedAt = useRef({ middle: 0, height: 0 });
  const timers = useRef({ hold: 0, rest: 0 });

  // Not effect events: Firefox may send an event while React renders, when those can't be called.
  const { end, ...functions } = useStableFunctions({
    end() {
      clearTimeout(timers.current.hold);
      clearTimeout(timers.current.rest);
      drag(null);
    },
    handleTabPointerDown(event: PointerEvent, name: string) {
      if (event.pointerType === 'touch' || event.button !== 0 || isAllTabName(name)) return;
      event.stopPropagation();
      pressedAt.current = measure(event);
      timers.current.hold = window.setTimeout(() => {
        drag(name);
        navigator.vibrate?.(50);
        playSound('click');
      }, HOLD_MS);
    },
    handleTabPointerEnter(event: PointerEvent, name: string) {
      const moved = dragged.current;
      if (moved === null || name === moved || isAllTabName(name)) return;
      const { middle, height } = measure(event);
      const reach = Math.max(12, Math.min(height, pressedAt.current.height) / 2);
      // If the strip is collapsed to one line, the tabs above and below that line are hidden and no
      // target.
      if (!isTabsExpanded && Math.abs(middle - pressedAt.current.middle) > reach) return;
      clearTimeout(timers.current.rest);
      timers.current.rest = window.setTimeout(() => {
        setUserTabs((tabs) => moveTab(tabs, moved, name));
        navigator.vibrate?.(30);
        playSound('pop');
      }, REST_MS);
    },
  });
  useEffect(() => {
    const ends = ['pointerup', 'pointercancel', 'blur'];
    for (const type of ends) window.addEventListener(type, end);
    return () => {
      for (const type of ends) window.removeEventListener(type, end);
      end();
    };
  }, [end]);

  return { draggedTab, ...functions };
}

/** Moves a tab to the place of another one, unless another window has removed either of them. */
function moveTab(tabs: string[], name: string, target: string): string[] {
  const place = tabs.indexOf(target);
  if (place < 0 || !tabs.includes(name)) return tabs;
  return tabs.filter((tab) => tab !== name).toSpliced(place, 0, name);
}

function measure({ currentTarget }: PointerEvent) {
  const { top, height } = currentTarget.getBoundingClientRect();
  return { middle: top + height / 2, height };
}
