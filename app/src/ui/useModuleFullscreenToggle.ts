import type { RefObject } from 'react';
import { flushSync } from 'react-dom';
import { useBodyScrollLock } from '../hooks/useBodyScrollLock';
import { useExpandCollapseAnimation } from './useExpandCollapseAnimation';

/** Moves a module between its card and the whole window; `current` says which one fills it, if any. */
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
      // A focus that goes with its element makes the browser lay out the page once more.
      (document.activeElement as HTMLElement | null)?.blur();
      capture(windowRef.current, document.body);
    }
    flushSync(() => onChange(next));
    (next ? windowRef : cardRef).current
      ?.querySelector<HTMLElement>('.module-title-toggle')
      ?.focus({ preventScroll: true });
  };
}
