/** A text that is edited in place is saved when its field is left, and a reload does not tell the field. */
export function leaveFieldWithPage() {
  window.addEventListener('pagehide', () => {
    if (document.activeElement instanceof HTMLElement) document.activeElement.blur();
  });
}
