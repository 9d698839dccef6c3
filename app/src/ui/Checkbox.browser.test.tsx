/*
 * Checks both variants of the checkbox inside a row that listens for presses and keys. One mock
 * serves all the row's handlers, so a single leaked event of these kinds is noticed.
 */
import { useState } from 'react';
import { expect, test, vi } from 'vitest';
import { userEvent } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import { Checkbox } from './Checkbox';

test.each(['native', 'brainDump'] as const)(
  'the %s box is ticked by mouse and keyboard, and only other keys reach the row around it',
  async (variant) => {
    const open = vi.fn();
    const screen = await render(<Row variant={variant} open={open} />);
    const box = screen.getByRole('checkbox', { name: 'Done' });
    await box.click();
    await expect.element(box).toBeChecked();
    await userEvent.keyboard(' ');
    await expect.element(box).not.toBeChecked();
    // A double click ticks twice, from false to true and back, so the box ends unticked.
    await box.dblClick();
    await expect.element(box).not.toBeChecked();
    expect(open).not.toHaveBeenCalled();
    // The box still has the focus from the clicks. Escape is neither Space nor Enter, so its one
    // keydown reaches the row.
    await userEvent.keyboard('{Escape}');
    expect(open).toHaveBeenCalledOnce();
  },
);

type RowProps = { variant: 'native' | 'brainDump'; open: () => void };

function Row({ variant, open }: RowProps) {
  const [done, setDone] = useState(false);
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: it stands for any row that handles presses and keys.
    <div onClick={open} onPointerDown={open} onKeyDown={open} onDoubleClick={open}>
      <Checkbox variant={variant} checked={done} onChange={() => setDone(!done)} ariaLabel="Done" />
    </div>
  );
}
