/*
 * Types into a field far down a scrolling list while the visual viewport is faked to end at 400
 * px, as if a keyboard covered the rest. Both kinds of field run through the same steps, since a
 * caret is measured in text areas and in editable elements.
 */
import { useRef } from 'react';
import { expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import { useKeepCaretVisible } from './useKeepCaretVisible';

const KEYBOARD_TOP = 400;

function Note({ editing = true, isTextArea = true }) {
  const field = useRef<HTMLElement>(null);
  useKeepCaretVisible(field, editing);
  const Field = isTextArea ? 'textarea' : 'div';
  return (
    <div data-testid="list" className="fixed inset-0 overflow-auto pb-2">
      <div className="h-200" />
      <Field
        ref={field as never}
        role="textbox"
        contentEditable={!isTextArea || undefined}
        className="block h-50 w-75 p-3 text-body"
      />
    </div>
  );
}

test.each([
  ['a text field', true],
  ['an editable element', false],
])('the current line in %s stays above an on-screen keyboard', async (_, isTextArea) => {
  const view = window.visualViewport as VisualViewport;
  const height = vi.spyOn(view, 'height', 'get').mockReturnValue(KEYBOARD_TOP);
  const { rerender } = await render(<Note isTextArea={isTextArea} />);
  const field = page.getByRole('textbox');
  const list = page.getByTestId('list');
  // Each line is 22 px high, and the third line of text wraps.
  const caretBottom = () => field.element().getBoundingClientRect().top + 12 + 4 * 22;

  await field.click();
  await userEvent.keyboard(
    'Buy milk{Enter}and{Enter}bread that is not as dry as the one we had last week',
  );
  // The hook leaves 16 px below the caret. A precision of -1 accepts less than 5 px of difference.
  await expect.poll(caretBottom).toBeCloseTo(KEYBOARD_TOP - 16, -1);

  await rerender(<Note isTextArea={isTextArea} editing={false} />);
  // Without editing, the space for the keyboard is gone and the class's own 8 px apply again.
  await expect.element(list).toHaveStyle({ paddingBottom: '8px' });
  height.mockRestore();
});
