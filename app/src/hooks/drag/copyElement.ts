import { copyStyles } from '../copyStyles';

/** A copy of an element that looks the same in any place, and that no other code can find or use. */
export function copyElement(element: HTMLElement): HTMLElement {
  const copy = element.cloneNode(true) as HTMLElement;
  const parts = [copy, ...copy.querySelectorAll<HTMLElement>('*')];
  const originals = [element, ...element.querySelectorAll('*')];
  for (const [index, part] of parts.entries()) {
    copyStyles(originals[index] ?? element, part);
    for (const name of part.getAttributeNames()) {
      if (/^(id|title|autofocus|data-.*)$/.test(name)) part.removeAttribute(name);
    }
    part.draggable = false;
    part.style.pointerEvents = 'none';
  }
  // Notes are often transparent, and the copy lies over other texts.
  const { backgroundColor } = copy.style;
  copy.style.background = `linear-gradient(${backgroundColor} 0 0), var(--raised)`;
  copy.inert = true;
  copy.ariaHidden = 'true';
  return copy;
}
