import { isTextEntryTarget } from './isTextEntryTarget';

/**
 * While the user looks at another window, a field stays as it is, and doesn't hear that it loses the focus and gets it
 * back. What was typed so far is stored by `usePageLeave`.
 */
export function stayInField() {
  let left: Element | null = null;
  window.addEventListener('blur', () => {
    left = document.activeElement;
  });
  const stay = (event: FocusEvent) => {
    const isSame = event.target === (event.type === 'focusin' ? left : document.activeElement);
    left = null;
    if (isSame && isTextEntryTarget(event.target)) event.stopImmediatePropagation();
  };
  window.addEventListener('focusout', stay, true);
  window.addEventListener('focusin', stay, true);
}
