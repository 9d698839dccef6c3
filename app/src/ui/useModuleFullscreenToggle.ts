import type { RefObject } from 'react';
import { flushSync } from 'react-dom';
import { useBodyScrollLock } from '../hooks/useBodyScrollLock';
import { useExpandCollapseAnimation } from './useExpandCollapseAnimation';

/** Switches a module between card and whole window. `current` is the module that fills the window. */
export function useModuleFullscreenToggle<Id>(
  current: Id,
  onChange: ((next: Id) => void) | undefined,
  cardRef: RefObject<HTMLElement | null>,
  windowRef: RefObject<HTMLElement | null>,
) {
  const expanded = Boolean(current);
  const capture = useExpandCollapseAnimation(expanded, expanded ? windowRef : cardRef);
  useBodyScrollLock(expanded);

  return (next: Id) => {
    if (next === current || !onChange) return;
    if (next) capture(cardRef.current);
    else {
      capture(windowRef.current, document.body);
      // If the focused element were removed, the browser would lay out the page once more.
      (document.activeElement as HTMLElement | null)?.blur();
    }
    flushSync(() => onChange(next));
    (next ? windowRef : cardRef).current
      ?.querySelector<HTMLElement>('.module-title-toggle')
      ?.focus({ preventScroll: true });
  };
}
