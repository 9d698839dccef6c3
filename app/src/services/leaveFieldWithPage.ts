/** Texts edited in place are saved when their field loses the focus, which a reload would not cause. */
export function leaveFieldWithPage() {
  window.addEventListener('pagehide', () => {
    if (document.activeElement instanceof HTMLElement) document.activeElement.blur();
  });
}
