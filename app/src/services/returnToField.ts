/**
 * From a field for new texts, a pressed button has the focus only for a moment: browsers turn the input method off
 * without a caret, so the next Chinese word would begin with a Latin letter.
 */
export function returnToField() {
  let pressedFrom: HTMLElement | null = null;
  const remember = () => {
    pressedFrom = document.activeElement as HTMLElement | null;
  };
  const goBack = ({ target }: MouseEvent) => {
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
  window.addEventListener('mousedown', remember, true);
  window.addEventListener('click', goBack, true);
}
