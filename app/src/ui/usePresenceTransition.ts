import { useEffectEvent, useLayoutEffect, useRef, useState } from 'react';
import { useBodyScrollLock } from '../hooks/useBodyScrollLock';
import { motion, prefersReducedEffects } from './motion';

type PresenceOptions = {
  scale?: boolean;
  enterDuration?: number;
  exitDuration?: number;
  /** Whether the overlay is hidden for a while, so that the page may scroll. */
  suspended?: boolean;
};

/** Keeps an overlay on the page until it has faded out, and then returns the focus to its container. */
export function usePresenceTransition<Id>(
  activeId: Id | null,
  getContainer: (id: Id) => Element | null | undefined,
  { scale = true, enterDuration, exitDuration, suspended = false }: PresenceOptions = {},
) {
  const [renderedId, render] = useState<Id | null>(null);
  const overlayRef = useRef<HTMLDivElement>(null);
  const animation = useRef<Animation>(null);
  const cameFrom = useRef<HTMLElement>(null);
  const returning = useRef(0);
  const isActive = activeId !== null;
  const isRendered = renderedId !== null;
  useBodyScrollLock(isRendered && !suspended);

  const enter = useEffectEvent((id: Id) => {
    cancelAnimationFrame(returning.current);
    const focused = document.activeElement as HTMLElement | null;
    if (!cameFrom.current && getContainer(id)?.contains(focused)) cameFrom.current = focused;
    // The overlay is rendered after this, so its fields can't have taken the focus before.
    render(id);
  });

  const move = useEffectEvent((entering: boolean) => {
    const overlay = overlayRef.current;
    if (!overlay) {
      if (!entering) leave();
      return;
    }
    const hidden = { opacity: 0, transform: `translateY(8px) scale(${scale ? 0.98 : 1})` };
    const shown = { opacity: 1, transform: 'none' };
    const { opacity, transform } = getComputedStyle(overlay);
    const { duration, easing } = motion(entering ? 'enter' : 'leave');
    const asked = entering ? enterDuration : exitDuration;
    const next = overlay.animate(
      [animation.current ? { opacity, transform } : hidden, entering ? shown : hidden],
      { duration: prefersReducedEffects() ? 0 : (asked ?? duration), easing, fill: 'both' },
    );
    animation.current?.cancel();
    animation.current = next;
    if (!entering) next.onfinish = leave;
  });

  const leave = () => {
    animation.current = null;
    render(null);
    returning.current = requestAnimationFrame(() => {
      const target = cameFrom.current;
      cameFrom.current = null;
      const focused = document.activeElement;
      // If the user has focused another element meanwhile, the focus stays there.
      if (focused === document.body || overlayRef.current?.contains(focused)) {
        target?.focus({ preventScroll: true });
      }
    });
  };

  useLayoutEffect(() => {
    if (activeId !== null) enter(activeId);
  }, [activeId]);

  useLayoutEffect(() => {
    if (isRendered) move(isActive);
  }, [isActive, isRendered]);

  return { renderedId, overlayRef };
}
