/*
 * Checks in a real browser when the composer swaps its plain textarea for the reference editor.
 * Each test opens the plain field, brings it into some state, and then passes the editor in. Text
 * being written or composed must hold the swap back, while an empty field or one with a link is
 * swapped under the user's hands.
 */
import { expect, test } from 'vitest';
import { cdp, page, userEvent } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import { ReferenceTextEditor } from '../../references/editor/ReferenceTextEditor';
import { Composer } from './Composer';

const LINK = '[Ann](tavrin://board/7)';
/**
 * Finds the plain field and the editor alike, as both carry the same label.
 */
const composer = () => page.getByRole('textbox', { name: 'Capture a thought' });

/** Shows the plain field, with the focus in it. The returned function brings the editor, as if it had loaded. */
async function openPlainField() {
  const props = { ref: null, onSubmit: () => () => true, page: 'all', className: '' } as const;
  const { rerender } = await render(<Composer {...props} editor={undefined} />);
  const field = composer().element() as HTMLTextAreaElement;
  field.focus();
  return {
    field,
    loadEditor: () => rerender(<Composer {...props} editor={ReferenceTextEditor} />),
  };
}

test('a field in which the user writes is replaced by the editor only after it is left', async () => {
  const { field, loadEditor } = await openPlainField();
  await userEvent.keyboard('Half a tho');
  // A caret in the middle would reveal a swap that moves it to the end.
  field.setSelectionRange(4, 4);
  await loadEditor();
  expect(document.activeElement).toBe(field);
  expect(field.selectionStart).toBe(4);

  const words = 'Half a tho';
  // Ten undos empty the field, which alone would allow the swap. The field must stay, or the redos
  // below would have nothing to bring back.
  for (const _letter of words) document.execCommand('undo');
  await expect.element(composer()).toHaveValue('');
  for (const _letter of words) document.execCommand('redo');
  await expect.element(composer()).toHaveValue(words);

  field.blur();
  await expect.element(composer()).toHaveAttribute('contenteditable', 'true');
  await expect.element(composer()).toHaveTextContent('Half a tho');
});

test.each([
  ['an empty field', '', ''],
  ['a text that gets a link', 'Ask |', LINK],
])(
  '%s is replaced by the editor while it has the focus, and the user goes on writing',
  async (_field, text, link) => {
    const { field, loadEditor } = await openPlainField();
    document.execCommand('insertText', false, text);
    // Selects the last character, so in 'Ask |' the link replaces the bar and leaves 'Ask ' before
    // it.
    field.setSelectionRange(text.length - 1, text.length);
    await loadEditor();
    document.execCommand('insertText', false, link);
    await expect.element(composer()).toHaveAttribute('contenteditable', 'true');
    await expect.element(composer()).toHaveFocus();
    await userEvent.keyboard('!');
    await expect.element(composer()).toHaveProperty('value', `${text.slice(0, -1)}${link}!`);
  },
);

test('the editor replaces the field only after the input method has finished a word', async () => {
  // Must be stored before rendering. The link would allow the swap at once, so only the open
  // composition can delay it.
  sessionStorage.setItem('nefo-brain-dump-input-draft', LINK);
  const { field, loadEditor } = await openPlainField();
  field.setSelectionRange(LINK.length, LINK.length);
  await cdp().send('Input.imeSetComposition', { text: 'ni', selectionStart: 2, selectionEnd: 2 });
  await loadEditor();
  expect(document.activeElement).toBe(field);

  // Commits the word and ends the composition. The swap follows after a short timeout, which the
  // retrying expectations below wait for.
  await cdp().send('Input.insertText', { text: '你' });
  await expect.element(composer()).toHaveAttribute('contenteditable', 'true');
  await expect.element(composer()).toHaveProperty('value', `${LINK}你`);
});
