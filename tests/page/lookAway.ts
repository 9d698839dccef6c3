/** What a page hears when the user looks at another window. */
export function lookAway() {
  document.activeElement?.dispatchEvent(new FocusEvent('focusout', { bubbles: true }));
  window.dispatchEvent(new FocusEvent('blur'));
}
