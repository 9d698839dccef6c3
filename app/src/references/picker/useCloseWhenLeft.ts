import { useEffect, useEffectEvent } from 'react';

/**
 * Closes the popup beside a field when the user presses or focuses something else, or when the field
 * moves.
 */
export function useCloseWhenLeft(field: Element, onClose: () => void) {
  const closeOnPress = useEffectEvent(({ target }: Event) => {
    const isInside =
      field.contains(target as Node) || (target as Element).closest('[data-board-mention-popup]');
    if (!isInside) onClose();
  });
  const closeOnScroll = useEffectEvent(({ target }: Event) => {
    // A long text scrolls within its field while the user types.
    if (target !== field && (target as Node).contains(field)) onClose();
  });
  const closeOnResize = useEffectEvent(onClose);
  useEffect(() => {
    const listeners = new AbortController();
    const options = { capture: true, signal: listeners.signal };
    document.addEventListener('pointerdown', closeOnPress, options);
    document.addEventListener('scroll', closeOnScroll, options);
    window.addEventListener('resize', closeOnResize, options);
    return () => listeners.abort();
  }, []);
}
