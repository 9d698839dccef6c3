/*
 * Runs the task text editor in a real browser and checks its caret, its height, how an edit ends
 * and where the field stands above an on-screen keyboard. The tests render `Note`, which holds the
 * text and swaps the editor for plain text once it has saved or cancelled. Two shared mocks record
 * which ending took place.
 */
import { useState } from 'react';
import { beforeEach, expect, test, vi } from 'vitest';
import { cdp, page, userEvent } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import { installImeGuard } from '../../utils/installImeGuard';
import { TaskTextEditor } from './TaskTextEditor';

const save = vi.fn();
const cancel = vi.fn();

function Note({ mention }: { mention?: string }) {
  const [text, setText] = useState('Buy milk');
  const [isOpen, setOpen] = useState(true);
  const close = (done: () => void) => {
    done();
    setOpen(false);
  };
  if (!isOpen) return text;
  return (
    <TaskTextEditor
      autoFocus
      initialCaretOffset={4}
      value={text}
      onChange={(event) => setText(event.target.value)}
      onSave={(isBlur) => close(() => save(text, isBlur))}
      onCancel={() => close(cancel)}
      aria-label="Text"
      data-board-mention={mention}
    />
  );
}

beforeEach(() => {
  // The editor's own key handler does not ask whether a word is being composed, so the input
  // method case depends on this guard.
  installImeGuard();
  vi.clearAllMocks();
});

const field = page.getByRole('textbox', { name: 'Text' });

test.each([
  ['a plain field', undefined],
  ['a field with references', 'task'],
])('%s opens at the caret, grows with its lines and saves once', async (_field, mention) => {
  await render(<Note mention={mention} />);
  const height = () => field.element().clientHeight;
  const lineHeight = height();
  await userEvent.keyboard('oat{Shift>}{Enter}{/Shift}');
  // Two lines are about twice as high as one, so a factor of 1.5 leaves room for rounding.
  await expect.poll(height).toBeGreaterThan(1.5 * lineHeight);
  await userEvent.keyboard('{Enter}');
  // Offset 4 is behind "Buy ", so "oat" and the line break land before "milk". Comparing the whole
  // list of calls also catches a second save by a blur when the field goes.
  expect(save.mock.calls).toEqual([['Buy oat\nmilk', false]]);
});

test.each([
  ['leaving the field saves', () => (document.activeElement as HTMLElement).blur(), [1, 0]],
  ['Escape cancels', () => userEvent.keyboard('{Escape}'), [0, 1]],
  ['keys that confirm or drop a half-written word do neither', pressKeysOfInputMethod, [0, 0]],
])('%s', async (_rule, leave, [saved, cancelled]) => {
  await render(<Note />);
  await leave();
  await expect.poll(() => save.mock.calls.length).toBe(saved);
  expect(cancel).toHaveBeenCalledTimes(cancelled ?? 0);
});

test('the on-screen keyboard does not cover the line in which the user writes', async () => {
  // Both values are replaced before rendering, so that the editor already meets them when it
  // mounts.
  const touch = vi.spyOn(navigator, 'maxTouchPoints', 'get').mockReturnValue(5);
  const view = window.visualViewport as VisualViewport;
  const height = vi.spyOn(view, 'height', 'get').mockReturnValue(300);
  await render(
    <div className="fixed inset-0 overflow-auto">
      <div className="h-100" />
      <Note />
    </div>,
  );
  await expect.poll(() => field.element().getBoundingClientRect().bottom).toBeLessThanOrEqual(300);
  touch.mockRestore();
  height.mockRestore();
});

async function pressKeysOfInputMethod() {
  const word = { text: '牛奶', selectionStart: 2, selectionEnd: 2 };
  // The word stays uncommitted, with the caret behind its two characters, so Enter and Escape
  // arrive during composition.
  await cdp().send('Input.imeSetComposition', word);
  await userEvent.keyboard('{Enter}{Escape}');
}
