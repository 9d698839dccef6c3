/*
 * Runs the text editor in a real browser and checks its text, its selection and what it reports
 * after keys, mouse, clipboard, input methods and new props. Many tests set the scene with
 * `write`, act, and compare with `read`; both use one shorthand, in which `|` marks the ends of
 * the selection and `@` a link to card 7. Note holds the text in its state, while tests about
 * values from outside render the editor alone and choose each value themselves. Results are often
 * polled, since the browser reports selection changes late.
 */
import { type ComponentProps, useState } from 'react';
import { expect, test, vi } from 'vitest';
import { cdp, page, userEvent } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import { mouse } from '../../../../tests/page/mouse';
import type { BoardItem } from '../../records/card/boardItem';
import { BoardItemsContext } from '../BoardItemsContext';
import type { ReferenceTextField } from './createReferenceEditor';
import { ReferenceTextEditor } from './ReferenceTextEditor';

type Props = ComponentProps<typeof ReferenceTextEditor> & { cards?: BoardItem[] };

/**
 * The link says `Old name` while the card is titled `Plan`, so a test can tell the text in the
 * value from the title on the token.
 */
const PLAN = '[Old name](tavrin://board/7)';
const card = (content: string) => [{ id: 7, type: 'text', content }] as BoardItem[];
const plan = card('Plan');
const box = page.getByRole('textbox');
const field = () => box.element() as ReferenceTextField;
const token = page.getByRole('link');

/** Keeps the text in its state, as screens do. */
function Note({ value = '', cards = plan, ...props }: Props) {
  // `value` is only the starting text. A later rerender with other cards or handlers keeps what
  // has been typed.
  const [text, setText] = useState(value);
  return (
    <BoardItemsContext value={cards}>
      <ReferenceTextEditor
        aria-label="Note"
        className="w-80"
        {...props}
        value={text}
        onChange={(event) => setText(event.target.value)}
      />
      <output>{text}</output>
      <button
        type="button"
        onMouseDown={(event) => event.preventDefault()}
        onClick={() => setText('')}
      >
        Send
      </button>
    </BoardItemsContext>
  );
}

/**
 * The field's text with a bar at each end of the selection, and `@` in place of each link to the plan.
 */
function read(): string {
  const { value, selectionStart, selectionEnd } = field();
  // `onChange` must have reported every change.
  expect(document.querySelector('output')?.textContent).toBe(value);
  // A caret gives two bars side by side. A selection that ended inside a link would cut its
  // Markdown in two, so it would not turn into `@` and the comparison would fail.
  const marked = [value.slice(0, selectionStart), value.slice(selectionStart, selectionEnd)];
  return [...marked, value.slice(selectionEnd)].join('|').replaceAll(PLAN, '@');
}

async function write(text: string, props?: Props) {
  // Offsets count the link's Markdown, not its title: PLAN has 28 characters, so `a@||b` puts the
  // caret at 29.
  const [before = '', selected = '', after = ''] = text.replaceAll('@', PLAN).split('|');
  await render(<Note value={before + selected + after} {...props} />);
  field().focus();
  field().setSelectionRange(before.length, before.length + selected.length);
}

/** Enters text that an input method shows underlined until it is confirmed. */
const compose = (text: string) =>
  cdp().send('Input.imeSetComposition', {
    text,
    selectionStart: text.length,
    selectionEnd: text.length,
  });
const confirm = (text: string) => cdp().send('Input.insertText', { text });

const UNDO = '{Control>}z{/Control}';
const REDO = '{Control>}y{/Control}';

// Each row gives the text before, the keys and the text after. `{ArrowRight>3/}` presses the key
// three times, and `[[` types a single bracket. In the row on redo, `x` replaces the token and
// Enter opens a line; two undos bring back `a@b`, and one redo gives `ax||b`.
test.each([
  ['the caret passes a token in one step', '||a@@b', '{ArrowRight>3/}x', 'a@@x||b'],
  ['text goes between two tokens', '@@||', '{ArrowLeft}x', '@x||@'],
  ['Backspace takes the whole token', 'a@||b', '{Backspace}', 'a||b'],
  ['undo restores the deleted token', 'a@||b', `{Backspace}${UNDO}`, 'a@||b'],
  ['Delete takes the whole token', 'a||@b', '{Delete}', 'a||b'],
  [
    'deleting the word to the left deletes a token',
    'a @||',
    '{Control>}{Backspace}{/Control}',
    'a ||',
  ],
  [
    'deleting the word to the right deletes only one token',
    '||@@',
    '{Control>}{Delete}{/Control}',
    '||@',
  ],
  ['typing replaces a selected token', 'a|b@c|d', 'x', 'ax||d'],
  ['typing replaces everything', '||a@b', '{Control>}a{/Control}x', 'x||'],
  [
    'a field whose content was deleted holds no hidden characters',
    '||@',
    '{Control>}a{/Control}{Backspace}',
    '||',
  ],
  ['Enter opens a line', 'a||', '{Enter}', 'a\n||'],
  ['an empty last line counts as one line', 'a||', '{Enter}b{Backspace}', 'a\n||'],
  ['Backspace joins two lines', 'a@||', '{Enter}b{Backspace>2/}', 'a@||'],
  ['text can be typed before a token at the start of a line', 'a\n||@', 'x', 'a\nx||@'],
  ['after a deletion before a token, the caret stays there', 'a\nb||@', '{Backspace}x', 'a\nx||@'],
  ['a token at the start of a line joins the line before', 'a\n||@', '{Backspace}', 'a||@'],
  ['undo and redo work across tokens', 'a|@|b', `x{Enter}${UNDO}${UNDO}${REDO}`, 'ax||b'],
  ['a typed link becomes a token', '||', '[[Old name](tavrin://board/7)!', '@!||'],
])('%s', async (_rule, before, keys, after) => {
  await write(before);
  await userEvent.keyboard(keys);
  await expect.poll(read).toBe(after);
  expect(field().querySelectorAll('a')).toHaveLength(after.split('@').length - 1);
});

// Each pair is a piece of the field and an offset in it. In `a @ b` piece 1 is the token, whose
// title `Plan` has four letters, so offset 1 lies in its first half and 3 in its second.
test.each([
  ['into its first half', [1, 1], [1, 1], 'a ||@ b'],
  ['into its second half', [1, 3], [1, 3], 'a @|| b'],
  ['there at the end of a selection', [0, 1], [1, 3], 'a| @| b'],
  ['there by selecting backwards', [2, 1], [1, 1], 'a |@ |b'],
] as const)(
  'a caret that is put into a token moves out of it: %s',
  async (_way, anchor, focus, place) => {
    await write('a @ b||');
    const nodeOf = (piece: number) => {
      const node = field().childNodes[piece] as ChildNode;
      return node.firstChild ?? node;
    };
    getSelection()?.setBaseAndExtent(nodeOf(anchor[0]), anchor[1], nodeOf(focus[0]), focus[1]);
    await expect.poll(read).toBe(place);
    await userEvent.keyboard('x');
    // The key replaces whatever lies between the bars: `a| @| b` becomes `ax|| b`.
    await expect.poll(read).toBe(place.replace(/\|.*\|/, 'x||'));
  },
);

test.each([
  ['||@', '你好||@'],
  ['@||', '@你好||'],
  ['||', '你好||'],
  ['a\n||', 'a\n你好||'],
  ['a\n||@', 'a\n你好||@'],
  ['|a@b|', '你好||'],
])('an input method writes into %j in one step', async (before, after) => {
  await write(before);
  await compose('ni');
  await compose('nihao');
  await confirm('你好');
  await expect.poll(read).toBe(after);
  // One undo must take back all three steps of the input method together.
  await userEvent.keyboard(UNDO);
  await expect.poll(read).toBe(before);
});

test.each(['||@', '@||', 'a\n||@'])(
  'after a cancelled composition in %j, the next text goes to the same place',
  async (text) => {
    await write(text);
    await compose('ni');
    await compose('');
    await userEvent.keyboard('x');
    await expect.poll(read).toBe(text.replace('||', 'x||'));
  },
);

test('the field is empty after sending, also after undo, and even if the last word was still being composed', async () => {
  await render(<Note />);
  await box.click();
  await compose('milk');
  // The button prevents the default of mousedown, so the field keeps the focus, and `eggs` can be
  // typed without another click. The unconfirmed `milk` must not come back with it.
  await page.getByRole('button', { name: 'Send' }).click();
  await expect.poll(read).toBe('||');
  await userEvent.keyboard('eggs');
  await expect.poll(read).toBe('eggs||');
  await page.getByRole('button', { name: 'Send' }).click();
  // The field was emptied by its parent, not by typing, so undo must not bring `eggs` back.
  await userEvent.keyboard(UNDO);
  await expect.poll(read).toBe('||');
});

test('an Enter that confirms a composition neither adds a line nor reaches the caller', async () => {
  const onKeyDown = vi.fn();
  await write('||', { onKeyDown });
  await compose('ni');
  // Safari sends the key only after the end of the composition.
  const lateEnter = new KeyboardEvent('keydown', { key: 'Enter', bubbles: true, cancelable: true });
  // The key is sent while `compositionend` is handled, with `isComposing` false, so only the
  // editor's own record of the composition can tell it from an ordinary Enter.
  field().addEventListener('compositionend', () => field().dispatchEvent(lateEnter));
  await confirm('你');
  expect(lateEnter.defaultPrevented).toBe(true);
  expect(onKeyDown).not.toHaveBeenCalled();
  await expect.poll(read).toBe('你||');
});

test('tokens get new titles even while a word is being composed beside them', async () => {
  const { rerender } = await render(<Note value={`${PLAN} for `} />);
  await box.click();
  await userEvent.keyboard('{End}');
  await compose('mi');
  // Only the cards change. The token must take the new title without disturbing the underlined
  // word, and the value keeps `Old name`, so `read` still sees `@`.
  await rerender(<Note cards={card('# Budget')} />);
  await compose('milk');
  await confirm('milk');
  await expect.element(box).toHaveTextContent('Budget for milk');
  await expect.poll(read).toBe('@ for milk||');
});

test('copied tokens are plain text, and become tokens again when pasted', async () => {
  await write('a |b@c| d');
  await userEvent.cut();
  await expect.poll(read).toBe('a || d');
  await userEvent.paste();
  await expect.poll(read).toBe('a b@c|| d');
  await expect.element(token).toHaveTextContent('Plan');
});

/**
 * A pasted address becomes a link with the card's present title, so it differs from PLAN and
 * `read` leaves it unshortened. An unknown task has no title, so the address itself fills the
 * brackets.
 */
const LINK = '[Plan](tavrin://board/7)';
const OTHER = 'http://localhost:1/board/12';
// `file` is the type of an added file; the other keys are the types of text on the clipboard. The
// final line break of the first address must not get into the text.
test.each([
  ['the address of a card', { 'text/plain': `${location.origin}/board/7\n` }, `a${LINK}||`],
  ['an unknown task', { 'text/plain': 'tavrin://task/5' }, 'a[tavrin://task/5](tavrin://task/5)||'],
  ['the address of another program', { 'text/plain': OTHER }, `a${OTHER}||`],
  ['formatted text', { 'text/plain': 'b\r\nc', 'text/html': '<b>b</b><br>c' }, 'ab\nc||'],
  ['a spreadsheet with its picture', { 'text/plain': '1\t2', file: 'image/png' }, 'a1\t2||'],
  ['only a picture', { file: 'image/png' }, 'a||'],
])('pasting %s', async (_what, { file, ...texts }: Record<string, string>, after) => {
  const onPaste = vi.fn();
  await write('a||', { onPaste });
  const clipboardData = new DataTransfer();
  for (const [type, text] of Object.entries(texts)) clipboardData.setData(type, text);
  if (file) clipboardData.items.add(new File(['…'], 'picture', { type: file }));
  const event = new ClipboardEvent('paste', { clipboardData, bubbles: true, cancelable: true });
  field().dispatchEvent(event);
  await expect.poll(read).toBe(after);
  // The caller isn't told of a pasted address of a card or task, since the editor turns it into a link.
  expect(onPaste).toHaveBeenCalledTimes(after.includes('](') ? 0 : 1);
});

test('a token is dragged to another place in one step', async () => {
  await write('a @ or b||');
  await userEvent.dragAndDrop(token, box, { targetPosition: { x: 3, y: 10 } });
  // The moved token ends up selected, and the spaces on both sides of its old place remain.
  // Removal and insertion form one step, so a single undo reverses them.
  await expect.poll(read).toBe('|@|a  or b');
  await userEvent.keyboard(UNDO);
  await expect.poll(read).toBe('||a @ or b');
});

test('a word that is dragged into another text stays in its own one', async () => {
  await write('a |word|');
  const source = field();
  await render(<ReferenceTextEditor aria-label="Other" value="b " />);
  const other = page.getByRole('textbox', { name: 'Other' });
  await userEvent.dragAndDrop(box.first(), other, {
    sourcePosition: { x: 20, y: 10 },
    targetPosition: { x: 200, y: 10 },
  });
  await expect.element(other).toHaveTextContent('b word');
  expect(source.value).toBe('a word');
});

test('formatted text is dropped as plain text', async () => {
  await render(<b>bold</b>);
  await write('a||');
  const bold = page.getByText('bold');
  getSelection()?.selectAllChildren(bold.element());
  await userEvent.dragAndDrop(bold, box, { targetPosition: { x: 200, y: 10 } });
  await expect.poll(read).toBe('abold||');
  expect(field().innerHTML).toBe('abold');
});

test('a click on a token selects it, or opens its card, and the field keeps the focus', async () => {
  const onBlur = vi.fn();
  const onReferenceOpen = vi.fn();
  const { rerender } = await render(<Note value={`a ${PLAN} b`} onBlur={onBlur} />);
  await token.click();
  await expect.poll(read).toBe('a |@| b');
  await userEvent.keyboard('{Home}');
  await rerender(<Note onBlur={onBlur} onReferenceOpen={onReferenceOpen} />);
  await token.click();
  expect(onReferenceOpen).toHaveBeenCalledWith({ kind: 'board', sourceId: '7' });
  // The text goes on behind the pressed token, not at the start, where Home had put the caret.
  await userEvent.keyboard('x');
  await expect.poll(read).toBe('a @x|| b');
  expect(onBlur).not.toHaveBeenCalled();
});

test('the caret returns to its place when the field gets the focus again', async () => {
  await render(<Note value="milk" autoFocus />);
  await render(<input aria-label="Other" />);
  const note = page.getByRole('textbox', { name: 'Note' });
  // Leaves the caret between `milk` and `!`, so `?` lands there only if the place survived the
  // loss of focus.
  await userEvent.keyboard('!{ArrowLeft}');
  await page.getByRole('textbox', { name: 'Other' }).click();
  (note.element() as HTMLElement).focus();
  await userEvent.keyboard('?');
  await expect.element(note).toHaveTextContent('milk?!');

  // Whoever has copied a word and presses behind the text goes on there, and does not replace the word.
  await note.dblClick({ position: { x: 8, y: 8 } });
  await page.getByRole('textbox', { name: 'Other' }).click();
  await note.click({ position: { x: 200, y: 8 } });
  await userEvent.keyboard(' tea');
  await expect.element(note).toHaveTextContent('milk?! tea');
});

// A caret stays with the text around it when a new value arrives. In the last row the keys select
// `two!` at 4 to 8 of `one two!`; the new value puts `Now ` in front, so the selection moves to 8
// to 12.
test.each([
  ['', '{End}', 'Call', 'Call|'],
  ['bread', '{End}', 'bread 2 loaves', 'bread 2 loaves|'],
  ['milk\njam', '{ArrowUp}{End}', 'milk and tea\njam', 'milk and tea|\njam'],
  ['base', ' ha', 'Front base ha tail', 'Front base ha| tail'],
  ['买', '茶', '明天买茶和米', '明天买茶|和米'],
  [
    '- tea\n- jam',
    '{ArrowUp}{End}{Enter}- ',
    '- tea\n- rice\n- \n- jam, 2',
    '- tea\n- rice\n- |\n- jam, 2',
  ],
  ['one two', '!{Shift>}{ArrowLeft>4/}{/Shift}', 'Now one two! Three', 'Now one |two!| Three'],
])('after "%s" and the keys "%s", the text "%s" comes: "%s"', async (value, keys, next, shown) => {
  const { rerender } = await render(<ReferenceTextEditor value={value} />);
  field().focus();
  field().setSelectionRange(value.length, value.length);
  await userEvent.keyboard(keys);
  await rerender(<ReferenceTextEditor value={next} />);
  const { selectionStart: start, selectionEnd: end } = field();
  // A bare caret is shown by one bar here, and a selection by two. `read` can't serve, as it needs
  // the output that Note renders.
  const selected = start < end ? `${next.slice(start, end)}|` : '';
  expect(`${next.slice(0, start)}|${selected}${next.slice(end)}`).toBe(shown);
});

test('undo and redo change only what was typed here, and keep what came from elsewhere', async () => {
  const { rerender } = await render(<ReferenceTextEditor value="Call Ann" autoFocus />);
  await userEvent.keyboard('{End} on Monday');
  await rerender(<ReferenceTextEditor value="Call Ann on Monday, 555" />);
  await userEvent.keyboard('{End} please');
  await rerender(<ReferenceTextEditor value="Now: Call Ann on Monday, 555 please" />);
  // Undo goes back word by word: ` please`, ` Monday`, ` on`. The prefix `Now: ` and the `, 555`
  // came through the prop and stay. The last text is expected twice, since a fourth undo finds
  // nothing left.
  const undone = ['Now: Call Ann on Monday, 555', 'Now: Call Ann on, 555', 'Now: Call Ann, 555'];
  for (const text of [...undone, ...undone.slice(-1)]) {
    await userEvent.keyboard(UNDO);
    expect(field().value).toBe(text);
  }
  await userEvent.keyboard(`${REDO}${REDO}${REDO}`);
  expect(field().value).toBe('Now: Call Ann on Monday, 555 please');
});

test('a long text scrolls to the line that Enter opens', async () => {
  await write('a\nb\nc\nd||', { className: 'h-12' });
  await userEvent.keyboard('{Enter}');
  const { scrollTop, clientHeight, scrollHeight } = field();
  // The precision of -1 allows a difference of less than 5 pixels.
  expect(scrollTop + clientHeight).toBeCloseTo(scrollHeight, -1);
});

test('the mouse selects tokens at both ends of the text', async () => {
  await write('@ or @||');
  const { left, right, top } = field().getBoundingClientRect();
  await mouse.press(right - 9, top + 9);
  await mouse.move(left + 9, top + 9);
  await mouse.lift(left + 9, top + 9);
  await expect.poll(read).toBe('|@ or @|');
});

test('each text that the field shows in turn keeps its own history', async () => {
  const show = (historyScope: string, value: string) => (
    <ReferenceTextEditor historyScope={historyScope} value={value} />
  );
  const { rerender } = await render(show('one', 'a'));
  await box.click();
  await userEvent.keyboard('b');
  // The editor has no `onChange` here, so the prop has to catch up with the typed text before the
  // other one is shown.
  await rerender(show('one', 'ab'));
  await rerender(show('two', 'c'));
  await userEvent.keyboard(UNDO);
  expect(field().value).toBe('c');
  await rerender(show('one', 'ab'));
  await userEvent.keyboard(UNDO);
  expect(field().value).toBe('a');
});

test('the last hundred texts can be restored', async () => {
  await write('||');
  for (let count = 0; count < 150; count++) field().insertText('x', 0);
  for (let count = 0; count < 150; count++) field().undo();
  // Of 150 undos 99 take effect: the hundred kept texts include the present one, so 150 - 99 = 51
  // letters remain.
  await expect.poll(read).toBe(`||${'x'.repeat(51)}`);
});

test('removing a reference removes all links to its target', async () => {
  await write('a @ b @ c||');
  // No link leads to card 8, so nothing changes and the answer is false. For 7 both links go at
  // once, and one undo restores them.
  expect(field().removeReference(8)).toBe(false);
  expect(field().removeReference(7)).toBe(true);
  await expect.poll(read).toBe('a || b  c');
  await userEvent.keyboard(UNDO);
  await expect.poll(read).toBe('a @ b @ c||');
});

test('a read-only text can be copied', async () => {
  await write('|a@|', { readOnly: true });
  const clipboardData = new DataTransfer();
  // A cut in a read-only field still fills the clipboard but deletes nothing.
  field().dispatchEvent(new ClipboardEvent('cut', { clipboardData, bubbles: true }));
  await userEvent.keyboard('x{Enter}{Backspace}');
  expect(clipboardData.getData('text/plain')).toBe(`a${PLAN}`);
  expect(field().value).toBe(`a${PLAN}`);
});

test('Markdown keys change the text, unless the caller takes them', async () => {
  await write('- [x] milk||', { markdownShortcuts: true });
  await userEvent.keyboard('{Enter}bread{Shift>}{Home}{/Shift}');
  await expect.poll(read).toBe('- [x] milk\n|- [ ] bread|');
  await userEvent.keyboard('{Control>}k{/Control}');
  await expect.poll(read).toBe('- [x] milk\n[- [ ] bread](|https://|)');
});
