/** The height that a field needs to show all of its text. */
export function textHeight(field: HTMLElement): number {
  const { minHeight, height } = field.style;
  const box = field.parentElement;
  // In WebKit, a list beside the field loses its scroll position if their parent shrinks.
  if (box) box.style.minHeight = `${box.offsetHeight}px`;
  field.style.minHeight = '0';
  field.style.height = '0';
  const needed = field.scrollHeight + field.offsetHeight - field.clientHeight;
  field.style.minHeight = minHeight;
  field.style.height = height;
  if (box) box.style.minHeight = '';
  return needed;
}
