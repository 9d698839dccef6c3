/*
 * Tries out a card's thoughts in a real browser: writing, editing, ticking boxes and pictures.
 * `Card` plays the board, so a `rerender` with other thoughts stands for a change by another
 * window, and `unmount` for a card that leaves the screen. The mocks are shared, so several tests
 * clear `save` before they check its calls. Drafts outlast an unmount, which some tests rely on
 * and others avoid with a card id of their own.
 */
import { useState } from 'react';
import { expect, onTestFinished, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import type { BoardItem, BoardThought } from '../../records/card/boardItem';
import { BoardItemsContext } from '../../references/BoardItemsContext';
import { writeText } from '../../storage/storedText';
import type { SaveThought } from '../cardProps';
import { ThoughtThread } from './ThoughtThread';

const showImage = vi.fn();
const save = vi.fn<SaveThought>();
const pressElsewhere = vi.fn();

/**
 * The id is also the day of the month in `createdAt`, so it must be a single digit from 1 to 9.
 */
const thought = (id: string, content: string, more = {}): BoardThought => ({
  id,
  content,
  createdAt: `2026-09-0${id}T10:00:00.000Z`,
  ...more,
});

const SVG = '<svg xmlns="http://www.w3.org/2000/svg" width="40" height="40"/>';
const PICTURE = {
  id: 'p',
  name: 'dot.svg',
  src: `data:image/svg+xml,${SVG}`,
};

/** A card with its thoughts. New ones are added to it, as on the board. */
type CardProps = { id?: number; thoughts?: BoardThought[]; isDetail?: boolean };

/**
 * Only new thoughts are really stored here. A change to an existing one is just recorded by
 * `save`, and the card shows the old text until a test renders it with another.
 */
function Card({ id = 7, thoughts = [], ...props }: CardProps) {
  const [stored, store] = useState<BoardThought[]>([]);
  const item: BoardItem = {
    id,
    type: 'text',
    content: 'Card',
    thoughts: [...thoughts, ...stored],
  };
  // Set again in each render, so that it adds to the current `stored`. A `mockReturnValueOnce`
  // still goes first, which is how a test makes one attempt at storing fail. The id is fixed, so a
  // card can take only one new thought.
  save.mockImplementation((_item, thoughtId, content, images) => {
    if (thoughtId === null) {
      const images_ = images && [...images];
      store([...stored, { id: '9', content, images: images_, createdAt: '2026-09-09T10:00' }]);
    }
    return true;
  });
  return (
    <BoardItemsContext value={[item]}>
      <ThoughtThread item={item} onSaveThought={save} onShowImagePreview={showImage} {...props} />
      <button type="button" onClick={pressElsewhere}>
        Elsewhere
      </button>
    </BoardItemsContext>
  );
}

const button = (name: string | RegExp) => page.getByRole('button', { name, exact: true });
const field = page.getByRole('textbox', { name: 'Capture a thought…' });
const elsewhere = button('Elsewhere');
const items = () =>
  page
    .getByRole('listitem')
    .elements()
    .map(({ textContent }) => textContent);

test('an unsent thought waits with its picture until it is saved', async () => {
  const card = await render(<Card />);
  await button('Add a thought').click();
  await userEvent.keyboard('Half a **thou');
  // The rest of the word is typed after this press, so it arrives only if the button leaves the
  // focus in the field.
  await button('Add images').click();
  await userEvent.keyboard('ght**');
  const choose = page.getByLabelText('Add images').first();
  // The name and type promise a picture, but the content is none, so adding it fails. The next
  // picture succeeds and takes the message away.
  await choose.upload(new File(['x'], 'none.png', { type: 'image/png' }));
  await expect.element(page.getByRole('alert')).toHaveTextContent('Could not add image.');
  await choose.upload(new File([SVG], 'a.svg', { type: 'image/svg+xml' }));
  await expect.element(page.getByRole('img', { name: 'a.svg' })).toBeVisible();
  await expect.element(page.getByRole('alert')).not.toBeInTheDocument();
  // A press on another control does its work and leaves the form open. One on the empty page
  // closes it.
  await elsewhere.click();
  expect(pressElsewhere).toHaveBeenCalledOnce();
  await expect.element(field).toBeVisible();
  await userEvent.click(document.body);
  await expect.element(field).not.toBeInTheDocument();

  await card.unmount();
  await render(<Card />);
  await button('Add a thought').click();
  await expect.element(field).toHaveTextContent('Half a **thought**');
  // The `!` has to end up behind the restored draft, so this also checks where the caret starts.
  await userEvent.keyboard('!{Control>}{Enter}{/Control}');
  await expect.element(page.getByText('thought', { exact: true })).toBeVisible();
  await expect.element(page.getByRole('status')).toHaveTextContent('Thought saved');
  expect(save).toHaveBeenLastCalledWith(7, null, 'Half a **thought**!', [
    expect.objectContaining({ name: 'a.svg', src: expect.stringMatching(/^data:image/) }),
  ]);
  // Saving has to remove the stored draft, too, or the thought would come back after a reload.
  expect(sessionStorage).toHaveLength(0);

  await button('Add a thought').click();
  await expect.element(field).toHaveTextContent(/^$/);
});

test.each<[string, 'is sent' | 'stays', (damage: () => void) => unknown]>([
  ['the user waits', 'is sent', () => {}],
  ['its form is closed', 'is sent', () => elsewhere.click()],
  ['the user writes on', 'stays', () => userEvent.keyboard(' home')],
  ['the picture is damaged', 'stays', (damage) => damage()],
])('after Enter during the work on a picture, if %s, the thought %s', async (_case, end, act) => {
  // These end the decoding of the picture, well or badly, at the moment the test chooses. Until
  // then the thought has to wait.
  let [show, damage] = [() => {}, () => {}];
  const drawn = new Promise<void>((resolve, reject) => {
    [show, damage] = [resolve, reject];
  });
  const decode = vi.spyOn(HTMLImageElement.prototype, 'decode').mockReturnValue(drawn);
  onTestFinished(() => decode.mockRestore());
  save.mockClear();
  await render(<Card id={4} />);
  await button('Add a thought').click();
  await userEvent.keyboard('Trip');
  const canvas = new OffscreenCanvas(9, 9);
  canvas.getContext('2d');
  // The blob is a PNG by default. It also serves as the options of the `File` below, which takes
  // its `type` from it.
  const content = await canvas.convertToBlob();
  await page
    .getByLabelText('Add images')
    .first()
    .upload(new File([content], 'a.png', content));
  // Enter must come while the picture is being worked on, not before.
  await expect.poll(() => decode.mock.calls).toHaveLength(1);
  await userEvent.keyboard('{Control>}{Enter}{/Control}');
  await act(damage);
  // Does nothing if `damage` was called, as a promise is settled only once.
  show();
  if (end === 'is sent') {
    const images = [expect.objectContaining({ name: 'a.png' })];
    await expect.poll(() => save.mock.calls).toEqual([[4, null, 'Trip', images]]);
  } else {
    const shown = page.getByRole('img', { name: 'a.png' }).or(page.getByRole('alert'));
    await expect.element(shown).toBeVisible();
    // Gives a thought that is sent by mistake the time to reach `save` before the check.
    await new Promise((resolve) => setTimeout(resolve));
    expect(save).not.toHaveBeenCalled();
    // Nothing is lost by the wait: the thought can still be sent by hand. That also empties the
    // draft of card 4, with which the next case begins.
    await button('Save thought').click();
    expect(save).toHaveBeenCalledOnce();
  }
});

test('a thought that could not be stored stays in its form', async () => {
  await render(<Card />);
  await button('Add a thought').click();
  await userEvent.keyboard('Too much');
  // The draft stays with card 7, so the later tests that open this form use other ids.
  save.mockReturnValueOnce(false);
  await button('Save thought').click();
  await expect.element(field).toHaveTextContent('Too much');
});

test('a draft is still there after a reload, and a damaged one is ignored', async () => {
  // The first draft has a usable text but no list of pictures, and its text must survive. The
  // second cannot be parsed at all and counts as no draft.
  sessionStorage.setItem('board-thought-draft:1', JSON.stringify({ content: 'Before', images: 5 }));
  sessionStorage.setItem('board-thought-draft:2', '{');
  for (const [id, text] of [
    [1, 'Before'],
    [2, ''],
  ] as const) {
    const card = await render(<Card id={id} />);
    await button('Add a thought').click();
    // A plain string would match any field that contains it. The anchors ask for exactly this
    // draft.
    await expect.element(field).toHaveTextContent(new RegExp(`^${text}$`));
    await card.unmount();
  }
});

test('a pasted picture is added to a new thought, or left to the board, but a table from an office program is pasted as text', async () => {
  await render(<Card id={3} thoughts={[thought('1', 'Red')]} />);
  await button('Add a thought').click();
  // The clipboard always holds a picture and, if `text` is given, a text beside it, as after
  // copying cells of a table.
  const paste = (text: string) => {
    const clipboardData = new DataTransfer();
    clipboardData.items.add(new File([SVG], 'b.svg', { type: 'image/svg+xml' }));
    if (text) clipboardData.setData('text/plain', text);
    field
      .element()
      .dispatchEvent(
        new ClipboardEvent('paste', { clipboardData, bubbles: true, cancelable: true }),
      );
  };
  const untaken = vi.fn();
  // Hears a paste after the form had its chance. One whose default is not prevented was left to
  // the board.
  const hear = ({ defaultPrevented }: Event) => defaultPrevented || untaken();
  document.addEventListener('paste', hear);
  paste('1\t2');
  // The matcher turns the tab into a space.
  await expect.element(field).toHaveTextContent('1 2');
  paste('');
  await expect.element(page.getByRole('img', { name: 'b.svg' })).toBeVisible();
  // Only the second paste has added a picture. The first brought its text alone.
  expect(page.getByRole('img').elements()).toHaveLength(1);
  await button('Remove image b.svg').click();
  await expect.element(page.getByRole('img')).not.toBeInTheDocument();
  await expect.element(field).toHaveFocus();
  expect(untaken).not.toHaveBeenCalled();
  await userEvent.keyboard('{Control>}{Enter}{/Control}');
  // The editor of an existing thought takes no pictures, so the same paste now passes through to
  // the document.
  await page.getByText('Red').dblClick();
  paste('');
  expect(untaken).toHaveBeenCalledOnce();
  document.removeEventListener('paste', hear);
});

test('a long thread shows its latest thought, and the detail page all, as does a reload in mid-sentence', async () => {
  const thoughts = ['1', '2', '3', '4', '5'].map((id) => thought(id, id === '5' ? '##' : id));
  const card = await render(<Card thoughts={thoughts} />);
  // The card itself counts as the first, so the fifth thought is 6 of 6. Its `##` must appear as
  // written.
  expect(items()).toEqual([expect.stringMatching(/^6\/6.*##$/)]);
  await button('Show 4 earlier thoughts').click();
  expect(items()).toHaveLength(5);
  await button('Hide earlier thoughts').click();
  expect(items()).toHaveLength(1);
  await card.unmount();
  const detail = await render(<Card thoughts={thoughts} isDetail />);
  expect(items()).toHaveLength(5);
  await detail.unmount();
  // The page was reloaded while the user was writing in the first thought.
  const note = { rows: [`[data-record-id="${CSS.escape('1')}"]`] };
  // The note points to the row of the first thought, which is normally folded away. The thread has
  // to unfold, or there would be no row to return to.
  writeText('nefo-caret', JSON.stringify(note), 'session');
  await render(<Card thoughts={thoughts} />);
  expect(items()).toHaveLength(5);
  writeText('nefo-caret', null, 'session');
});

/** Cancels the editor with Escape, which gives the focus back to the thought. */
async function giveUp() {
  await userEvent.keyboard('{Escape}');
  await expect.element(button('Edit 1')).toHaveFocus();
}

const edit = () => userEvent.dblClick(page.getByText('old words'));
const EMPTY = '{Control>}a{/Control}{Backspace}';
const OLD = thought('1', 'Some old words');

// Each case gives the action that ends the editing and the exact calls of `save`. The card is
// unmounted after each of them, so a thought that was saved or cancelled before must not be saved
// again then.
test.each<[string, () => Promise<unknown>, unknown[][]]>([
  ['left', () => elsewhere.click(), [[7, '1', 'New: Some old words']]],
  ['taken from the screen', async () => {}, [[7, '1', 'New: Some old words']]],
  ['emptied, taken from the screen', () => userEvent.keyboard(EMPTY), []],
  ['cancelled', giveUp, []],
])('a changed thought is saved, unless it is cancelled: %s', async (_how, end, calls) => {
  save.mockClear();
  const card = await render(<Card thoughts={[OLD]} />);
  // Near the left edge, so that the caret lands before the first word and `New: ` is typed there.
  await userEvent.dblClick(page.getByText('Some old words'), { position: { x: 1, y: 8 } });
  await userEvent.keyboard('New: ');
  await end();
  await card.unmount();
  expect(save.mock.calls).toEqual(calls);
});

test('an editor does not overwrite what another window changes meanwhile, and keeps the text of a deleted thought', async () => {
  save.mockClear();
  const card = await render(<Card thoughts={[OLD]} />);
  await edit();
  // Nothing has changed yet, so this neither saves nor closes the editor.
  await userEvent.keyboard('{Control>}{Enter}{/Control}');
  await expect.element(field).toBeVisible();
  await card.rerender(<Card thoughts={[thought('1', 'Newer words')]} />);
  await elsewhere.click();
  await expect.element(page.getByText('Newer words')).toBeVisible();
  expect(save).not.toHaveBeenCalled();

  await card.rerender(<Card thoughts={[OLD]} />);
  await edit();
  await userEvent.keyboard('{End}!');
  // The thought is gone from the card, but its editor must stay, since it holds words that are
  // stored nowhere else.
  await card.rerender(<Card />);
  save.mockReturnValueOnce(false);
  await elsewhere.click();
  await expect.element(field).toHaveTextContent('Some old words!');

  // A text that could not be stored is still in its editor when the card is shown again, and is
  // stored when the user leaves it. Meanwhile another window or the form of the whole card may have
  // changed the thought.
  await card.unmount();
  // Three versions meet here: the editor was opened on `Some old words`, the user added `!`, and
  // the card now begins with `New: `. The field first shows the user's own text, and leaving it
  // stores both changes as `New: Some old words!`.
  await render(<Card thoughts={[thought('1', 'New: Some old words')]} />);
  await expect.element(page.getByText('Not saved yet')).toBeVisible();
  await expect.element(field).toHaveTextContent('Some old words!');
  await expect.element(field).not.toHaveFocus();
  save.mockClear();
  await field.click();
  await elsewhere.click();
  expect(save.mock.calls).toEqual([[7, '1', 'New: Some old words!']]);
  await expect.element(field).not.toBeInTheDocument();
});

test('a thought that another window deletes during a look there keeps its new words', async () => {
  const card = await render(<Card thoughts={[OLD]} />);
  await edit();
  await userEvent.keyboard('{End} and new ones');
  // Looking at another window stores the words, after which the editor has no changes of its own.
  // They must stay in the field even when the thought is then deleted.
  window.dispatchEvent(new FocusEvent('blur'));
  await card.rerender(<Card thoughts={[thought('1', 'Some old words and new ones')]} />);
  await card.rerender(<Card />);
  await expect.element(field).toHaveTextContent('Some old words and new ones');
});

test('a thought that could not be stored at first is stored as it was written last, though a preview shows it, too', async () => {
  const item: BoardItem = { id: 7, type: 'text', content: 'Card', thoughts: [thought('1', 'Tea')] };
  const store = vi.fn<SaveThought>(() => false);
  // Both threads show the same thought of the same card, so they share the text that could not be
  // stored.
  await render(
    ['preview', 'board'].map((place) => (
      <ThoughtThread key={place} item={item} onSaveThought={store} onShowImagePreview={showImage} />
    )),
  );
  await page.getByText('Tea').first().dblClick();
  for (const letter of 'abc') {
    await userEvent.keyboard(letter);
    // Storing fails after `a` and `b` and succeeds after `c`. Clearing in each round leaves only
    // the calls of the last one: a single call, so the second editor must not store the text as
    // well.
    store.mockClear().mockReturnValue(letter === 'c');
    window.dispatchEvent(new Event('blur'));
  }
  expect(store.mock.calls).toEqual([[7, '1', 'Teaabc']]);
});

test('ticking a box changes its own line only', async () => {
  // Both lines have the same words, so only the line's number can tell them apart. The `•` must
  // also stay in the stored text, although it is rendered as a list.
  await render(<Card thoughts={[thought('1', '* [ ] a\n• [ ] a')]} />);
  await page.getByRole('checkbox', { name: 'a' }).nth(1).click();
  expect(save).toHaveBeenLastCalledWith(7, '1', '* [ ] a\n• [x] a');
});

test('a click on a picture shows it large, and a double click edits its thought', async () => {
  await render(<Card thoughts={[thought('1', 'A dot', { images: [PICTURE] })]} />);
  const picture = page.getByRole('link', { name: 'Edit 1 · dot.svg' });
  await picture.dblClick();
  await expect.element(field).toBeVisible();
  await userEvent.keyboard('{Escape}');
  await picture.click();
  // A single click waits 300 ms for a second one, so nothing is shown yet. This also proves that
  // the double click before has stopped its own timer.
  expect(showImage).not.toHaveBeenCalled();
  await expect
    .poll(() => showImage.mock.lastCall?.[0])
    .toMatchObject({ id: 'thought-image:7:1:p', content: PICTURE.src });
  expect(showImage).toHaveBeenCalledOnce();
});

test('no address of a picture can run a script', async () => {
  const images = ['javascript:alert(1)', 'data:text/html,<p>', 'user/stored.png'].map((src) => ({
    src,
  }));
  const { container } = await render(<Card thoughts={[thought('1', 'A', { images })]} />);
  // A picture without an `href` is a button. The first two addresses are refused and the third is
  // no web address, which makes three, and the fourth button edits the thought.
  expect(container.querySelectorAll('[data-thought-id] button')).toHaveLength(4);
  expect(container.querySelector('a')).toBeNull();
});
