/*
 * Two buttons share one hook, and the output shows what it selects as the mouse, then the
 * keyboard, moves between them.
 */
import { expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import { usePinnedHover } from './usePinnedHover';

function Timeline() {
  const { selected, events } = usePinnedHover<string>();
  return (
    <>
      {['Monday', 'Friday'].map((day) => (
        <button key={day} type="button" {...events(day)}>
          {day}
        </button>
      ))}
      <output>{selected ?? 'none'}</output>
    </>
  );
}

test('a hovered item is shown instead of the pinned one, and Escape closes both', async () => {
  await render(<Timeline />);
  const shown = page.getByRole('status');
  const day = (name: string) => page.getByRole('button', { name });

  await day('Monday').click();
  await expect.element(shown).toHaveTextContent('Monday');
  await day('Friday').hover();
  await expect.element(shown).toHaveTextContent('Friday');
  // Leaving Friday ends only the hover, so the pinned Monday returns.
  await shown.hover();
  await expect.element(shown).toHaveTextContent('Monday');

  // Focus that comes from the keyboard counts as hovering.
  await userEvent.keyboard('{Tab}');
  await expect.element(shown).toHaveTextContent('Friday');
  // Had Escape ended only the hover, Monday would be shown again.
  await userEvent.keyboard('{Escape}');
  await expect.element(shown).toHaveTextContent('none');
});
