/*
 * Replaces the browser's own tooltips with one drawn in the page body. Listeners on the document
 * find the nearest titled element, take its title away and, after a delay, hand the element and
 * its text to the component, which draws and places the tooltip. What is taken from an element is
 * kept as functions that give it back, and these run when the tooltip ends. Where no tooltip is
 * wanted, titles are emptied instead, until an event comes that allows tooltips again.
 */
import { useEffect, useId, useLayoutEffect, useRef, useState } from 'react';
import { createPortal } from 'react-dom';
import { isTouchOrNarrowViewport } from '../hooks/isTouchOrNarrowViewport';
import { borrowAttribute } from './borrowAttribute';
import { FLOATING_GAP, fitIntoWindow } from './fitIntoWindow';

type Tooltip = { element: Element; text: string };

/** Shows the `title` of the element under the pointer. Touch and narrow screens show none. */
export function GlobalTooltip() {
  const id = useId();
  const [shown, show] = useState<Tooltip | null>(null);
  const ref = useRef<HTMLDivElement>(null);

  useEffect(() => watchTitles(id, show), [id]);

  // The size is known only once the text is in the page. A layout effect runs before the browser
  // paints, so the tooltip is not seen in the wrong place first.
  useLayoutEffect(() => {
    const tooltip = ref.current;
    if (!tooltip || !shown) return;
    const { width, height } = tooltip.getBoundingClientRect();
    const box = shown.element.getBoundingClientRect();
    const above = box.top - height - FLOATING_GAP;
    // For a button from 4 to 36 px, the place above would be negative, so with a gap of 8 the top
    // becomes 36 + 8 = 44.
    const top = above < FLOATING_GAP ? box.bottom + FLOATING_GAP : above;
    const left = box.left + (box.width - width) / 2;
    tooltip.style.left = `${fitIntoWindow(left, width, window.innerWidth)}px`;
    tooltip.style.top = `${fitIntoWindow(top, height, window.innerHeight)}px`;
  }, [shown]);

  if (!shown) return null;
  return createPortal(
    <div
      ref={ref}
      id={id}
      role="tooltip"
      className="wrap-anywhere pointer-events-none fixed z-(--layer-tooltip) w-max max-w-[min(280px,calc(100vw-16px))] whitespace-pre-wrap rounded-lg border border-slate-600 bg-slate-800 px-2.5 py-1.5 text-slate-50 text-xs leading-relaxed"
    >
      {shown.text}
    </div>,
    document.body,
  );
}

const HOVER_DELAY_MS = 1000;

function watchTitles(id: string, show: (tooltip: Tooltip | null) => void): () => void {
  // While this is set, the element's title is taken and `borrowed` holds what to give back, even
  // if no tooltip is shown yet.
  let current: Element | null = null;
  let borrowed: (() => void)[] = [];
  let muted: (() => void)[] = [];
  let timer = 0;
  let pressed = false;
  let touched = false;

  const listening = new AbortController();
  // Capturing hears events whose propagation is stopped further down, and also scrolling inside
  // elements, which does not bubble. The signal removes all the listeners at once.
  const options = { capture: true, passive: true, signal: listening.signal };
  for (const type of ['pointerover', 'focusin'] as const) {
    document.addEventListener(type, enter, options);
  }
  for (const type of ['pointerout', 'focusout'] as const) {
    document.addEventListener(type, leave, options);
  }
  for (const type of ['pointerdown', 'touchstart'] as const) {
    document.addEventListener(type, press, options);
  }
  document.addEventListener('keydown', pressKey, options);
  window.addEventListener('scroll', hide, options);
  window.addEventListener('resize', hide, options);
  return () => {
    listening.abort();
    hide();
    unmute();
  };

  function enter(event: PointerEvent | FocusEvent) {
    const target = event.target as Element;
    if ('pointerType' in event && event.pointerType === 'touch') touched = true;
    if (isUnwanted()) {
      hide();
      mute(target);
      return;
    }
    // This must come before the search, because `[title]` also matches an emptied title, and the
    // search would end there without a text.
    unmute();
    const titled = target.closest('[title]:not(iframe)');
    // The pointer is still inside the element whose title is shown, and nothing nearer has its own.
    if (current?.contains(target) && (!titled || titled.contains(current))) return;
    hide();
    const text = titled?.getAttribute('title');
    if (!titled || !text?.trim()) return;
    current = titled;
    borrowed = takeTitle(titled, null);
    // A button may say something else by now, as that a sync has gone well after all.
    const changes = new MutationObserver(hide);
    // Observing starts after the title was removed, so that this removal does not hide the tooltip
    // at once.
    changes.observe(titled, { attributeFilter: ['title'] });
    // Runs after the title is given back, and drops the record of that change before the observer
    // is called.
    borrowed.push(() => changes.disconnect());
    // The focus that comes with a press must not show the tooltip that the press has just hidden.
    if (pressed && event.type === 'focusin') return;
    timer = window.setTimeout(
      () => {
        // The element or the window may have changed during the delay.
        if (!titled.isConnected || isUnwanted()) {
          hide();
          return;
        }
        // The element's own description stays first: `hint` becomes `hint` followed by the
        // tooltip's id.
        const descriptions = [titled.getAttribute('aria-describedby'), id].filter(Boolean);
        borrowed.push(borrowAttribute(titled, 'aria-describedby', descriptions.join(' ')));
        show({ element: titled, text });
      },
      event.type === 'focusin' ? 0 : HOVER_DELAY_MS,
    );
  }

  function leave({ relatedTarget }: PointerEvent | FocusEvent) {
    // Moving between children of the element keeps the tooltip. Leaving the window gives null,
    // which no element contains, so it hides.
    if (!current?.contains(relatedTarget as Element | null)) hide();
  }

  function press(event: PointerEvent | TouchEvent) {
    pressed = true;
    touched = !('pointerType' in event) || event.pointerType === 'touch';
    // The title has to be back before `mute` looks for it, or it would be skipped and then return
    // unmuted.
    hide();
    if (isUnwanted()) mute(event.target as Element);
    else unmute();
  }

  function pressKey({ key }: KeyboardEvent) {
    // After a key, focus counts as moved by keyboard and may show a title again.
    pressed = false;
    touched = false;
    if (key === 'Escape') hide();
  }

  function hide() {
    // Without this check, a second call would give the same attributes back twice, as `borrowed`
    // is not emptied.
    if (!current) return;
    clearTimeout(timer);
    for (const giveBack of borrowed) giveBack();
    current = null;
    show(null);
  }

  function isUnwanted() {
    return touched || isTouchOrNarrowViewport();
  }

  function mute(target: Element) {
    // Ancestors are included, since the browser can show their titles too. Titles that are already
    // empty are skipped, so repeated calls borrow nothing twice.
    for (let element: Element | null = target; element; element = element.parentElement) {
      const isTitled = element.getAttribute('title')?.trim() && !element.matches('iframe');
      if (isTitled) muted.push(...takeTitle(element, ''));
    }
  }

  function unmute() {
    for (const giveBack of muted) giveBack();
    muted = [];
  }
}

/** Removes the `title`, which the browser would show. A control without another name keeps it. */
function takeTitle(element: Element, replacement: '' | null): (() => void)[] {
  // Read before the title is taken, because it may become the `aria-label`. An icon button needs
  // that, while a button with text does not.
  const title = element.getAttribute('title');
  const hasOtherName =
    element.matches('[aria-label], [aria-labelledby]') ||
    Boolean(element.textContent?.trim()) ||
    Boolean((element as HTMLInputElement).labels?.length);
  const isControl = element.matches('button, a, input, [role="button"]');
  const borrowed = [borrowAttribute(element, 'title', replacement)];
  if (isControl && !hasOtherName) borrowed.push(borrowAttribute(element, 'aria-label', title));
  return borrowed;
}
