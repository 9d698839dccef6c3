import { type PointerEvent, useEffect, useRef, useState } from 'react';
import { useStableFunctions } from '../../hooks/useStableFunctions';
import type { PlaySound } from '../../services/useSound';
import { isAllTabName } from './tabRules';
import type { StoredBoardState } from './useStoredBoard';

/** Shorter presses choose the tab. */
const HOLD_MS = 220;
/** The dragged tab takes a place that the pointer rests on. */
const REST_MS = 300;

/** The user brings the tabs into another order by holding one and moving it onto others. */
export function useTabDrag(
  { setUserTabs }: Pick<StoredBoardState, 'setUserTabs'>,
  isTabsExpanded: boolean,
  playSound: PlaySound,
) {
  const [draggedTab, showDragged] = useState<string | null>(null);
  /** The next event may come before the next render. */
  const dragged = useRef<string>(null);
  const drag = (name: string | null) => {
    dragged.current = name;
    showDragged(name);
  };
  const pressedAt = useRef({ middle: 0, height: 0 });
  const timers = useRef({ hold: 0, rest: 0 });

  // Firefox may send an event while React renders, when no effect event can be called.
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
      // The strip is one line then: whatever lies above or below is no place for the tab.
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

/** Another window may have removed one of them. */
function moveTab(tabs: string[], name: string, target: string): string[] {
  const place = tabs.indexOf(target);
  if (place < 0 || !tabs.includes(name)) return tabs;
  return tabs.filter((tab) => tab !== name).toSpliced(place, 0, name);
}

function measure({ currentTarget }: PointerEvent) {
  const { top, height } = currentTarget.getBoundingClientRect();
  return { middle: top + height / 2, height };
}
