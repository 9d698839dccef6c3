/*
 * Drives the control with real key presses in a browser, since the tab stop and the arrow keys
 * come from native radio buttons and not from code in the component.
 */
import { useState } from 'react';
import { expect, test } from 'vitest';
import { userEvent } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import { SegmentedControl } from './SegmentedControl';

// The choice starts at `week`, in the middle. The first arrow moves it to `days`, the last one,
// and the second wraps round to `month`.
test('Tab stops once at the control, and the arrow keys choose', async () => {
  const screen = await render(<View />);
  await userEvent.tab();
  await userEvent.keyboard('{ArrowRight}');
  await expect.element(screen.getByRole('radio', { name: 'days' })).toBeChecked();
  await userEvent.keyboard('{ArrowRight}');
  await expect.element(screen.getByRole('radio', { name: 'month' })).toBeChecked();
  // Focus must leave the whole group at once and not visit the other radio buttons.
  await userEvent.tab();
  await expect.element(screen.getByRole('button')).toHaveFocus();
});

function View() {
  const [view, setView] = useState('week');
  return (
    <>
      <SegmentedControl
        label="View"
        value={view}
        onChange={setView}
        options={['month', 'week', 'days'].map((value) => ({ value, label: value }))}
      />
      <button type="button">next</button>
    </>
  );
}
