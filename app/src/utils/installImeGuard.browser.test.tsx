/*
 * Sends input-method commands and keys to a real form and checks which events get past
 * `installImeGuard`. Before each test a new guard, three spies and a focused field are set up, and
 * the returned function removes the listeners again. `compose` leaves a text unconfirmed and
 * `confirm` ends it, after which the spies tell what reached the page.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { cdp, page, userEvent } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import { installImeGuard } from './installImeGuard';

const onSubmit = vi.fn((event) => event.preventDefault());
const onSave = vi.fn();
const onShortcut = vi.fn();
const field = page.getByRole('textbox');

beforeEach(async () => {
  vi.clearAllMocks();
  const dispose = installImeGuard();
  // Registered after the guard, because listeners of one target run in order and the guard can
  // only stop later ones.
  window.addEventListener('keydown', onShortcut, true);
  await render(
    <form onSubmit={onSubmit}>
      <input onBlur={onSave} />
      <button type="submit">Add</button>
    </form>,
  );
  await field.click();
  return () => {
    window.removeEventListener('keydown', onShortcut, true);
    dispose();
  };
});

/** Composes a text as with an input method, which underlines it until it is confirmed. */
const compose = (text: string) =>
  cdp().send('Input.imeSetComposition', { text, selectionStart: 2, selectionEnd: 2 });
const confirm = (text: string) => cdp().send('Input.insertText', { text });

test('Enter confirms the characters, and only the next one sends them', async () => {
  // Its time stamp is that of its creation, so the guard gets a negative distance to the
  // composition's end, which is below 32 ms.
  const lateEnter = new KeyboardEvent('keydown', { key: 'Enter', bubbles: true, cancelable: true });
  const input = field.element();
  // Safari fires the event of the confirming key after the composition has ended.
  input.addEventListener('compositionend', () => input.dispatchEvent(lateEnter), { once: true });
  await compose('ni');
  await userEvent.keyboard('{Enter}');
  await confirm('你');
  expect(lateEnter.defaultPrevented).toBe(true);
  expect(onShortcut).not.toHaveBeenCalled();
  expect(onSubmit).not.toHaveBeenCalled();

  // Longer than the 32 ms of `IME_SETTLE_MS`, so the next Enter counts as a new one.
  await new Promise((done) => setTimeout(done, 40));
  await userEvent.keyboard('{Enter}');
  expect(onShortcut).toHaveBeenCalledOnce();
  expect(onSubmit).toHaveBeenCalledOnce();
  await expect.element(field).toHaveValue('你');
});

test('an unfinished word is not saved when the window loses the focus', async () => {
  const tell = (type: string) =>
    field.element().dispatchEvent(new FocusEvent(type, { bubbles: type !== 'blur' }));
  await compose('ni');
  // This already ends `composing` in the guard; `cutByBlur` is what holds back the `focusout`
  // after it.
  tell('blur');
  tell('focusout');
  expect(onSave).not.toHaveBeenCalled();

  tell('focusin');
  await confirm('你');
  tell('focusout');
  expect(onSave).toHaveBeenCalledOnce();
});

test('the send button also sends a word that is still being composed', async () => {
  await compose('milk');
  // A mouse click has a `detail` above 0, so the guard forgets the composition before the submit
  // event arrives.
  await page.getByRole('button').click();
  expect(onSubmit).toHaveBeenCalledOnce();
});
