/*
 * Covers two of the ways to copy: the selected hidden field used without a clipboard object, and
 * the desktop bridge, whose refusals must become thrown errors.
 */
import { expect, test, vi } from 'vitest';
import { userEvent } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import { copyText } from './copyText';

test('without a clipboard object a text can still be copied, and the selection is restored', async () => {
  vi.spyOn(navigator, 'clipboard', 'get').mockReturnValue(undefined as never);
  const page = await render(<input aria-label="Task" defaultValue="Buy milk" />);
  const field = page.getByRole('textbox');
  const input = field.element() as HTMLInputElement;
  await field.click();
  // Selects "milk". Typing "tea" replaces just that word only if copying has restored both focus
  // and selection.
  input.setSelectionRange(4, 8);

  await copyText('Call Ada');
  await userEvent.keyboard('tea');
  expect(input.value).toBe('Buy tea');
  // Pasting over the whole field shows that the text really reached the clipboard.
  await userEvent.keyboard('{Control>}av{/Control}');
  expect(input.value).toBe('Call Ada');
});

test('the desktop application copies the text itself, and reports failures', async () => {
  const clipboardWriteText = vi.fn(async ({ text }: { text: string }) =>
    text ? { success: true as const } : { success: false as const, error: 'missing_text' },
  );
  // The bridge is preferred even though the page has a clipboard object.
  vi.stubGlobal('desktopBridge', { clipboardWriteText });
  await copyText('Call Ada');
  expect(clipboardWriteText).toHaveBeenCalledWith({ text: 'Call Ada' });
  await expect(copyText('')).rejects.toThrow('missing_text');
});
