/** Whether this element itself can be scrolled up or down. */
export function scrollsVertically(element: Element): boolean {
  return (
    element.scrollHeight > element.clientHeight &&
    /auto|scroll/.test(getComputedStyle(element).overflowY)
  );
}
