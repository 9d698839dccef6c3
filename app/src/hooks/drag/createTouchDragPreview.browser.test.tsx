/*
 * Measures the floating copy of a dragged row in a real browser, where layout, visibility and text
 * selection exist. The first test puts the finger into the corner of the window and compares the
 * edges of the copy with worked-out numbers. The others check what its removal gives back: the
 * selection of text, and the caret.
 */
import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import type { ReferenceTextField } from '../../references/editor/createReferenceEditor';
import { ReferenceTextEditor } from '../../references/editor/ReferenceTextEditor';
import { createTouchDragPreview } from './createTouchDragPreview';

// The window is 414 × 896 px, and the copy has 82 % of the row's size.
test.each([
  ['the window', '', { left: 164, top: 880, right: 410 }],
  ['its widget', 'widget-shell w-50 h-75', { left: 4, top: 263, right: 196 }],
])('the copy of a row stays within %s', async (_, shell, expected) => {
  await render(
    <div className={shell}>
      <div className="h-10 w-75 rotate-3 bg-clay">Buy milk</div>
    </div>,
  );
  const row = page.getByText('Buy milk').element() as HTMLElement;
  const preview = createTouchDragPreview(row);
  // The row is 300 × 40 px, so the copy is 246 × 32.8 px. In the window it ends at 414 - 4 = 410
  // and starts at 896 - 16.4 ≈ 880 from the top, as nothing limits it below.
  preview.move(414, 896);
  const copy = document.querySelector('[data-touch-drag-preview]') as HTMLElement;
  const { left, top, right } = copy.getBoundingClientRect();
  expect({ left, top, right }).toEqual({
    left: expect.closeTo(expected.left, 0),
    top: expect.closeTo(expected.top, 0),
    right: expect.closeTo(expected.right, 0),
  });
  expect(copy).toBeVisible();
  expect(row).not.toBeVisible();
  preview.remove();
  expect(copy).not.toBeInTheDocument();
  expect(row).toBeVisible();
});

test('texts can be selected again only after both copies are removed', async () => {
  const first = createTouchDragPreview(null, 'Buy milk');
  const second = createTouchDragPreview(null, 'Buy bread');
  // `dispatchEvent` returns false if a listener prevented the event, which takes a cancelable one.
  const isLocked = () => !document.dispatchEvent(new Event('selectstart', { cancelable: true }));
  first.remove();
  // A repeated call must not count again, or it would release the lock that the second copy still
  // holds.
  first.remove();
  expect(isLocked()).toBe(true);
  second.remove();
  expect(isLocked()).toBe(false);
});

test('whoever drags a row in mid-sentence writes on at the same place', async () => {
  await render(<ReferenceTextEditor aria-label="Thought" value="Buy milk" />);
  const field = page.getByRole('textbox').element() as ReferenceTextField;
  field.focus();
  field.setSelectionRange(4, 4);
  const preview = createTouchDragPreview(null, 'Call mom');
  // Moves the caret away during the drag, so that 4 can only come from the range saved at its
  // start.
  getSelection()?.setPosition(field.firstChild, 0);
  preview.remove();
  expect(field.selectionStart).toBe(4);
});
