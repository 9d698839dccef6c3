import { isTextEntryTarget } from './isTextEntryTarget';

/**
 * While the user looks at another window, a field stays as it is, and doesn't hear that it loses the focus and gets it
 * back. What was typed so far is stored by `usePageLeave`.
 *
 * From a field for new texts, a pressed button has the focus only for a moment: browsers turn the input method off
 * without a caret, so the next Chinese word would begin with a Latin letter.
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
  let pressedFrom: HTMLElement | null = null;
  const rememberField = () => {
    pressedFrom = document.activeElement as HTMLElement | null;
  };
  const returnToField = ({ target }: MouseEvent) => {
    const field = pressedFrom;
    pressedFrom = null;
    const button = (target as Element).closest('button, input[type=checkbox]');
    if (!button || !field?.matches('.composer-field')) return;
    // By then, what the button opens has taken the focus.
    setTimeout(() => {
      const hasFocus = document.activeElement === button && button.ariaExpanded !== 'true';
      if (hasFocus && field.checkVisibility()) field.focus({ preventScroll: true });
    });
  };
  window.addEventListener('mousedown', rememberField, true);
  window.addEventListener('click', returnToField, true);
  window.addEventListener('focusout', stay, true);
  window.addEventListener('focusin', stay, true);
}
