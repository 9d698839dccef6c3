/*
 * Checks the life of a toast in a browser: how long it stays, and where the focus goes. The first
 * test moves a fake clock by hand, while hovering, pressing and typing are real.
 */
import { expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import { Toast } from './Toast';

test('a toast disappears after a while, but not under the pointer', async () => {
  // Only these two timers are faked, so the clock of the toast stands still between steps while
  // everything else runs on.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  const passTime = (ms: number) => vi.advanceTimersByTimeAsync(ms);
  const close = vi.fn();
  const toast = (message: string) => (
    <>
      <button type="button">Write</button>
      <Toast message={message} onClose={close} />
    </>
  );
  const { rerender } = await render(toast('Saved'));
  await page.getByText('Saved').hover();
  // Three times the usual 3000 ms, so only the hover can have kept the toast.
  await passTime(9000);
  expect(close).not.toHaveBeenCalled();

  // The next message has its full time, even if the last one is just disappearing.
  await page.getByRole('button', { name: 'Write' }).hover();
  // With the pointer away, this uses up the full time and `Saved` starts to leave. Its last 300 ms
  // have not passed when `Copied` replaces it.
  await passTime(3000);
  await rerender(toast('Copied'));
  // Longer than the 300 ms that `Saved` had left, so a surviving timer would have called `close`
  // by now.
  await passTime(2900);
  expect(close).not.toHaveBeenCalled();
  await passTime(100);
  await expect.poll(() => page.getByText('Copied').element().closest('[inert]')).toBeTruthy();
  await passTime(300);
  expect(close).toHaveBeenCalledOnce();
});

test('a press on the message leaves the focus where it was, and an undo by keyboard returns it there', async () => {
  const undo = vi.fn();
  await render(
    <>
      <input aria-label="Draft" />
      <Toast message="Deleted" onClose={() => {}} onUndo={undo} />
    </>,
  );
  await page.getByRole('textbox').click();
  await page.getByText('Deleted').click();
  await expect.element(page.getByRole('textbox')).toHaveFocus();
  // Going backwards from the field, the first Tab reaches the close button and the second the undo
  // button.
  await userEvent.keyboard('{Shift>}{Tab}{Tab}{/Shift}{Enter}');
  expect(undo).toHaveBeenCalledOnce();
  await expect.element(page.getByRole('textbox')).toHaveFocus();
});
