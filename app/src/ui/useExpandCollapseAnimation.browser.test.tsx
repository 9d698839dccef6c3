/*
 * Lays a copy over a card that is scrolled, scaled and inside a scrolled parent with a border, and
 * compares the two on screen. Each of these shifts the copy if its position is calculated without
 * it.
 */
import { expect, test } from 'vitest';
import { renderHook } from 'vitest-browser-react';
import { useExpandCollapseAnimation } from './useExpandCollapseAnimation';

test('the copy that fades covers its original exactly, with the same scroll position', async () => {
  const list = document.createElement('div');
  list.style.cssText = 'position: relative; height: 200px; border: 7px solid; overflow: auto';
  list.innerHTML = `
    <p style="height: 300px"></p>
    <article data-scroll-axis style="height: 150px; margin: 20px; overflow: auto">
      <div style="content-visibility: auto"><p style="height: 300px"></p></div>
      <div style="content-visibility: auto"><p style="height: 200px"></p></div>
      <p style="height: 900px"></p>
    </article>`;
  document.body.append(list);
  const card = list.querySelector('article') as HTMLElement;
  list.scrollTop = 250;
  // Only after a frame does the browser know the height of the first part, which is out of sight.
  await new Promise((resolve) => requestAnimationFrame(() => setTimeout(resolve)));
  // Scrolls past the first part, so that the copy has to keep its height without showing it.
  card.scrollTop = 400;
  // As if the card were still growing.
  card.animate({ transform: ['scale(0.9)', 'scale(0.9)'] }, 60_000);

  const { result, unmount } = await renderHook(() =>
    useExpandCollapseAnimation(true, { current: card }),
  );
  // The copy is added during this call. `expanded` does not change afterwards, so no fading starts
  // and the copy stays to be measured.
  result.current(card, list);
  const copy = list.querySelector('[aria-hidden]') as HTMLElement;
  const box = ({ x, y, width, height }: DOMRect) => [x, y, width, height].map(Math.round);
  // The last child is compared as well, since its place depends on the scroll position and on the
  // heights of the parts above it.
  const boxes = (element: HTMLElement) =>
    [element, element.lastElementChild].map((part) => part && box(part.getBoundingClientRect()));
  expect(boxes(copy)).toEqual(boxes(card));
  expect(copy.scrollTop).toBe(400);

  // Unmounting runs the pending stop function, which removes the copy.
  await unmount();
  expect(copy.isConnected).toBe(false);
  list.remove();
});
