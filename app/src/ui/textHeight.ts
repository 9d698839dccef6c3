/** How high a field must be to show all its text. */
export function textHeight(field: HTMLElement): number {
  const { minHeight, height } = field.style;
  const box = field.parentElement;
  // A box that shrank for an instant would lose the scroll position of the list beside it.
  if (box) box.style.minHeight = `${box.offsetHeight}px`;
  field.style.minHeight = '0';
  field.style.height = '0';
  const needed = field.scrollHeight + field.offsetHeight - field.clientHeight;
  field.style.minHeight = minHeight;
  field.style.height = height;
  if (box) box.style.minHeight = '';
  return needed;
}
