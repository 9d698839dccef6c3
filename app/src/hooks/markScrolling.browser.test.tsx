/*
 * Scrolls a real area and waits for its mark to appear and go again.
 */
import { expect, test } from 'vitest';
import { render } from 'vitest-browser-react';
import { markScrolling } from './markScrolling';

test('an area is marked while it scrolls', async () => {
  const { container } = await render(
    <div onScroll={markScrolling} style={{ height: 100, overflow: 'auto' }}>
      <p style={{ height: 5000 }}>Rows</p>
    </div>,
  );
  const area = container.firstElementChild as HTMLElement;
  area.scrollBy(0, 50);
  // The mark lasts only 120 ms after the last scroll event, so a slow poll could miss it.
  await expect.poll(() => area.dataset.rowsMoving, { interval: 5 }).toBe('');
  await expect.poll(() => area.dataset.rowsMoving).toBeUndefined();
});
