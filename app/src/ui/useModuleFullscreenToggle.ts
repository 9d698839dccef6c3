import type { RefObject } from 'react';
import { flushSync } from 'react-dom';
import { useBodyScrollLock } from '../hooks/useBodyScrollLock';
import { settlePage } from '../hooks/useModal';
import { findField, putCaret, readCaret } from '../writing/caret';
import { isTextEntryTarget } from '../writing/isTextEntryTarget';
import { useExpandCollapseAnimation } from './useExpandCollapseAnimation';

/**
 * Switches a module between card and whole window. `current` is the module that fills the window.
 * Whoever is writing in the module goes on in the other view.
 */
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
    const [from, to] = next ? [cardRef, windowRef] : [windowRef, cardRef];
    const focused = document.activeElement as HTMLElement | null;
    const caret = from.current?.contains(focused) ? readCaret(focused) : null;
    capture(from.current, next ? null : document.body);
    // If the focused element were removed, the browser would lay out the page once more. But a card
    // of the board moves into the other view, with the field in it.
    const isMoving = caret?.field.closest('article');
    if (!isMoving && (!next || isTextEntryTarget(focused))) focused?.blur();
    flushSync(() => onChange(next));
    if (caret) settlePage();
    const field = caret && to.current && findField(to.current, caret);
    // By then, the closed view has given back the focus, and the field shows what was written in it.
    if (field) return queueMicrotask(() => putCaret({ ...caret, field }));
    to.current?.querySelector<HTMLElement>('.module-title-toggle')?.focus({ preventScroll: true });
  };
}
