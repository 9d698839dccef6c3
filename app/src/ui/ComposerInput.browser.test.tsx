/*
 * Checks in a real browser when the composer sends its text, where its focus goes and how its
 * height follows the text. Most tests pass a fixed value, while those that type use a small
 * stateful wrapper. Composed words are tested both with synthetic events, whose times are exact,
 * and with a real composition.
 */
import { useState } from 'react';
import { beforeEach, expect, test, vi } from 'vitest';
import { cdp, userEvent } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import { installImeGuard } from '../utils/installImeGuard';
import { ComposerInput } from './ComposerInput';

// The composer doesn't hold back an unfinished word itself, so the guard has to be there before
// any key is pressed.
beforeEach(() => installImeGuard());

test('Enter sends the text, even while the button is disabled and was pressed', async () => {
  const send = vi.fn();
  const screen = await render(
    <ComposerInput value="" onChange={() => {}} onSubmit={send} button="Send" buttonDisabled />,
  );
  await screen.getByRole('textbox').click();
  // `force` skips the wait for an enabled button. The press must leave the focus in the field, or
  // the Enter below would not reach it.
  await screen.getByRole('button').click({ force: true });
  await userEvent.keyboard('{Enter}');
  expect(send).toHaveBeenCalledOnce();
});

test.each([
  ['the edge of the box', 'form'],
  ['its button', 'button'],
])('a press on %s during another text is meant for the field', async (_what, pressed) => {
  const { container, getByRole } = await render(
    <>
      <input aria-label="Other" />
      <ComposerInput value="Milk" onChange={() => {}} onSubmit={() => {}} button="Send" />
    </>,
  );
  await getByRole('textbox', { name: 'Other' }).click();
  // The first case presses the form near its left edge. In the second, the caret is in the other
  // field, so even the press on the send button must move it to the composer.
  const element = container.querySelector(pressed) as Element;
  await userEvent.click(element, { position: { x: 3, y: 20 } });
  await expect.element(getByRole('textbox').last()).toHaveFocus();
});

// `after` is the time in milliseconds from the end of the word to Enter. At 20 the key still
// belongs to the word, and at 40 it sends.
test.each([
  ['while the word is open', { ended: false, after: 0, sent: 0 }],
  ['right after the word', { ended: true, after: 20, sent: 0 }],
  ['a moment later', { ended: true, after: 40, sent: 1 }],
])('Enter sends a composed word only after it is finished: %s', async (_when, scene) => {
  const send = vi.fn();
  const press = vi.fn();
  const screen = await render(
    <ComposerInput
      value="你好"
      onChange={() => {}}
      onSubmit={send}
      inputProps={{ onKeyDown: press }}
    />,
  );
  const field = screen.getByRole('textbox').element();
  const fire = (event: Event, at: number) => {
    // `timeStamp` is read-only on events, so an own property has to cover it.
    Object.defineProperty(event, 'timeStamp', { value: at });
    field.dispatchEvent(event);
  };
  // Submitting fires another event with the real time, so these events must lie in the past.
  const now = performance.now();
  const end = now - scene.after;
  // For `after: 20`, the word starts at now - 21, ends at now - 20, and Enter follows at now.
  fire(new CompositionEvent('compositionstart', { bubbles: true }), end - 1);
  if (scene.ended) fire(new CompositionEvent('compositionend', { bubbles: true }), end);
  fire(new KeyboardEvent('keydown', { key: 'Enter', bubbles: true, cancelable: true }), now);

  // The caller's key handler must not see the withheld Enter either, so its count equals that of
  // the sends.
  expect(press).toHaveBeenCalledTimes(scene.sent);
  expect(send).toHaveBeenCalledTimes(scene.sent);
});

test('the button also sends a word that is still being composed, as every word is on phones', async () => {
  const send = vi.fn();
  const screen = await render(<Draft onSubmit={send} />);
  await screen.getByRole('textbox').click();
  const word = { text: 'milk', selectionStart: 4, selectionEnd: 4 };
  // This opens a composition in the focused field, hence the click before it. The caret stands
  // behind the four letters, and nothing ends the word before the button is pressed.
  await cdp().send('Input.imeSetComposition', word);
  await screen.getByRole('button').click();
  expect(send).toHaveBeenCalledOnce();
});

test('the field grows and shrinks with its text, up to six lines', async () => {
  const screen = await render(<Draft />);
  const field = screen.getByRole('textbox');
  const height = () => field.element().clientHeight;

  // Two more lines add 48 pixels, so a line takes 24. The limit of 144 is six times that, and the
  // 40 line breaks go far beyond it.
  expect(height()).toBe(32);
  await field.fill('one\ntwo\nthree');
  expect(height()).toBe(80);
  await field.fill('one\n'.repeat(40));
  expect(height()).toBe(144);
  await field.fill('one');
  expect(height()).toBe(32);
});

/**
 * Keeps the text in state, because the field is controlled and its height is measured again only
 * when `value` changes.
 */
function Draft({ onSubmit = () => {} }) {
  const [text, setText] = useState('');
  return (
    <ComposerInput
      multiline
      value={text}
      onChange={(event) => setText(event.target.value)}
      onSubmit={onSubmit}
      button="Send"
    />
  );
}
