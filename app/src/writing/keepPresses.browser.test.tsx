/*
 * Presses and lifts the mouse on a button in a real browser while a text area still holds an
 * unfinished composition, and expects exactly one click.
 */
import { expect, test, vi } from 'vitest';
import { cdp, page, userEvent } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import { mouse } from '../../../tests/page/mouse';
import { keepPresses } from './keepPresses';

test('a press that ends a word of an input method counts, though the browser scrolls to that word', async () => {
  keepPresses();
  const onPress = vi.fn();
  const { container } = await render(
    <div data-scroll-axis style={{ height: 100, overflow: 'auto' }}>
      <textarea style={{ height: 100 }} />
      <div style={{ height: 400 }} />
      <button type="button" onClick={onPress}>
        Other
      </button>
    </div>,
  );
  await userEvent.click(container.querySelector('textarea') as Element);
  await cdp().send('Input.imeSetComposition', { text: 'ni', selectionStart: 2, selectionEnd: 2 });
  const button = page.getByRole('button', { name: 'Other' }).element();
  // The list is 100 px high, so the composed word is now out of view.
  button.scrollIntoView({ block: 'end', behavior: 'instant' });
  const { x, y } = button.getBoundingClientRect();
  // Both halves of the press use the point measured before it, even if the list has moved the
  // button since.
  await mouse.press(x + 5, y + 5);
  await mouse.lift(x + 5, y + 5);
  expect(onPress).toHaveBeenCalledOnce();
});
