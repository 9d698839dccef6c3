/*
 * Clicks single letters in a real layout and compares the offsets with the stored text, where the
 * link's target stands between words that are neighbours on the screen.
 */
import { expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import { getClickTextOffset } from './getClickTextOffset';

test('a click finds the clicked character in the stored text, and a key finds none', async () => {
  const stored = 'see [card](tavrin://board/1) now\nand later';
  const offsets: (number | null)[] = [];
  await render(
    <button type="button" onClick={(event) => offsets.push(getClickTextOffset(event, stored))}>
      {/* Rendered lists have such breaks between their items. */}
      {'\n'}see <b>card</b> now
    </button>,
  );
  const button = page.getByRole('button').element();
  // Offset 1 in " now" is the n, and offset 2 in "card" is the r.
  for (const [node, offset] of [
    [button.lastChild, 1],
    [button.querySelector('b')?.firstChild, 2],
  ] as const) {
    const letter = new Range();
    letter.setStart(node as Node, offset);
    letter.setEnd(node as Node, offset + 1);
    const { x, y } = letter.getBoundingClientRect();
    const box = button.getBoundingClientRect();
    // Close to the letter's left edge, the nearest caret place is before the letter, not after it.
    await userEvent.click(button, { position: { x: x - box.x + 1, y: y - box.y + 5 } });
  }
  // Enter on the focused button also fires a click, but with a detail of 0.
  await userEvent.keyboard('{Enter}');
  expect(offsets).toEqual([stored.indexOf('now'), stored.indexOf('rd'), null]);
});
