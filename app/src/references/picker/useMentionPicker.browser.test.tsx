/*
 * Drives the mention picker in a real browser, through a host that keeps the text in state and
 * puts the hook's handlers around one field. `write` renders this host, clicks the field and
 * types; the tests then compare the text, the caret and the popup. Two shared spies record the
 * keys that reach the field's own `onKeyDown` and the renders of the host, so the test that checks
 * them clears both after its setup.
 */
import axe from 'axe-core';
import { type ElementType, useState } from 'react';
import { beforeEach, expect, test, vi } from 'vitest';
import { cdp, page, userEvent } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import type { BoardItem } from '../../records/card/boardItem';
import type { Task } from '../../records/task/task';
import { installImeGuard } from '../../utils/installImeGuard';
import { ReferenceTextEditor } from '../editor/ReferenceTextEditor';
import type { MentionField, MentionOptions } from './mention';
import { useMentionPicker } from './useMentionPicker';

const card = (id: number, content: string): BoardItem => ({ id, type: 'text', content });
/**
 * Cards 2 and 4 contain brackets or backslashes, which must not end up in the label of a Markdown
 * link. Card 3 has the id that the field names in `data-board-exclude`.
 */
const CARDS = [
  card(1, 'Garden plan'),
  card(2, 'Garden [tools] \\'),
  card(3, 'This very note'),
  card(4, '\\\\'),
];
const TASKS: Task[] = [{ id: 7, text: 'Water the garden' }];

const press = vi.fn();
const draw = vi.fn();

type NotesProps = MentionOptions & { Field?: ElementType; top?: number };

/**
 * `Field` swaps the textarea for another editor, `top` pushes it down, and the rest goes to the
 * hook as options. The host is 700 pixels high with a paragraph of 900 in it, so that it can
 * scroll.
 */
function Notes({ Field = 'textarea', top = 0, ...options }: NotesProps) {
  const [text, setText] = useState('');
  const { popup, handlers } = useMentionPicker({ note: setText }, CARDS, TASKS, options);
  draw();
  return (
    <div {...handlers} data-testid="host" style={{ height: 700, overflow: 'auto' }}>
      {popup}
      <Field
        aria-label="Note"
        data-board-mention="note"
        data-board-exclude="3"
        value={text}
        onChange={(event: { target: MentionField }) => setText(event.target.value)}
        onKeyDown={press}
        style={{ display: 'block', marginTop: top, minWidth: 100 }}
      />
      <button type="button">Elsewhere</button>
      <p style={{ height: 900 }} />
    </div>
  );
}

const field = page.getByRole('textbox');
const text = () => (field.element() as MentionField).value;
/**
 * Marks the caret with `|`, so one string shows both the text and where typing would go on.
 */
const textAroundCaret = () => {
  const { value, selectionStart } = field.element() as MentionField;
  return `${value.slice(0, selectionStart)}|${value.slice(selectionStart)}`;
};
const options = page.getByRole('option');
const create = (name: string) =>
  page.getByRole('option', { name: `Create and reference “${name}”` });
const popup = () => document.querySelector('[data-board-mention-popup]');

// Some tests resize the window, so the size is set again before each one.
beforeEach(async () => {
  installImeGuard();
  await page.viewport(1280, 800);
});

/**
 * Two typed brackets. The test library reads a single `[` as the start of a key's name, so each is
 * doubled.
 */
const OPEN = '[[[[';

async function write(keys: string, props: NotesProps = {}) {
  const screen = await render(<Notes {...props} />);
  await field.click();
  await userEvent.keyboard(keys);
  return screen;
}

// In the first case, ArrowLeft puts the caret between "a " and "b", and the link replaces only
// `[[plan`. In the third, the `]]` after the caret has to go as well, or it would be left behind
// the link.
test.each([
  ['in the middle', `a b{ArrowLeft}${OPEN}plan{Enter}`, 'a [Garden plan](tavrin://board/1)|b'],
  ['after full-width brackets', '【【plan{Enter}', '[Garden plan](tavrin://board/1)|'],
  [
    'between brackets',
    `${OPEN}]]{ArrowLeft}{ArrowLeft}plan{Enter}`,
    '[Garden plan](tavrin://board/1)|',
  ],
  [
    'by a title that would break the link',
    `${OPEN}tools{Enter}`,
    '[Garden  tools  ](tavrin://board/2)|',
  ],
  ['by no readable title', `${OPEN}\\\\{Enter}`, '[Untitled content](tavrin://board/4)|'],
  [
    'to a task',
    `${OPEN}garden{Tab}{Enter}`,
    `[Water the garden](${location.origin}/brain-dump?task=7)|`,
  ],
])('links what is chosen %s', async (_where, keys, expected) => {
  await write(keys);
  await expect.poll(textAroundCaret).toBe(expected);
});

test('in the editor the popup is at the caret, and a link is one undo step', async () => {
  await write(`Some words before ${OPEN}`, { Field: ReferenceTextEditor });
  await userEvent.keyboard('plan');
  await expect.element(options).toHaveAccessibleName('Board Garden plan');
  const caret = getSelection()?.getRangeAt(0).getBoundingClientRect() ?? new DOMRect();
  const box = popup()?.getBoundingClientRect();
  // With enough room, `placePopup` uses the left edge of the caret and leaves its `GAP` of 6
  // pixels below it.
  expect([box?.left, box?.top]).toEqual([caret.left, caret.bottom + 6]);

  await userEvent.keyboard('{Enter}');
  await expect.element(page.getByRole('link', { name: 'Garden plan' })).toBeVisible();
  await expect.poll(textAroundCaret).toMatch(/before \[Garden plan]\(tavrin:..board.1\)\|$/);
  // One undo has to bring back the typed `[[plan` as a whole, not a half-removed link.
  await userEvent.keyboard('{Control>}z{/Control}');
  await expect.poll(text).toBe('Some words before [[plan');
});

test('the keys of the field control the popup and do not reach the host', async () => {
  await write(`${OPEN}garden`);
  await expect.element(options.first()).toHaveAttribute('aria-selected', 'true');
  // The focus stays in the field, so this attribute is what tells screen readers which option is
  // selected.
  await expect
    .element(field)
    .toHaveAttribute('aria-activedescendant', options.first().element().id);
  const list = popup() as HTMLElement;
  await expect.element(list).toHaveStyle({ opacity: '1' });
  // The wait for full opacity comes first because axe also measures contrast, which a popup still
  // fading in would distort.
  expect((await axe.run({ include: [list, field.element()] })).violations).toEqual([]);

  // Typing the query has called both spies. Only the keys from here on may count.
  press.mockClear();
  draw.mockClear();
  await userEvent.keyboard('{ArrowDown}{ArrowDown}{ArrowDown}');
  await expect.element(options.nth(1)).toHaveAttribute('aria-selected', 'true');
  // Three Tabs lead from Board round to Board again, and Shift+Tab then steps back to the last
  // tab, the same circle that `getNextPickerTab` computes.
  for (const [key, name] of [
    ['{Tab}', 'BrainDump'],
    ['{Tab}', 'New'],
    ['{Tab}', 'Board'],
    ['{Shift>}{Tab}{/Shift}', 'New'],
  ] as const) {
    await userEvent.keyboard(key);
    await expect.element(page.getByRole('tab', { selected: true })).toHaveTextContent(name);
  }
  await userEvent.keyboard('{Escape}');
  await expect.element(field).not.toHaveAttribute('aria-controls');
  expect(popup()).toBeNull();
  // Shift reaches the host, since it does nothing in the popup.
  expect(press.mock.calls.map(([{ key }]) => key)).toEqual(['Shift']);
  expect(draw).not.toHaveBeenCalled();
});

test('does not offer a card in its own text, and ignores Enter if nothing was found', async () => {
  await write(`${OPEN}very note{Enter}`, { createReference: null });
  await expect.element(page.getByText('No matching materials.')).toBeVisible();
  // An Enter that got through to the textarea would have added a line break here.
  expect(text()).toBe('[[very note');
});

test('uses the same new card again if its link could not be inserted', async () => {
  const createReference = vi.fn(() => ({ id: 'new' }));
  let isFree = true;
  // The first creation itself turns `canUse` to false, so the card exists by the time its link is
  // refused.
  createReference.mockImplementationOnce(() => {
    isFree = false;
    return { id: 'new' };
  });
  await write(`${OPEN}Idea`, { createReference, canUse: () => isFree });
  await create('Idea').click();
  await expect.element(page.getByRole('alert')).toBeVisible();
  expect(text()).toBe('[[Idea');

  isFree = true;
  await userEvent.keyboard('{Enter}');
  await expect.poll(text).toBe('[Idea](tavrin://board/new)');
  // A second creation would return the same id, so the link alone couldn't reveal it. The number
  // of calls does.
  expect(createReference).toHaveBeenCalledOnce();
});

test.each([
  [
    'an error',
    () => {
      throw new Error('full');
    },
  ],
  ['nothing', () => null],
  ['a card without an id', () => ({ id: '' })],
])('says so when the creation ends in %s', async (_what, createReference) => {
  await write(`${OPEN}Idea{Enter}`, { createReference });
  await expect.element(page.getByRole('alert')).toBeVisible();
  // Typing on removes the message, and the letter still lands in the text.
  await userEvent.keyboard('s');
  await expect.element(page.getByRole('alert')).not.toBeInTheDocument();
  expect(text()).toBe('[[Ideas');
});

// The bracket is followed on input, and Shift+Home when Home is released. Moving the focus fires
// the hook's `onBlurCapture`, while presses, resizing and scrolling are what `useCloseWhenLeft`
// listens for.
test.each<[string, () => unknown]>([
  ['a closing bracket', () => userEvent.keyboard(']')],
  ['a selection', () => userEvent.keyboard('{Shift>}{Home}{/Shift}')],
  ['a press elsewhere', () => userEvent.click(page.getByTestId('host'))],
  ['the focus elsewhere', () => page.getByRole('button').element().focus()],
  ['another window size', () => page.viewport(1000, 800)],
  ['scrolling around the field', () => page.getByTestId('host').element().scrollBy(0, 50)],
])('closes by %s', async (_what, act) => {
  await write(`${OPEN}garden`);
  // Without this wait, the check for null could pass before the popup had opened at all.
  await expect.element(options.first()).toBeVisible();
  await act();
  await expect.poll(popup).toBeNull();
});

test('opens only after a composition, and ignores the keys that ended it', async () => {
  await write(`${OPEN}gar`);
  let endedAt = 0;
  field.element().addEventListener('compositionend', ({ timeStamp }) => {
    endedAt = timeStamp;
  });
  // Overwrites the event's time so that its distance from the end of the composition is exact,
  // whatever the speed of the test. The hook compares that distance with `IME_SETTLE_MS`.
  const pressAfter = async (time: number, key: string) => {
    const event = new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true });
    Object.defineProperty(event, 'timeStamp', { value: endedAt + time });
    field.element().dispatchEvent(event);
    await new Promise(requestAnimationFrame);
  };

  const word = { text: 'den', selectionStart: 3, selectionEnd: 3 };
  // Starts a real composition, whose text is in the field at once although the popup must stay
  // closed until it ends.
  await cdp().send('Input.imeSetComposition', word);
  await expect.poll(text).toBe('[[garden');
  expect(popup()).toBeNull();

  await cdp().send('Input.insertText', { text: 'den' });
  await expect.element(options.first()).toHaveAccessibleName('Board Garden plan');
  // Had this key counted, the second card would be selected and the last Enter would link that
  // one.
  await pressAfter(20, 'ArrowDown');
  await pressAfter(20, 'Enter');
  expect(text()).toBe('[[garden');
  await pressAfter(40, 'Enter');
  expect(text()).toBe('[Garden plan](tavrin://board/1)');
});

test('stays in a narrow window, above a field near its lower edge', async () => {
  await page.viewport(300, 800);
  await write(`${OPEN}garden`, { top: 550 });
  await expect.element(options.first()).toBeVisible();
  const { left, width, bottom } = popup()?.getBoundingClientRect() ?? new DOMRect();
  // The width is 300 - 2 * 12 = 276, which leaves 12 as the only possible left edge. At most 250
  // pixels remain below the field, less than `ROOM_WANTED`, so the popup goes above.
  expect([left, width, bottom]).toEqual([12, 276, field.element().getBoundingClientRect().top - 6]);
});
