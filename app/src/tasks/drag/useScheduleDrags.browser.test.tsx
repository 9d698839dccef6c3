/*
 * Puts the mouse, touch and edge scrolling hooks on one small calendar and works it with a
 * simulated mouse and finger. A press goes through the capture handlers to `getScheduleDrag`,
 * which decides whether the row may be dragged; the drag then reaches the calendar as drag events,
 * which both the drop handlers and `useDragAutoScroll` receive. Three mocks record drops, clicks
 * on the row and turned pages.
 */
import { type DragEvent, useRef } from 'react';
import { beforeEach, expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import { finger } from '../../../../tests/page/finger';
import { mouse } from '../../../../tests/page/mouse';
import { getScheduleDataAttributes } from '../../records/task/taskDragPayload';
import { useDragAutoScroll } from './useDragAutoScroll';
import { useScheduleMouseDrag } from './useScheduleMouseDrag';
import { useScheduleTouchDrag } from './useScheduleTouchDrag';

const onDrop = vi.fn();
const onOpen = vi.fn();
const onEdge = vi.fn();
beforeEach(async () => {
  vi.clearAllMocks();
  // Set before each test, because one of them shrinks the window and the edges are measured in
  // pixels.
  await page.viewport(414, 896);
});

/**
 * The day is taller than the pane around it, so the pane can scroll. Saturday and the sidebar lie
 * outside of the pane: the first is a place to drop on, the second a list that `useDragAutoScroll`
 * leaves alone during a touch drag. With `withMilk` false, the dragged row disappears.
 */
function Calendar({ withMilk = true }) {
  const pane = useRef<HTMLDivElement>(null);
  const pressMouse = useScheduleMouseDrag(true);
  const touch = useScheduleTouchDrag();
  useDragAutoScroll(pane, onEdge);
  const drop = ({ currentTarget, dataTransfer }: DragEvent<HTMLElement>) => {
    // The id comes from the data of the drag and the date from the element that handles the drop,
    // so neither needs the dragged row to be still there.
    const { taskId } = JSON.parse(dataTransfer.getData('application/json'));
    onDrop(taskId, currentTarget.dataset.calendarDate);
  };
  return (
    <div onPointerDownCapture={pressMouse} onTouchStartCapture={touch}>
      <div ref={pane} data-calendar-gesture-surface className="h-50 overflow-auto">
        <button
          type="button"
          data-calendar-date="2026-09-18"
          onDrop={drop}
          className="flex h-150 w-full flex-col"
        >
          Friday
          {withMilk && (
            // biome-ignore lint/a11y: the clicks are counted.
            <p
              {...getScheduleDataAttributes({ id: 17, text: 'Buy milk' })}
              onClick={onOpen}
              className="p-3"
            >
              <span>Buy milk</span>
              {/* biome-ignore lint/a11y/useSemanticElements: as in a day, which is a button. */}
              <span role="checkbox" aria-checked="false" tabIndex={-1}>
                Tick
              </span>
            </p>
          )}
          <p {...getScheduleDataAttributes({ id: 18, text: 'Edited' })} draggable={false}>
            Edited
          </p>
        </button>
      </div>
      <p data-calendar-date="2026-09-19" onDrop={drop}>
        Saturday
      </p>
      <div data-calendar-sidebar className="h-30 overflow-auto">
        <p {...getScheduleDataAttributes({ id: 19, text: 'Later' })} className="h-300">
          Later
        </p>
      </div>
    </div>
  );
}

const centre = (text: string): [number, number] => {
  const box = page.getByText(text, { exact: true }).element().getBoundingClientRect();
  return [box.x + box.width / 2, box.y + box.height / 2];
};
const floating = () => document.querySelector('[data-touch-drag-preview]');
/**
 * Resolves once the finger has rested for the 350 ms of `useScheduleTouchDrag` and the preview has
 * appeared. Moving earlier by more than 8 px would give up the hold.
 */
const pickUp = async (text: string) => {
  await finger.press(...centre(text));
  await expect.poll(floating, { interval: 10 }).not.toBeNull();
};

test.each([
  ['mouse', mouse.press, mouse],
  ['finger', () => pickUp('Buy milk'), finger],
])(
  'the %s drags a task to another day, even if its row is removed during the drag',
  async (_, press, { move, lift }) => {
    const { rerender } = await render(<Calendar />);
    const saturday = centre('Saturday');
    await press(...centre('Buy milk'));
    await move(50, 50);
    expect(floating()).toHaveTextContent('Buy milk');
    // `getScheduleDrag` reads the payload at the press and checks only at the start of the drag
    // that the row is still connected. So its removal now must not lose the id 17.
    await rerender(<Calendar withMilk={false} />);
    await move(...saturday);
    await lift(...saturday);
    expect(onDrop.mock.calls).toEqual([[17, '2026-09-19']]);
    expect(floating()).toBeNull();
  },
);

// Each case has a name, a gesture, and whether the row's click handler may run. None of them may
// drop anything.
test.each<[string, () => Promise<unknown>, boolean]>([
  [
    'a mouse that hardly moves clicks',
    async () => {
      const [x, y] = centre('Buy milk');
      await mouse.press(x, y);
      // 5 px still count as a click. The next case moves 6 px, which is already a drag.
      await mouse.move(x + 5, y);
      await mouse.lift(x + 5, y);
    },
    true,
  ],
  [
    'Escape cancels a drag, and the click after it opens nothing',
    async () => {
      const [x, y] = centre('Buy milk');
      await mouse.press(x, y);
      await mouse.move(x + 6, y);
      expect(floating()).not.toBeNull();
      await userEvent.keyboard('{Escape}');
      expect(floating()).toBeNull();
      await mouse.lift(x + 6, y);
    },
    false,
  ],
  [
    'a finger that moves at once scrolls and drags nothing',
    async () => {
      const [x, y] = centre('Buy milk');
      await finger.press(x, y);
      // The first step of 9 px exceeds the slop of 8 px, so the hold ends before its delay is
      // over.
      for (const step of [9, 20, 40, 60]) await finger.move(x, y - step);
      // Longer than the delay of 350 ms, so a hold that was wrongly kept would show its preview by
      // now.
      await new Promise((resolve) => setTimeout(resolve, 400));
      expect(floating()).toBeNull();
      await finger.lift();
      expect(page.getByText('Friday').element().parentElement?.scrollTop).toBeGreaterThan(0);
    },
    false,
  ],
  [
    'a check box cannot be dragged',
    async () => {
      const [x, y] = centre('Tick');
      // The press lands on an element with the role of a check box inside the row, for which
      // `getScheduleDrag` returns null.
      await mouse.press(x, y);
      await mouse.move(x + 20, y);
      expect(floating()).toBeNull();
      await mouse.lift(x + 200, y);
    },
    false,
  ],
  [
    'a row that is being edited cannot be dragged',
    async () => {
      const [x, y] = centre('Edited');
      // This row has a payload like the others; only its `draggable={false}` stops the drag.
      await mouse.press(x, y);
      await mouse.move(x + 20, y);
      expect(floating()).toBeNull();
      await mouse.lift(x + 20, y);
    },
    false,
  ],
])('%s', async (_, gesture, opens) => {
  await render(<Calendar />);
  await gesture();
  expect(onOpen.mock.calls.length > 0).toBe(opens);
  expect(onDrop).not.toHaveBeenCalled();
});

test('a task held at an edge of the calendar scrolls it and turns its pages', async () => {
  await render(<Calendar />);
  const pane = page.getByText('Friday').element().parentElement as HTMLElement;
  const { right, bottom } = pane.getBoundingClientRect();
  await pickUp('Buy milk');
  // 20 px from the lower end is within the edge of 36 px, so the pane scrolls. 50 px from the left
  // is outside of the edge that turns pages, hence no call of `onEdge`.
  await finger.move(50, bottom - 20);
  await expect.poll(() => pane.scrollTop).toBeGreaterThan(50);
  expect(onEdge).not.toHaveBeenCalled();

  const began = performance.now();
  // Now the right edge is 20 px away and the lower one 60 px, so pages turn but the scrolling
  // stops.
  await finger.move(right - 20, bottom - 60);
  await expect.poll(() => onEdge.mock.calls, { interval: 10 }).toEqual([[1], [1]]);
  // The first page turns after 450 ms and the second 650 ms later, 1100 ms in all. The limit is a
  // little lower to allow for inexact timing.
  expect(performance.now() - began).toBeGreaterThan(1050);
  await finger.lose();
  expect(onDrop).not.toHaveBeenCalled();
});

test('a task held at the lower end of the window scrolls the page', async () => {
  await page.viewport(600, 190);
  await render(<Calendar />);
  await pickUp('Buy milk');
  // The window is 190 px high, so its lower edge begins at 154 px. `scrollAround` has the first
  // go: the window scrolls only in a frame in which no box under the finger could.
  await finger.move(50, 180);
  await expect.poll(() => window.scrollY).toBeGreaterThan(0);
  await finger.lose();
});

test('a task held at the end of the list beside the calendar scrolls it at an even speed', async () => {
  await render(<Calendar />);
  const list = page.getByText('Later').element().parentElement as HTMLElement;
  await pickUp('Buy milk');
  await finger.move(50, list.getBoundingClientRect().bottom - 10);
  await expect.poll(() => list.scrollTop, { interval: 10 }).toBeGreaterThan(0);
  // Starts the count right at a frame, so that each later frame adds exactly one step.
  await new Promise(requestAnimationFrame);
  const before = list.scrollTop;
  for (const frame of [1, 2, 3, 4]) {
    await new Promise(requestAnimationFrame);
    // Exactly 10 px a frame. If `useDragAutoScroll` also scrolled this list during a touch drag,
    // its own distance, which depends on the time between frames, would be added.
    expect(list.scrollTop - before).toBe(10 * frame);
  }
  await finger.lose();
});
