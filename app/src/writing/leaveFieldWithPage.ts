import { RECORD_TEXT } from './stayInField';

/**
 * Names edited in place are saved when their field loses the focus, which a reload would not cause. The texts of records
 * are saved by `usePageLeave`.
 */
export function leaveFieldWithPage() {
  const leave = ({ type }: Event) => {
    const field = document.activeElement;
    if (!(field instanceof HTMLElement) || field.matches(RECORD_TEXT)) return;
    field.blur();
    // Whoever is asked may stay, and a download leaves the page open.
    if (type === 'beforeunload') setTimeout(() => field.focus({ preventScroll: true }));
  };
  window.addEventListener('beforeunload', leave);
  window.addEventListener('pagehide', leave);
}
