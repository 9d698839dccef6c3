/*
 * Looks up the card elements when `items` changes, then measures them after scrolling, window
 * resizes and changes of a card's size. A new `items` array sets up all listeners again, so
 * callers should keep it the same between changes.
 */
import { useEffect, useState } from 'react';
import type { Layout, ModuleId } from '../../records/layout/layoutItems';

/** The card that the user looks at: the one whose top is nearest to a quarter of the window's height. */
export function useCurrentCard(items: Layout): ModuleId | null {
  const [currentId, setCurrentId] = useState<ModuleId | null>(null);

  useEffect(() => {
    const cards = items.flatMap(({ id }) => {
      const element = document.querySelector(`[data-dashboard-card="${id}"]`);
      return element ? { id, element } : [];
    });

    let frame = 0;
    const look = () => {
      // A pending frame's id is truthy, so a burst of events leads to one measurement. Setting it
      // back to 0 lets the next event request another.
      frame ||= requestAnimationFrame(() => {
        frame = 0;
        setCurrentId(findCurrent(cards));
      });
    };
    // The observer also reports the first sizes.
    const sizes = new ResizeObserver(look);
    for (const { element } of cards) sizes.observe(element);
    window.addEventListener('scroll', look, { passive: true });
    window.addEventListener('resize', look);
    return () => {
      cancelAnimationFrame(frame);
      sizes.disconnect();
      window.removeEventListener('scroll', look);
      window.removeEventListener('resize', look);
    };
  }, [items]);

  return currentId;
}

type Card = { id: ModuleId; element: Element };

function findCurrent(cards: readonly Card[]): ModuleId | null {
  const line = window.innerHeight / 4;
  const boxes = cards.map(({ id, element }) => {
    const { top, bottom } = element.getBoundingClientRect();
    return { id, isPassed: bottom <= line, distance: Math.abs(top - line) };
  });
  // Cards that end above the line count only if all do. With the line at 200, a card from 20 to
  // 190 loses to one that starts at 420, although its top is nearer.
  const ahead = boxes.filter(({ isPassed }) => !isPassed);
  const [nearest] = (ahead.length ? ahead : boxes).sort((a, b) => a.distance - b.distance);
  return nearest?.id ?? null;
}
