import { type RefObject, useEffect, useLayoutEffect, useRef } from 'react';
import { motion, prefersReducedEffects } from './motion';

type Start = { box: DOMRect; copy?: HTMLElement };

/**
 * Animates an element that grows into its large view, and back. Call the returned function right
 * before the change. To shrink, also pass the parent of the large view, in which a copy of it fades
 * out.
 */
export function useExpandCollapseAnimation(
  expanded: boolean,
  targetRef: RefObject<HTMLElement | null>,
) {
  const start = useRef<Start>(null);
  const stop = useRef(() => {});

  // biome-ignore lint/correctness/useExhaustiveDependencies: only a change of `expanded` is animated.
  useLayoutEffect(() => {
    const from = start.current;
    start.current = null;
    const target = targetRef.current;
    // Measured only for a change, as measuring lays out the whole page for each card that is drawn.
    const to = from && target?.getBoundingClientRect();
    if (!from || !target || !to?.width || !to.height) stop.current();
    else if (from.copy) collapse(from.copy, from.box, target, to);
    else stop.current = expand(from.box, target, to);
  }, [expanded]);

  useEffect(() => () => stop.current(), []);

  return (element: HTMLElement | null, surfaceParent?: HTMLElement | null) => {
    const box = element?.getBoundingClientRect();
    stop.current();
    start.current = null;
    if (!element || !box?.width || !box.height || prefersReducedEffects()) return;
    const copy = surfaceParent ? layCopyOver(element, box, surfaceParent) : undefined;
    start.current = { box, copy };
    stop.current = () => copy?.remove();
  };
}

function expand(from: DOMRect, target: HTMLElement, to: DOMRect): () => void {
  const x = from.x + from.width / 2 - (to.x + to.width / 2);
  const y = from.y + from.height / 2 - (to.y + to.height / 2);
  const shortened = Math.min(1, 24 / Math.hypot(x, y));
  const scale = Math.min(1.06, Math.max(0.94, from.width / to.width));
  const animation = target.animate(
    [
      {
        transform: `translate(${x * shortened}px, ${y * shortened}px) scale(${scale})`,
        opacity: 0.9,
      },
      { transform: 'none', opacity: 1 },
    ],
    motion('expand'),
  );
  return () => animation.cancel();
}

function collapse(copy: HTMLElement, from: DOMRect, target: HTMLElement, to: DOMRect) {
  const unscaled = copy.offsetWidth / from.width;
  const insets = [
    to.top - from.top,
    from.right - to.right,
    from.bottom - to.bottom,
    to.left - from.left,
  ].map((inset) => `${Math.max(0, inset * unscaled)}px`);
  const radius = (element: HTMLElement) => getComputedStyle(element).borderTopLeftRadius;
  copy.animate(
    [
      { clipPath: `inset(0 round ${radius(copy)})`, opacity: 1 },
      { clipPath: `inset(${insets.join(' ')} round ${radius(target)})`, opacity: 0 },
    ],
    { ...motion('collapse'), fill: 'forwards' },
  ).onfinish = () => copy.remove();
}

/**
 * Elements whose attributes must not be copied: a copied radio button would take the choice from
 * the original, and a copied player would start.
 */
const TELLING = '[id], [name], [data-board-editing], [src]:not(img)';
/** Only these can be scrolled. Asking thousands of elements for their position takes milliseconds. */
const SCROLLING = 'textarea, .reference-input, .shared-scroll-area, [class*="overflow-"]';

/** Puts a copy of the element over it, which can't be pressed and does not affect the original. */
function layCopyOver(element: HTMLElement, box: DOMRect, parent: HTMLElement): HTMLElement {
  const copy = element.cloneNode(true) as HTMLElement;
  for (const part of [copy, ...copy.querySelectorAll(TELLING)]) {
    part.removeAttribute('id');
    part.removeAttribute('name');
    part.removeAttribute('data-board-editing');
    if (!part.matches('img')) part.removeAttribute('src');
  }
  const [originals = [], parts = []] = [element, copy].map((root) => [
    root,
    ...root.querySelectorAll<HTMLElement>(SCROLLING),
  ]);
  copy.inert = true;
  copy.ariaHidden = 'true';

  const overPage = parent === document.body;
  const origin = parent.getBoundingClientRect();
  const left = overPage ? 0 : parent.scrollLeft - parent.clientLeft - origin.left;
  const top = overPage ? 0 : parent.scrollTop - parent.clientTop - origin.top;
  Object.assign(copy.style, {
    position: overPage ? 'fixed' : 'absolute',
    inset: 'auto',
    left: `${box.left + left}px`,
    top: `${box.top + top}px`,
    width: `${element.offsetWidth}px`,
    height: `${element.offsetHeight}px`,
    margin: '0',
    transform: `scale(${box.width / element.offsetWidth}, ${box.height / element.offsetHeight})`,
    transformOrigin: '0 0',
    zIndex: `var(--layer-${overPage ? 'maximized' : 'lifted'})`,
    pointerEvents: 'none',
    caretColor: 'transparent',
  });
  // Reads all positions before the copy is added, or else the page would be laid out twice.
  const unseen = new Set<Element>();
  for (const [index, original] of originals.entries()) {
    if (original.matches('[data-scroll-axis]')) skipUnseen(original, parts[index], unseen);
  }
  const scrolled = originals.flatMap((original, index) => {
    if (unseen.has(original)) return [];
    const { scrollTop, scrollLeft } = original;
    return scrollTop || scrollLeft ? [() => parts[index]?.scrollTo(scrollLeft, scrollTop)] : [];
  });
  parent.append(copy);
  for (const scroll of scrolled) scroll();
  return copy;
}

/**
 * Gives the parts of a long list in the copy the heights of the original, so that the browser need
 * not lay them out. Hidden parts are not even read, as that would lay them out too.
 */
function skipUnseen(
  original: HTMLElement,
  copy: Element | undefined,
  unseen: Set<Element>,
  view = original.getBoundingClientRect(),
) {
  for (const [index, child] of [...original.children].entries()) {
    const part = copy?.children[index];
    if (!(child instanceof HTMLElement && part instanceof HTMLElement)) continue;
    const { top, bottom, height } = child.getBoundingClientRect();
    if (!height) continue;
    const isUnseen = bottom < view.top || top > view.bottom;
    part.style.height = `${child.offsetHeight}px`;
    part.style.contentVisibility = isUnseen ? 'hidden' : 'visible';
    if (isUnseen) for (const element of child.querySelectorAll('*')) unseen.add(element);
    else if (top < view.top || bottom > view.bottom) skipUnseen(child, part, unseen, view);
  }
}
