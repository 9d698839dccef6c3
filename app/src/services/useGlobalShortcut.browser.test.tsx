/*
 * Presses real keys in a page that holds a text field, a checkbox, an editable paragraph and a
 * dialog, and counts how often two handlers run. The mocks are not reset between the steps, so the
 * expected counts add up over the whole test.
 */
import { expect, test, vi } from 'vitest';
import { userEvent } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import { DEFAULT_SHORTCUTS } from '../records/appShortcuts';
import { useGlobalShortcut } from './useGlobalShortcut';

const startTimer = vi.fn();
const search = vi.fn();

function Page({ isModal = false }) {
  useGlobalShortcut(DEFAULT_SHORTCUTS.toggleFocusTimer, startTimer);
  useGlobalShortcut(DEFAULT_SHORTCUTS.searchPasteBoard, search);
  return (
    <>
      <input aria-label="Text" />
      <input aria-label="Tick" type="checkbox" />
      <p title="Note" contentEditable />
      <div role="dialog" aria-modal={isModal}>
        <button type="button">In a dialog</button>
      </div>
    </>
  );
}

test('a shortcut works everywhere except in texts, dialogs and with other modifiers', async () => {
  const page = await render(<Page />);
  await userEvent.keyboard('f');
  await page.getByRole('checkbox').click();
  await userEvent.keyboard('f');
  expect(startTimer).toHaveBeenCalledTimes(2);

  await userEvent.keyboard('{Shift>}f{/Shift}');
  expect(search).not.toHaveBeenCalled();
  await userEvent.keyboard('{Meta>}f{/Meta}');
  expect(search).toHaveBeenCalledOnce();

  await page.getByRole('textbox').click();
  await userEvent.keyboard('f');
  await page.getByTitle('Note').click();
  await userEvent.keyboard('f');
  await page.getByRole('button').click();
  await userEvent.keyboard('f');
  // The focus leaves the dialog's button, so that the last press can be refused for the modal
  // dialog alone.
  await page.getByRole('checkbox').click();
  // This event's target is the window, which lies in no field or dialog, so `repeat` is what stops
  // it.
  window.dispatchEvent(new KeyboardEvent('keydown', { code: 'KeyF', repeat: true }));
  await page.rerender(<Page isModal />);
  await userEvent.keyboard('f');
  expect(startTimer).toHaveBeenCalledTimes(2);
});
