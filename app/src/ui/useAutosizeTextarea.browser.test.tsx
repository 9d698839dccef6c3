/*
 * Renders a field with texts of different lengths and compares its height with the limits of the
 * hook.
 */
import { useRef } from 'react';
import { expect, test } from 'vitest';
import { render } from 'vitest-browser-react';
import { useAutosizeTextarea } from './useAutosizeTextarea';

test('a field is as high as its text within limits, and an emptied one scrolls to the top', async () => {
  const screen = await render(<Field text="" />);
  const field = screen.getByRole('textbox').element();
  expect(field.clientHeight).toBe(32);
  await screen.rerender(<Field text={'one\n'.repeat(3)} />);
  // Three line breaks make four lines, the last one empty, of 20 pixels each.
  expect(field.clientHeight).toBe(4 * 20);
  await screen.rerender(<Field text={'one\n'.repeat(40)} />);
  // 41 lines would need 820 pixels, so the upper limit applies.
  expect(field.clientHeight).toBe(200);
  // Scrolls away from the top first, so that the 0 below can only come from emptying the field.
  field.scrollTop = 100;
  await screen.rerender(<Field text="" />);
  expect([field.clientHeight, field.scrollTop]).toEqual([32, 0]);
});

function Field({ text }: { text: string }) {
  const ref = useRef<HTMLTextAreaElement>(null);
  useAutosizeTextarea(text, ref);
  return <textarea ref={ref} value={text} readOnly className="leading-5" />;
}
