/** Whether the user can scroll this very element up or down. */
export function scrollsVertically(element: Element): boolean {
  return (
    element.scrollHeight > element.clientHeight &&
    /auto|scroll/.test(getComputedStyle(element).overflowY)
  );
}
