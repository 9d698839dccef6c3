/*
 * Renders one card in a real browser and works it with mouse and keyboard as a user would. `show`
 * puts the card into a small copy of the board's list; a test then acts on it and checks what the
 * DOM shows, where the focus is and which callbacks were called. The callbacks are mostly mocks,
 * so a save or a selection counts as a call here, not as a stored change. Changes that come from
 * outside the card, such as a finished update, are played by passing new props through `change`.
 */
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import type { BoardItem } from '../../records/card/boardItem';
import { buildTaskPermalink } from '../../records/reference/tavrin-permalinks';
import { BoardItemsContext } from '../../references/BoardItemsContext';
import type { BoardCardProps } from '../cardProps';
import { createCardProps, EditableCard } from './testCard';

type Content = Partial<BoardItem> & { content: string };

// Set anew for each test, since the one about the menu's place shrinks the window to 300 by 320.
beforeEach(() => page.viewport(800, 900));

/**
 * As a data address, the picture loads without a network. An SVG that is loaded as an image needs
 * its `xmlns`, or it is not drawn.
 */
const PICTURE = `data:image/svg+xml,${encodeURIComponent('<svg xmlns="http://www.w3.org/2000/svg" width="99" height="99"/>')}`;

/** Shows a card in a list that scrolls, as on the board. */
async function show(item: Content, props: Partial<BoardCardProps> = {}) {
  const ui = (more = props) => (
    <BoardItemsContext value={[{ id: 5, type: 'text', content: 'Weekly plan' }]}>
      <div data-board-list-surface className="relative h-200">
        <div
          data-testid="list"
          data-scroll-axis="vertical"
          className="h-full w-80 overflow-y-auto pb-400"
        >
          <EditableCard {...createCardProps(item, more)} />
        </div>
      </div>
    </BoardItemsContext>
  );
  const { container, rerender } = await render(ui());
  // Looks the element up at each call. Expanding the editor moves the card through a portal out of
  // the list and back, so an element kept from before may no longer be the one on the page.
  const card = () => container.querySelector<HTMLElement>('#board-item-1') as HTMLElement;
  // Merges into the props given to `show`, not into those of an earlier `change`: after
  // `isRefreshingMetadata: true`, a change with only `metadataRefreshState` takes the former away
  // again.
  return { card, change: (more: Partial<BoardCardProps>) => rerender(ui({ ...props, ...more })) };
}

const more = () => page.getByRole('button', { name: 'More' });
/**
 * A name given as a string also matches as a part of a longer label and in any case. Where that
 * matters, the tests ask for an exact match.
 */
const entry = (name: string) => page.getByRole('menuitem', { name });

// The columns are the words for the test's name, the item, a selector that the card or something
// in it has to match, and a piece of the card's text.
test.each<[string, Content, string, string]>([
  ['a note as Markdown', { content: 'Say **no**' }, 'strong', 'Say no'],
  ['a text that consists of "#" alone', { content: '##' }, '.analytics-card-content', '##'],
  [
    'several links as written',
    { content: 'https://a.example https://b.example' },
    ':not(:has(a))',
    'https://a.example https://b.example',
  ],
  [
    'a link with the title and domain of its page',
    {
      content: 'https://a.example/p',
      metadata: {
        title: 'Rest',
        domain: 'a.example',
        description: 'pasteBoard.metadata.resolvingLink',
      },
    },
    'a[href="https://a.example/p"] .analytics-card-title',
    'Resta.example',
  ],
  [
    'the address of a page whose title is unknown',
    {
      content: 'https://a.example/p',
      metadata: { title: 'a.example', domain: 'a.example', isFetched: true },
    },
    'a[href="https://a.example/p"]',
    'a.examplehttps://a.example/p',
  ],
  [
    "a user's title also after its link was deleted",
    { content: 'Bake a cake', metadata: { title: 'Birthday', titleEdited: true } },
    '.analytics-card-content',
    'BirthdayBake a cake',
  ],
  [
    'a remark above its link',
    { content: '**See** https://a.example' },
    '.analytics-card-content + *, a',
    '**See** https://a.example',
  ],
  [
    'boxes to tick beside a link',
    { content: '**For** the cake\n- [ ] eggs\n\nhttps://a.example' },
    'input[type=checkbox]:enabled',
    'For the cake eggs https://a.example',
  ],
  [
    'a link of another program',
    { content: 'obsidian://open?x=1' },
    'a[href^="obsidian:"]',
    'obsidian://open?x=1',
  ],
  [
    'a card by its name',
    { content: 'tavrin://board/5' },
    'a[data-reference-kind=board]',
    'Weekly plan',
  ],
  [
    'a card in a sentence',
    { content: 'See [x](tavrin://board/5)' },
    '.analytics-card-content a',
    'See Weekly plan',
  ],
  [
    'a card named beside a link',
    { content: '[x](tavrin://board/5) https://a.example' },
    'a[data-reference-kind=board]',
    'Weekly plan https://a.example',
  ],
  [
    'a task by its name',
    { content: `[Buy milk](${buildTaskPermalink(7)})` },
    'a[data-reference-kind=task]',
    'Buy milk',
  ],
  [
    'an unnamed link to a task by its address',
    { content: 'tavrin://task/7' },
    'a[data-reference-kind=task][href$="=7"]',
    'tavrin://task/7',
  ],
  [
    'an address that would run a script as mere text',
    { content: 'javascript://a.example/%0aalert(1)' },
    ':not(:has([href^=javascript]))',
    'javascript://',
  ],
])('a card shows %s', async (_what, item, selector, text) => {
  const { card } = await show(item);
  // Waits until the content is there, as the next check reads the text only once.
  await expect.poll(() => card().matches(selector) || card().querySelector(selector)).toBeTruthy();
  // Looks for a part of the text, with runs of white space taken as one space, so the date in the
  // header does not matter. "Resta.example" is the title "Rest" directly followed by the domain.
  expect(card()).toHaveTextContent(text);
});

test('the menu can be used with the keyboard, and gives the focus back to its button', async () => {
  const onTogglePin = vi.fn();
  const onEscape = vi.fn();
  // Hears every key that gets as far as the window, not just Escape. That is why the mock is
  // cleared after the arrow keys, right before Escape is pressed.
  window.addEventListener('keydown', onEscape);
  await show({ content: 'A' }, { onTogglePin });
  await more().click();
  // ArrowUp in the menu just opened has to reach "Move to Workspace", and one ArrowDown from there
  // "Pin": the arrows run in a circle.
  await userEvent.keyboard('{ArrowUp}');
  await expect.element(entry('Move to Workspace')).toHaveFocus();
  await userEvent.keyboard('{ArrowDown}');
  await expect.element(entry('Pin')).toHaveFocus();
  onEscape.mockClear();
  await userEvent.keyboard('{Escape}');
  await expect.element(more()).toHaveFocus();
  await expect.element(page.getByRole('menu')).not.toBeInTheDocument();
  // The same key would also close the large view of the board.
  expect(onEscape).not.toHaveBeenCalled();

  // Works only because the focus is back on the button: the first Enter opens the menu again,
  // ArrowDown goes to "Pin", and the second Enter chooses it.
  await userEvent.keyboard('{Enter}{ArrowDown}{Enter}');
  expect(onTogglePin).toHaveBeenCalledExactlyOnceWith(1);
  await expect.element(more()).toHaveFocus();
  window.removeEventListener('keydown', onEscape);
});

test('the menu closes when the list scrolls, and stays inside the window', async () => {
  await page.viewport(300, 320);
  await show({ content: 'A' });
  await more().click();
  const { left, right, top, bottom } = page.getByRole('menu').element().getBoundingClientRect();
  // The menu keeps 8 pixels from each edge of the window: 300 - 8 = 292 and 320 - 8 = 312.
  expect([left >= 8, right <= 292, top >= 8, bottom <= 312]).toEqual([true, true, true, true]);
  page.getByTestId('list').element().scrollTop = 20;
  await expect.element(page.getByRole('menu')).not.toBeInTheDocument();
});

// The last two columns are the labels that the menu must have and those that it must not have.
test.each<[string, Content, string[], string[]]>([
  [
    'a link',
    { content: 'https://a.example' },
    ['Update link', 'Open'],
    ['Big View', 'Mini Player'],
  ],
  ['a link of another program', { content: 'notion://a' }, ['Open'], ['Update link']],
  ['a card', { content: 'tavrin://board/5' }, [], ['Update link', 'Open']],
  [
    'an image',
    { type: 'image', content: 'https://a.example/a.png' },
    ['Open', 'Big View'],
    ['Update link'],
  ],
  [
    'music behind a short link',
    { content: 'https://163cn.tv/a' },
    ['Update link'],
    ['Mini Player'],
  ],
])('the menu offers what can be done with %s', async (_what, item, offered, missing) => {
  await show(item);
  await more().click();
  for (const name of offered) {
    // Without `exact`, "Open" would also be found in any longer label that contains it.
    await expect.element(page.getByRole('menuitem', { name, exact: true })).toBeVisible();
  }
  for (const name of missing) {
    await expect.element(page.getByRole('menuitem', { name, exact: true })).not.toBeInTheDocument();
  }
});

test('the menu shows that a link was copied before it closes, and stays open if that failed', async () => {
  // The first copy fails, each later one succeeds.
  const onCopyPermalink = vi.fn().mockResolvedValueOnce(false).mockResolvedValue(true);
  await show({ content: 'A' }, { onCopyPermalink });
  await more().click();
  await entry('Copy content link').click();
  // Staying open cannot be polled for, so real time has to pass in which a menu that wrongly
  // closes would be gone. The second click then needs the entry to be there still.
  await new Promise((done) => setTimeout(done, 800));
  await entry('Copy content link').click();
  await expect.element(page.getByRole('menu')).toBeVisible();
  await expect.element(page.getByRole('menu')).not.toBeInTheDocument();
});

test('a second press starts no second update of a link, and the menu shows how the update went', async () => {
  let answer = () => {};
  // Each update stays unfinished until `answer` is called, so the second press of the double click
  // falls into the running first one.
  const onRefreshMetadata = vi.fn(() => new Promise<void>((done) => (answer = done)));
  const { change } = await show({ content: 'https://a.example' }, { onRefreshMetadata });
  await more().click();
  await entry('Update link').dblClick();
  expect(onRefreshMetadata).toHaveBeenCalledTimes(1);
  await change({ isRefreshingMetadata: true });
  await expect.element(entry('Updating…')).toHaveAttribute('aria-busy', 'true');
  answer();
  // Also drops `isRefreshingMetadata`, so the entry is no longer busy and a press on it counts as
  // a new update, the second call.
  await change({ metadataRefreshState: 'timeout' });
  await entry('Link update timed out, retry').click();
  expect(onRefreshMetadata).toHaveBeenCalledTimes(2);
});

test('a double click edits the text where it was clicked, and leaving the card saves it', async () => {
  const onSaveEdit = vi.fn();
  const { card } = await show({ content: '**One** two' }, { onSaveEdit });
  const text = card().querySelector('strong') as HTMLElement;
  // One pixel into the bold word is just before its "O". In the stored text that place lies behind
  // the two asterisks, so typing "No " has to give `**No One** two`.
  await userEvent.dblClick(text, { position: { x: 1, y: 8 } });
  const field = page.getByRole('textbox', { name: 'Content details' });
  await expect.element(field).toHaveFocus();
  await userEvent.keyboard('No ');
  // A press beside the text, but in its card, leaves the caret where it is.
  await userEvent.click(card(), { position: { x: 90, y: card().offsetHeight - 9 } });
  // The press was 9 pixels above the lower edge, within the card's padding. `hold` prevents its
  // default there, so the field keeps its focus and these words follow the first ones.
  await userEvent.keyboard('other ');
  await expect.element(field).toHaveTextContent('**No other One** two');
  expect(card()).toHaveAttribute('data-board-editing');
  expect(onSaveEdit).not.toHaveBeenCalled();
  // The list is 320 pixels wide, so this press is outside the card. It focuses nothing else, and
  // `leave` saves an editor that is not expanded.
  await userEvent.click(document.body, { position: { x: 700, y: 400 } });
  expect(onSaveEdit).toHaveBeenCalledTimes(1);
});

test('a line that is clicked far down in a text stays in sight, also while the editor grows', async () => {
  await show({ content: Array.from({ length: 40 }, (_, line) => `Line ${line}`).join('\n\n') });
  await page.getByRole('button', { name: 'Read more' }).click();
  const line = page.getByText('Line 35');
  line.element().scrollIntoView({ block: 'center' });
  const { y } = line.element().getBoundingClientRect();
  await line.dblClick();
  // Gives 0 if there is no selection, which the checks below also reject.
  const caret = () => getSelection()?.getRangeAt(0).getBoundingClientRect().y ?? 0;
  expect(Math.abs(caret() - y)).toBeLessThan(9);
  await page.getByRole('button', { name: 'Expand' }).click();
  expect(caret()).toBeGreaterThan(0);
  expect(caret()).toBeLessThan(800);
});

test('the expanded editor covers the list and keeps the caret, and Escape makes it small again', async () => {
  const onSaveEdit = vi.fn();
  const onCancelEdit = vi.fn();
  const { card } = await show(
    { content: 'One two', thoughts: [{ id: 'a', content: 'Later' }] },
    { isEditing: true, onSaveEdit, onCancelEdit },
  );
  const thought = page.getByRole('textbox', { name: 'Edit 1' });
  await thought.click();
  await userEvent.keyboard('{Home}');
  const list = page.getByTestId('list').element();
  const { height } = card().getBoundingClientRect();
  await page.getByRole('button', { name: 'Expand' }).click();
  expect(card().parentElement).toHaveAttribute('data-board-list-surface');
  expect(card().getBoundingClientRect().height).toBeGreaterThan(700);
  // The list now holds an empty box as high as the card was, so the cards below do not move up.
  expect(list.firstElementChild?.getBoundingClientRect().height).toBeCloseTo(height, 0);
  // Typed without another click, to show that focus and caret have survived the move to the other
  // parent.
  await userEvent.keyboard('Not ');
  await expect.element(thought).toHaveTextContent('Not Later');
  // The same kind of press saves a small editor. While it is expanded, `leave` calls `onKeepEdit`
  // instead.
  await userEvent.click(document.body, { position: { x: 790, y: 890 } });
  expect(onSaveEdit).not.toHaveBeenCalled();

  await thought.click();
  // The first Escape only makes the editor small. The second one, pressed in a text field,
  // cancels; the focus then goes to the card itself, which does not count as leaving it, so
  // nothing is saved.
  await userEvent.keyboard('{Escape}');
  expect(list.contains(card())).toBe(true);
  await expect.element(thought).toHaveFocus();
  await userEvent.keyboard('{Escape}');
  expect(onCancelEdit).toHaveBeenCalledTimes(1);
  expect(onSaveEdit).not.toHaveBeenCalled();
  // The text field will be removed, and Tab has to go on from the card.
  expect(card()).toHaveFocus();
});

test('the title and the source of an image can be edited', async () => {
  const onSaveEdit = vi.fn();
  const image = { type: 'image', content: 'data:image/gif;base64,R0lGODlhAQABAAAAACw=' } as const;
  await show({ ...image, sourceUrl: 'a' }, { isEditing: true, onSaveEdit });
  const title = page.getByRole('textbox', { name: 'Image title' });
  await expect.element(title).toHaveFocus();
  await title.fill('Two\nlines');
  // A title has one line: the line break that was filled in becomes a space.
  await expect.element(title).toHaveValue('Two lines');
  const source = page.getByRole('textbox', { name: 'Source link' });
  await source.click();
  await userEvent.keyboard('{End}bc');
  await expect.element(source).toHaveValue('abc');
  await userEvent.keyboard('{Control>}{Enter}{/Control}');
  expect(onSaveEdit).toHaveBeenCalledTimes(1);
});

// `press` saves on a plain Enter only in a field whose `enterKeyHint` is "done"; elsewhere it
// takes Ctrl or Meta as well.
test('Enter ends a title', async () => {
  const onSaveEdit = vi.fn();
  const link = { content: 'https://a.example', metadata: { title: 'A' } };
  await show(link, { isEditing: true, onSaveEdit });
  await page.getByRole('textbox', { name: 'Link title' }).click();
  await userEvent.keyboard('{Enter}');
  expect(onSaveEdit).toHaveBeenCalledTimes(1);
});

test('while cards are selected, a click selects a card, except on a link in it', async () => {
  const onToggleSelect = vi.fn();
  const onStartEditing = vi.fn();
  const props = { isSelectMode: true, onToggleSelect, onStartEditing };
  const { card, change } = await show({ content: 'A [b](tavrin://board/5)' }, props);
  await userEvent.dblClick(card(), { position: { x: 30, y: 12 } });
  // A double click consists of two clicks, and each toggles the card.
  expect(onToggleSelect).toHaveBeenCalledTimes(2);
  await page.getByRole('button', { name: 'Select' }).click();
  // The button toggles by itself, and `click` ignores presses on buttons. Otherwise this one press
  // would count twice.
  expect(onToggleSelect).toHaveBeenCalledTimes(3);
  await change({ isSelected: true, selectionOrder: 2 });
  await expect.element(page.getByTitle('Deselect')).toHaveTextContent('2');
  window.addEventListener('board:preview', (event) => event.preventDefault(), { once: true });
  await page.getByRole('link').click();
  expect(onToggleSelect).toHaveBeenCalledTimes(3);
  await expect.element(more()).not.toBeInTheDocument();
});

test('a click on a picture shows it large, or selects its card while cards are selected', async () => {
  const onShowImagePreview = vi.fn();
  const onToggleSelect = vi.fn();
  const image = { type: 'image', content: PICTURE, filename: 'A.png' } as const;
  const { change } = await show(image, { onShowImagePreview, onToggleSelect });
  await page.getByAltText('A.png').click();
  expect(onShowImagePreview).toHaveBeenCalledExactlyOnceWith(expect.objectContaining(image));
  await change({ isSelectMode: true });
  await page.getByAltText('A.png').click();
  // Still one preview and now one selection: a click does one or the other, not both.
  expect([onShowImagePreview, onToggleSelect].map(({ mock }) => mock.calls.length)).toEqual([1, 1]);
});

test('an image that is being added is covered only if that takes long, and a missing one is replaced by a message', async () => {
  // On a busy machine, rendering alone may take long.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  // Runs even if the test fails, so the faked clock does not reach the tests after it.
  onTestFinished(() => void vi.useRealTimers());
  const image = { type: 'image', content: PICTURE } as const;
  const { change, card } = await show({ ...image, isImagePending: true });
  expect(card().querySelector('[data-image-pending]')).toBeNull();
  vi.advanceTimersByTime(1000);
  await expect.poll(() => card().querySelector('[data-image-pending]')).not.toBeNull();
  await change({
    item: { id: 1, type: 'image', content: 'https://a.example/gone.png' },
  });
  // The message is itself a picture, whose address contains the words in encoded form, as
  // "Image%20unavailable".
  await expect
    .poll(() => card().querySelector('img')?.src)
    .toContain(encodeURIComponent('Image unavailable'));
});

test('after midnight, a card and its thoughts tell of which day they are', async () => {
  // Without a zone, this is local time. Two hours later it is 00:10 of the next day, wherever the
  // test runs.
  const written = new Date('2026-09-18T22:10:00');
  vi.useFakeTimers({ now: written, toFake: ['Date', 'setTimeout', 'clearTimeout'] });
  onTestFinished(() => void vi.useRealTimers());
  const createdAt = written.toISOString();
  const thoughts = [{ id: 'a', content: 'Later', createdAt }];
  const { card } = await show({ content: 'Call Ada', createdAt, thoughts });
  // Counts the card's own time and that of its thought: none names the day while it is today, and
  // both do after midnight.
  const countDays = () => card().textContent?.match(/Sep 18/g)?.length ?? 0;
  expect(countDays()).toBe(0);
  vi.advanceTimersByTime(2 * 3_600_000);
  await expect.poll(countDays).toBe(2);
});
