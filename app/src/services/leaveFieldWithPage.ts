/** Texts edited in place are saved when their field loses the focus, which a reload would not cause. */
export function leaveFieldWithPage() {
  const leave = ({ type }: Event) => {
    const field = document.activeElement;
    if (!(field instanceof HTMLElement)) return;
    field.blur();
    // Whoever is asked may stay, and a download leaves the page open.
    if (type === 'beforeunload') setTimeout(() => field.focus({ preventScroll: true }));
  };
  window.addEventListener('beforeunload', leave);
  window.addEventListener('pagehide', leave);
}
