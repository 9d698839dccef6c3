/*
 * Checks which keys still count as writing once a field has gone or a button has the focus, and
 * which act as shortcuts or presses again. The guard is installed once, so its memory of the last
 * keys passes from test to test, while the mock is cleared before each.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import { DEFAULT_SHORTCUTS } from '../records/appShortcuts';
import { keepWordsFromShortcuts } from './keepWordsFromShortcuts';
import { useGlobalShortcut } from './useGlobalShortcut';

keepWordsFromShortcuts();
const startTimer = vi.fn();
beforeEach(() => void startTimer.mockClear());

function Page({ hasField = true }) {
  useGlobalShortcut(DEFAULT_SHORTCUTS.toggleFocusTimer, startTimer);
  return hasField && <textarea />;
}

test('if a field disappears while the user types, the following keys trigger no shortcut', async () => {
  const { rerender } = await render(<Page />);
  await page.getByRole('textbox').click();
  await userEvent.keyboard('Call ');
  await rerender(<Page hasField={false} />);
  // With the field gone, the keys go to the body. Enter ends the writing only inside a field, so
  // the last "f" is held back as well.
  await userEvent.keyboard('Ff{Enter}f');
  expect(startTimer).not.toHaveBeenCalled();
  // A press outside a module title ends the writing at once, without the pause of 5000 ms.
  await userEvent.click(document.body);
  await userEvent.keyboard('f');
  expect(startTimer).toHaveBeenCalledOnce();
});

test.each(['{Enter}', '{Escape}'])(
  'a shortcut works at once after %s has closed the field',
  async (key) => {
    const { rerender } = await render(<Page />);
    await page.getByRole('textbox').click();
    await userEvent.keyboard(`Call${key}`);
    await rerender(<Page hasField={false} />);
    await userEvent.keyboard('f');
    expect(startTimer).toHaveBeenCalledOnce();
  },
);

test('a space between words presses no button, and a space alone does', async () => {
  const press = vi.fn();
  await render(
    <button type="button" onClick={press}>
      Rename
    </button>,
  );
  (page.getByRole('button').element() as HTMLElement).focus();
  await userEvent.keyboard('Tango dance');
  expect(press).not.toHaveBeenCalled();
  // Shift is no letter and resets the time of the last one, so this space counts as alone even
  // within a second.
  await userEvent.keyboard('{Shift} ');
  expect(press).toHaveBeenCalledOnce();
});

test('whoever enlarges a module in mid-sentence does not shrink it with the next word', async () => {
  const press = vi.fn();
  await render(
    <>
      <textarea />
      <button type="button" className="module-title-toggle" onClick={press}>
        Board
      </button>
    </>,
  );
  await page.getByRole('textbox').click();
  await userEvent.keyboard('Call');
  await page.getByRole('button').click();
  // Pressing the title does not end the writing, so the space is swallowed although the button has
  // the focus.
  await userEvent.keyboard(' Ada');
  expect(press).toHaveBeenCalledOnce();
  // Tab ends the writing, and Shift+Tab brings the focus back to the button, so the space presses
  // it.
  await userEvent.keyboard('{Tab}{Shift>}{Tab}{/Shift} ');
  expect(press).toHaveBeenCalledTimes(2);
});
