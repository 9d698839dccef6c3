import { isTextEntryTarget } from './isTextEntryTarget';
import { listen } from './windowEvents';

/** The fields that don't know that the focus is elsewhere. */
const left = new Set<Element>();

/**
 * While the user looks at another window or presses a control in mid-sentence, a field stays as it is: it doesn't hear
 * that it loses the focus and gets it back. What was typed so far is stored by `usePageLeave`.
 */
export function keepFieldOpen(isLeftByPress: (field: Element) => boolean) {
  listen('blur', ({ target }) => {
    const field = document.activeElement;
    if (target === window && field && isTextEntryTarget(field)) left.add(field);
  });
  listen('focusout', (event) => {
    const field = event.target as Element;
    const isPress = isLeftByPress(field) && !field.matches('.composer-field');
    const isLookAway = field === document.activeElement && isTextEntryTarget(field);
    if (!isPress && !isLookAway) return;
    event.stopImmediatePropagation();
    left.add(field);
    if (isPress) window.dispatchEvent(new Event('lookaway'));
  });
  listen('focusin', (event) => {
    if (left.delete(event.target as Element)) event.stopImmediatePropagation();
  });
}

/** The fields hear now that they have lost the focus to another one, or to nothing. */
export function leaveFields(relatedTarget: Element | null) {
  for (const field of [...left]) {
    if (field === relatedTarget) continue;
    left.delete(field);
    field.dispatchEvent(new FocusEvent('focusout', { bubbles: true, relatedTarget }));
  }
}
