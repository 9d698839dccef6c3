/*
 * A `ResizeObserver` keeps the last height at rest, and a change of `open` animates from there to
 * the new natural height. If an animation is still running, the present height is the start
 * instead.
 */
import { useLayoutEffect, useRef } from 'react';
import { motion } from './motion';

/** Animates the height of the element with the returned ref when `open` changes its content. */
export function useAnimatedHeight(open: boolean) {
  const ref = useRef<HTMLDivElement>(null);
  const wasOpen = useRef(open);
  // Has to be remembered, because the layout effect runs when the new content is already in place
  // and the old height can't be measured any more.
  const height = useRef(0);
  const animation = useRef<Animation>(null);

  useLayoutEffect(() => {
    const element = ref.current;
    if (!element) return;
    const sizes = new ResizeObserver(() => {
      // Heights in the middle of an animation are skipped, as they are not heights at rest.
      if (!animation.current) height.current = element.offsetHeight;
    });
    sizes.observe(element);
    return () => {
      sizes.disconnect();
      animation.current?.cancel();
    };
  }, []);

  useLayoutEffect(() => {
    const element = ref.current;
    if (!element || wasOpen.current === open) return;
    wasOpen.current = open;

    const from = animation.current ? element.offsetHeight : height.current;
    // Must come after `from` is read and before `to` is, or `to` would be the animated height.
    // Closing at 180 pixels on the way from 100 to 300 gives from = 180 and to = 100.
    animation.current?.cancel();
    animation.current = null;
    const to = element.offsetHeight;
    height.current = to;
    const { duration } = motion(open ? 'enter' : 'leave');
    // Also covers a duration of NaN, which results if the theme does not set the property.
    if (from === to || !duration) return;

    const frames = [from, to].map((px) => ({ height: `${px}px`, overflow: 'hidden' }));
    const next = element.animate(frames, { duration, easing: motion('enter').easing });
    next.onfinish = () => {
      animation.current = null;
    };
    animation.current = next;
  }, [open]);

  return ref;
}
