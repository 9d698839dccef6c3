/*
 * Drives the paste board in a real browser and compares the cards on the screen with the JSON in
 * `localStorage`. `beforeEach` stores Tea, Cups and Sugar as cards 1 to 3; a test that needs
 * others overwrites them before it renders `TestBoard`. Another window or device is a write
 * through `openSecondWindow`, which reaches the board as a storage event, and a full storage is a
 * `setItem` that throws. Many tests type on without a click after a disturbance, so that lost
 * focus, a moved caret or a rebuilt field shows up as missing or misplaced words.
 */
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { cdp, type Locator, page, userEvent } from 'vitest/browser';
import { type RenderResult, render } from 'vitest-browser-react';
import { drawn } from '../../../tests/page/drawn';
import { finger } from '../../../tests/page/finger';
import { lookAway } from '../../../tests/page/lookAway';
import { mouse } from '../../../tests/page/mouse';
import { openSecondWindow } from '../../../tests/page/secondWindow';
import { ARCHIVED_PARTITION_ID } from '../records/card/boardArchive';
import type { BoardItem } from '../records/card/boardItem';
import { keepPresses } from '../writing/keepPresses';
import { keepWriting } from '../writing/keepWriting';
import { TestBoard } from './TestBoard';
import type { PasteBoardProps } from './useBoard';

// Called once for the whole run and not for each board. The tests about presses on cards that
// move, and about the caret going back to a half-written text, run with both in place.
keepPresses();
keepWriting();

const TABS = 'nefo-pasteboard-tabs';
const read = (key: string) => JSON.parse(localStorage.getItem(key) ?? 'null');
const store = (key: string, value: unknown) => localStorage.setItem(key, JSON.stringify(value));
/**
 * The id also sets the age: card 3 is three minutes old, so 1, 2, 3 is the order on the screen.
 * Card 0 is as new as the moment it is made, and negative ids lie in the future, ahead of the
 * others. `more` comes last and can replace any of the fields.
 */
const card = (id: number, content: string, more: Partial<BoardItem> = {}): BoardItem => ({
  id,
  type: 'text',
  content,
  // The board shows the newest card first.
  createdAt: new Date(Date.now() - id * 60_000).toISOString(),
  ...more,
});

/** Longer than the list assumes of a card that it has not drawn yet. */
const TALL = 'Tea\n\n'.repeat(9);

/**
 * Exact, because several names contain others: "Delete" would also find "Delete selected".
 */
const button = (name: string) => page.getByRole('button', { name, exact: true });
const composer = page.getByRole('textbox', { name: /Enter to send/ });
const tab = (name: string) => page.getByRole('tab', { name });
/**
 * A press in the corner of the page, beside the cards. It ends an edit the way a user does who
 * clicks elsewhere.
 */
const pressPage = () => userEvent.click(document.body, { position: { x: 1, y: 1 } });
const cardWith = (text: string) => page.getByRole('article').filter({ hasText: text });
/**
 * One entry for each drawn card, in the order of the document. It is the first of the three words
 * that the card contains, so "Sugar bowl" counts as Sugar, and a card with none of them as
 * undefined. The length is therefore the number of drawn cards in any case.
 */
const shownTexts = () =>
  page
    .getByRole('article')
    .elements()
    .map((article) => /Tea|Cups|Sugar/.exec(article.textContent ?? '')?.[0]);
/**
 * Undefined if the card is gone from the board, whatever the type says. Tests use that to check a
 * deletion.
 */
const storedCard = (id: number): BoardItem =>
  read('nefo-pasteboard').find((item: BoardItem) => item.id === id);

/**
 * The text must fit a single drawn card, since a click on a locator with several matches fails.
 */
async function choose(text: string, entry: string) {
  await cardWith(text).getByRole('button', { name: 'More', exact: true }).click();
  await page.getByRole('menuitem', { name: entry, exact: true }).click();
}

// The board changes the address, so each test puts the old one back. The cards have to be stored
// before the render: a write from this same window sends it no storage event.
beforeEach(() => {
  const { href } = location;
  onTestFinished(() => history.replaceState(null, '', href));
  store('nefo-pasteboard', [card(1, 'Tea'), card(2, 'Cups'), card(3, 'Sugar')]);
  keepMessages();
});

/** A message disappears after five seconds. On a busy machine, a click on its button takes longer. */
function keepMessages() {
  // Taken before the spy is set. Through `window`, the replacement would call itself without end.
  const { setTimeout } = window;
  // A pause of 5000 becomes a minute. Others pass through unchanged, such as the 110 milliseconds
  // that tests wait between two presses.
  const start = (act: () => void, pause?: number, ...values: []) =>
    setTimeout(act, pause === 5000 ? 60_000 : pause, ...values);
  const timers = vi.spyOn(window, 'setTimeout').mockImplementation(start as typeof setTimeout);
  onTestFinished(() => timers.mockRestore());
}

test('a very long icon that an older version has stored is removed', async () => {
  // The title beside the icon has to survive: just the 20,000 letters may go, and an empty string
  // takes their place.
  const metadata = { title: 'Page', icon: `data:image/png;base64,${'A'.repeat(20_000)}` };
  store('nefo-pasteboard', [card(1, 'Tea', { metadata }), card(2, 'Cups')]);
  await render(<TestBoard />);
  await expect.poll(() => storedCard(1).metadata).toEqual({ title: 'Page', icon: '' });
  // The change has an old time, so that a title wins that was written on another device half a
  // minute ago.
  const { at = Infinity } = storedCard(1)._boardSync?.fields.metadata ?? {};
  // A field without a time of its own would give Infinity here and fail the check.
  expect(at).toBeLessThan(Date.now() - 30_000);
});

test('a deleted card comes back with the undo key, wherever the focus is, and goes again with redo', async () => {
  await render(<TestBoard />);
  await choose('Tea', 'Delete');
  await expect.element(page.getByText('Deleted 1 items')).toBeVisible();
  expect(shownTexts()).toEqual(['Cups', 'Sugar']);
  await userEvent.keyboard('{Control>}z{/Control}');
  await expect.element(page.getByText('Undone')).toBeVisible();
  expect(shownTexts()).toEqual(['Tea', 'Cups', 'Sugar']);
  await new Promise((resolve) => setTimeout(resolve, 110));
  await userEvent.keyboard('{Control>}{Shift>}z{/Shift}{/Control}');
  await expect.poll(shownTexts).toEqual(['Cups', 'Sugar']);

  await button('Undo').click();
  await expect.element(button('Redo')).toBeVisible();
  const write = (items: readonly object[]) =>
    openSecondWindow().localStorage.setItem('nefo-pasteboard', JSON.stringify(items));
  // Another window may write the same cards with their fields in another order.
  const reverse = (item: object) => Object.fromEntries(Object.entries(item).reverse());
  // The same cards as other JSON text. The board has to compare what the cards contain, as a
  // comparison of strings would see a change and throw the redo away.
  write(read('nefo-pasteboard').map(reverse));
  await new Promise((resolve) => setTimeout(resolve, 100));
  await expect.element(button('Redo')).toBeVisible();
  // After a real change in another window, nothing can be redone.
  write([card(3, 'Sugar')]);
  await expect.poll(shownTexts).toEqual(['Sugar']);
  // The message would also disappear by itself, but later.
  const toast = () => document.querySelector('[data-board-undo]');
  // `keepMessages` lets the message live for a minute. If it is gone within a second, the change
  // in the other window has removed it.
  await expect.poll(toast, { timeout: 1000 }).toBeNull();
});

test('whoever links to a card in the middle of a text goes on behind the link', async () => {
  await render(<TestBoard />);
  await page.getByText('Tea', { exact: true }).dblClick();
  // In the syntax of `keyboard`, `[[` types a single bracket. The four here are the two that open
  // the list of cards to link to, and "Cups" narrows that list.
  await userEvent.keyboard('{Home}[[[[Cups');
  await page.getByRole('option', { name: 'Cups' }).click();
  await userEvent.keyboard(' and {Control>}{Enter}{/Control}');
  // The link names the card by its id. The words typed after the choice stand between the link and
  // the old text, which shows that the caret was put behind the link and not at the end.
  await expect.poll(() => storedCard(1).content).toBe('[Cups](tavrin://board/2) and Tea');
});

test('whoever presses something beside a card or thought in mid-sentence goes on with its text', async () => {
  const thoughts = [{ id: 'green', content: 'Green' }];
  store('nefo-pasteboard', [card(1, 'Tea', { thoughts }), card(2, 'Cups')]);
  await render(<TestBoard />);
  for (const text of ['Tea', 'Green']) {
    await page.getByText(text, { exact: true }).dblClick();
    await userEvent.keyboard('{End} or');
    // Copying moves the press to a button of another card. The next word is typed without a click
    // in between and still has to land in the text that was open.
    await cardWith('Cups').getByRole('button', { name: 'Copy', exact: true }).click();
    await userEvent.keyboard(' mint');
    await userEvent.keyboard('{Control>}{Enter}{/Control}');
  }
  await expect
    .poll(() => storedCard(1))
    .toMatchObject({ content: 'Tea or mint', thoughts: [{ content: 'Green or mint' }] });
});

/** What a text belongs to, how it begins, and where it is stored. */
const TEXTS: [string, string, (card: BoardItem) => string | undefined][] = [
  ['card', 'Tea', ({ content }) => content],
  ['thought', 'Green', ({ thoughts }) => thoughts?.[0]?.content],
];

test.each(TEXTS)(
  'during a look at another window, the half-written text of a %s is stored and stays open',
  async (...row) => {
    const [, text, readText] = row;
    store('nefo-pasteboard', [card(1, 'Tea', { thoughts: [{ id: 'green', content: 'Green' }] })]);
    await render(<TestBoard />);
    const open = async (shown = text) => {
      await page.getByText(shown, { exact: true }).dblClick();
      // Holds on to this very element. A later check that it has left the document is then about
      // this editor, and not about one that was opened after it.
      return page.elementLocator(document.activeElement as Element);
    };
    // Presses no key that saves. What is found in storage afterwards got there because the window
    // was left.
    const type = async (keys: string, stored: string) => {
      await userEvent.keyboard(keys);
      lookAway();
      await expect.poll(() => readText(storedCard(1))).toBe(stored);
    };
    const first = await open();
    // The keys end with a space. A card is stored with it, as "Tea or ", and a thought without it,
    // as "Green or". The field itself keeps the space in both cases, or the next step would give
    // "ormint".
    await type('{End} or ', `${text} or${text === 'Tea' ? ' ' : ''}`);
    await type('mint', `${text} or mint`);
    // Goes back to the text from before the edit, even though two later states have been stored by
    // the looks at another window.
    await userEvent.keyboard('!{Escape}');
    await expect.element(first).not.toBeInTheDocument();
    expect(readText(storedCard(1))).toBe(text);

    const field = await open();
    await type('{End} or mint', `${text} or mint`);
    const stored = JSON.stringify(read('nefo-pasteboard'));
    const { localStorage } = openSecondWindow();
    // The field holds nothing that is not stored, so it takes over the text of the other window
    // while it stays open. The next key then writes at the end of the new text.
    localStorage.setItem('nefo-pasteboard', stored.replace('or mint', 'or cold mint'));
    await expect.element(field).toHaveTextContent(`${text} or cold mint`);
    await type('!', `${text} or cold mint!`);
    // An emptied field is not stored when the window is left: the last text stays until there are
    // new words or the edit is finished.
    await type('{Control>}a{/Control}{Backspace}', `${text} or cold mint!`);
    await userEvent.keyboard('White{Control>}{Enter}{/Control}');
    await expect.poll(() => readText(storedCard(1))).toBe('White');

    const last = await open('White');
    await type('{End} mint', 'White mint');
    const changed = JSON.stringify(read('nefo-pasteboard')).replace('White mint', 'Two White mint');
    localStorage.setItem('nefo-pasteboard', changed);
    await expect.element(last).toHaveTextContent('Two White mint');
    // Takes back the user's own words alone. The edit began with "White" and added " mint", the
    // other window put "Two " before it, and so "Two White" is left.
    await userEvent.keyboard('{Escape}');
    await expect.poll(() => readText(storedCard(1))).toBe('Two White');
  },
);

test.each([
  ['the field for a new tab', 'New Tag', () => page.getByPlaceholder('New tag...')],
  ['the selection of cards', 'Select Items', () => button('Select All')],
])('whoever opens %s in mid-sentence and leaves it writes on', async (_what, opener, opened) => {
  await render(<TestBoard />);
  await edit();
  await userEvent.keyboard('{End} or');
  await button(opener).click();
  await expect.element(opened()).toBeVisible();
  // Closes what was opened last. The edit of the card underneath must survive this Escape, and get
  // the caret back for the next word.
  await userEvent.keyboard('{Escape}');
  await expect.element(opened()).not.toBeInTheDocument();
  await userEvent.keyboard(' mint{Control>}{Enter}{/Control}');
  await expect.poll(() => storedCard(1).content).toBe('Tea or mint');
});

test.each([
  ['keys', () => userEvent.keyboard('{Control>}{Enter}{/Control}')],
  ['its button', () => button('Save thought').click()],
  [
    'its button during the correction of another card',
    async () => {
      // The editor of Cups has the caret by now, while the thought about Tea is still in its
      // field. The button has to send that thought, and lead the caret back to its field for the
      // next one.
      await choose('Cups', 'Edit');
      await userEvent.keyboard('!');
      await button('Save thought').click();
    },
  ],
])('behind a thought that was sent by %s, the next one can be written', async (_how, send) => {
  await render(<TestBoard />);
  // The composer had the caret before the thought was begun. The second thought must not end up
  // there.
  await page.getByRole('textbox', { name: /Enter to send/ }).click();
  await cardWith('Tea').getByRole('button', { name: 'Add a thought' }).click();
  // Nothing is clicked between the two passes, except by `send`. "Mint" arrives as a thought if
  // the field is open, empty and focused again after "Green" was sent.
  for (const thought of ['Green', 'Mint']) {
    await userEvent.keyboard(thought);
    await send();
    await expect.poll(() => storedCard(1).thoughts?.at(-1)).toMatchObject({ content: thought });
  }
});

test('a thought stays closed after its whole card was edited, and takes the caret from no other text', async () => {
  store('nefo-pasteboard', [card(1, 'Tea', { thoughts: [{ id: 'green', content: 'Green' }] })]);
  await render(<TestBoard />);
  await page.getByText('Green').dblClick();
  await choose('Tea', 'Edit');
  await userEvent.keyboard('!');
  await composer.click();
  // If the thought were opened again when the editor of its card closes, it would catch these
  // letters instead of the composer.
  await userEvent.keyboard('Milk');
  await expect.element(composer).toHaveTextContent('Milk');
  await expect.element(newThought()).not.toBeInTheDocument();
});

test('Escape takes back an edit, also if the caret was in the composer before', async () => {
  await render(<TestBoard />);
  await page.getByRole('textbox', { name: /Enter to send/ }).click();
  await page.getByText('Tea').dblClick();
  await userEvent.keyboard('{End} cup{Escape}');
  // The focus goes to the card whose edit was cancelled, and not back to the composer that had the
  // caret earlier.
  await expect.element(cardWith('Tea')).toHaveFocus();
  expect(storedCard(1).content).toBe('Tea');
});

test.each<[string, () => Promise<unknown>, string[], string?]>([
  ['corrects a thought', () => thoughtField.click(), ['Green']],
  [
    'empties a thought, goes back',
    async () => {
      await thoughtField.click();
      // A thought that is left empty is not deleted. "Green" is expected to be there at the end.
      await userEvent.keyboard('{Control>}a{/Control}{Backspace}');
      await text.click();
    },
    ['Green'],
  ],
  [
    'corrects a thought in an editor that covers the list',
    async () => {
      await thoughtField.click();
      await userEvent.keyboard('!');
      await button('Expand').click();
      await userEvent.keyboard('!{Escape}');
    },
    ['Green'],
  ],
  [
    'sends a new thought',
    async () => {
      await addThought();
      await userEvent.keyboard('Black{Control>}{Enter}{/Control}');
    },
    ['Green', 'Black'],
    // A letter would begin the next thought.
    '{Escape}',
  ],
])(
  'whoever writes in a card, then %s and presses Escape takes back nothing of the card',
  async (_next, goOn, thoughts, keys = '!{Escape}') => {
    // The large editor of the third case needs several columns, so all cases run with two.
    await showTwoColumns();
    store('nefo-pasteboard', [card(1, 'Tea', { thoughts: [{ id: 'green', content: 'Green' }] })]);
    await render(<TestBoard />);
    await edit();
    await userEvent.keyboard('{End} or mint');
    await goOn();
    // Moving on to a thought has stored the text of the card by itself. From here on, Escape has
    // nothing of it to take back.
    await expect.poll(() => storedCard(1).content).toBe('Tea or mint');
    await expect.element(text).toBeVisible();
    // Writes one more letter and cancels. That letter goes, while "or mint" stays, because it
    // belongs to a part of the edit that is already stored.
    await userEvent.keyboard(keys);
    await expect.element(text).not.toBeInTheDocument();
    expect(storedCard(1).content).toBe('Tea or mint');
    expect(storedCard(1).thoughts?.map(({ content }) => content)).toEqual(thoughts);
  },
);
/**
 * While a card is edited, its thoughts are fields as well, and this one is the first of them.
 */
const thoughtField = page.getByRole('textbox', { name: 'Edit 1' });

test('each press of the keys undoes or redoes one more change', async () => {
  await render(<TestBoard />);
  for (const text of ['Tea', 'Cups', 'Sugar']) await choose(text, 'Delete');
  const press = async (keys: string, left: number) => {
    await userEvent.keyboard(keys);
    await expect.poll(() => shownTexts().length).toBe(left);
    // A press that follows the last one too closely is ignored.
    await new Promise((resolve) => setTimeout(resolve, 110));
  };
  // The numbers are the cards left after each press: three deletions are taken back one at a time,
  // then made again one at a time. A press that did two steps would miss a number, and the poll
  // would run out.
  for (const left of [1, 2, 3]) await press('{Control>}z{/Control}', left);
  for (const left of [2, 1, 0]) await press('{Control>}{Shift>}z{/Shift}{/Control}', left);
});

test('an undone thought is in its field again, until redo brings it back', async () => {
  await render(<TestBoard />);
  const thoughts = () => storedCard(1).thoughts?.length ?? 0;
  const add = () => cardWith('Tea').getByRole('button', { name: 'Add a thought' }).click();
  await add();
  await userEvent.keyboard('Gren{Control>}{Enter}{/Control}');
  await expect.poll(thoughts).toBe(1);
  // Escape leaves the field first. Outside it, the undo key means the last change of the board,
  // which is the sent thought.
  await userEvent.keyboard('{Escape}{Control>}z{/Control}');
  await expect.poll(thoughts).toBe(0);
  // The text is back as a draft in the field it came from, spelling mistake included, so that it
  // can be corrected and sent again.
  await add();
  await expect.element(page.getByText('Gren')).toBeInTheDocument();
  await userEvent.keyboard('{Escape}{Control>}{Shift>}z{/Shift}{/Control}');
  await expect.poll(thoughts).toBe(1);
  await add();
  // Redo has turned the draft into a thought again. If the field still held it, the same words
  // could be sent twice.
  await expect.element(page.getByRole('textbox', { name: 'Capture a thought' })).toHaveValue('');
});

test('a card that was sent too early goes back into the composer, until redo sends it again', async () => {
  await render(<TestBoard />);
  await page.getByRole('textbox', { name: /^Enter to send/ }).click();
  await userEvent.keyboard('Plates{Enter}');
  const undo = '{Control>}z{/Control}';
  // Each row has the keys, the text of the focused field afterwards and the first card on the
  // board. Undo puts "Plates" back into the composer and Tea on top again, redo sends it, and the
  // last row completes the returned text and sends it as "Plates and forks".
  for (const [keys, text, first] of [
    [undo, 'Plates', 'Tea'],
    ['{Control>}{Shift>}z{/Shift}{/Control}', '', 'Plates'],
    [undo, 'Plates', 'Tea'],
    // The field has words again, so the key takes back no older change of the board.
    [undo, 'Plates', 'Tea'],
    [' and forks{Enter}', '', 'Plates and forks'],
  ] as const) {
    await userEvent.keyboard(keys);
    await expect.poll(() => document.activeElement?.textContent).toBe(text);
    await expect.element(page.getByRole('article').first()).toHaveTextContent(first);
    // A press that follows the last one too closely is ignored.
    await new Promise((resolve) => setTimeout(resolve, 110));
  }
  // The three cards from `beforeEach` and a single new one: sending, taking back and sending again
  // has left no copies.
  expect(read('nefo-pasteboard')).toHaveLength(4);
});

test.each([
  ['Delete', undefined],
  ['Archive', expect.objectContaining({ archivedAt: expect.any(String) })],
])(
  'after "%s", a card with a half-written thought is gone, and the thought is there when it comes back',
  async (entry, stored) => {
    await render(<TestBoard />);
    const add = () => cardWith('Tea').getByRole('button', { name: 'Add a thought' }).click();
    await add();
    await userEvent.keyboard('Green');
    await choose('Tea', entry);
    await expect.poll(shownTexts).toEqual(['Cups', 'Sugar']);
    // A press elsewhere usually saves what is half-written. Here it must not bring back the card
    // that was just put away: after a deletion nothing is stored for it, and after archiving it
    // stays archived.
    await userEvent.click(document.body);
    expect(storedCard(1)).toEqual(stored);
    await button('Undo').click();
    await expect.poll(shownTexts).toEqual(['Tea', 'Cups', 'Sugar']);
    // The thought may be open again by now.
    await pressPage();
    // The thought comes back with the card as a draft and not as a finished thought, so its field
    // has to be opened to see it.
    await add();
    const thought = page.getByRole('textbox', { name: 'Capture a thought' });
    await expect.element(thought).toHaveTextContent('Green');
    // A draft would still be there in the next test.
    await userEvent.keyboard('{Control>}{Enter}{/Control}');
  },
);

const confirm = (name: string) => page.getByRole('dialog').getByRole('button', { name }).click();
/**
 * The right click opens the menu of the tab. For a deletion, the box in the dialog is ticked
 * first, so that the cards go along with the tab.
 */
async function putKitchenAway(how: 'Archive' | 'Delete') {
  await tab('Kitchen').click({ button: 'right' });
  await button(how).click();
  if (how === 'Delete') await page.getByRole('checkbox').click();
  await confirm(how);
}
/**
 * The last button is what to do with the selection. It may open another dialog or menu, which the
 * caller then answers.
 */
async function selectAll(next: string) {
  await button('Select Items').click();
  await button('Select All').click();
  await button(next).click();
}
test.each<[string, () => Promise<unknown>]>([
  ['archived with its tab', () => putKitchenAway('Archive')],
  ['deleted with its tab', () => putKitchenAway('Delete')],
  ['deleted in a selection', () => selectAll('Delete selected').then(() => confirm('Delete'))],
  ['moved in a selection', () => selectAll('Move to Workspace').then(() => confirm('Garden'))],
])(
  'a card that is %s in mid-sentence is gone, and the next words begin a new card',
  async (_how, putAway) => {
    store(TABS, { tabs: ['Kitchen', 'Garden'], updatedAt: 1 });
    store('nefo-pasteboard-active-tab', 'Kitchen');
    store('nefo-pasteboard', [card(1, 'Tea', { partition: 'Kitchen' })]);
    await render(<TestBoard />);
    await edit();
    await userEvent.keyboard('{End} or');
    await putAway();
    await expect.element(page.getByRole('dialog')).not.toBeInTheDocument();
    // Typed without a click. The field of the old card is gone, so the words have to reach the
    // composer instead of getting lost.
    await userEvent.keyboard('Sugar{Enter}');
    await expect.poll(shownTexts).toEqual(['Sugar']);
    // The half-written text must exist somewhere: on the board if the card was moved or archived,
    // in the trash if it was deleted. The quotes in the search make sure that it is a whole text.
    const texts = ['nefo-pasteboard', 'nefo-trash-bin'].map((key) => localStorage.getItem(key));
    expect(texts.join()).toContain('"Tea or"');
  },
);

test('the button for a new thought means its field while that is open', async () => {
  await render(<TestBoard />);
  // Tea gets its button pressed twice, with Cups in between. The second press has to lead back to
  // the same field with "for Tea " in it, and neither open a new one nor close it.
  for (const text of ['Tea', 'Cups', 'Tea']) {
    await cardWith(text).getByRole('button', { name: 'Add a thought' }).click();
    await userEvent.keyboard(`for ${text} `);
  }
  await userEvent.keyboard('{Control>}{Enter}{/Control}');
  await expect.poll(() => storedCard(1).thoughts?.[0]?.content).toBe('for Tea for Tea');
  await page.getByRole('textbox', { name: 'Capture a thought' }).click();
  await userEvent.keyboard('{Control>}{Enter}{/Control}');
  // The draft for Cups has waited in its own field while the one for Tea was continued and sent.
  await expect.poll(() => storedCard(2).thoughts?.[0]?.content).toBe('for Cups');
});

test('the undo key changes nothing on a board that is out of sight', async () => {
  await render(
    <div style={{ paddingTop: 2000 }}>
      <TestBoard />
    </div>,
  );
  await choose('Tea', 'Delete');
  await expect.poll(() => storedCard(1)).toBeUndefined();
  for (const isInSight of [false, true]) {
    // The padding puts the board 2000 pixels down the page. At position 0 it lies below the
    // window, and the same key that does nothing there brings Tea back once the board is in sight.
    scrollTo(0, isInSight ? 2000 : 0);
    await userEvent.keyboard('{Control>}z{/Control}');
    expect(Boolean(storedCard(1))).toBe(isInSight);
  }
});

test('the undo key takes back a pin, and not the words that were written before it', async () => {
  await render(<TestBoard />);
  await cardWith('Tea').dblClick();
  await userEvent.keyboard(' and milk');
  await userEvent.click(document.body);
  await expect.poll(() => storedCard(1).content).toContain('milk');
  await choose('Cups', 'Pin');
  await expect.poll(() => storedCard(2).pinned).toBe(true);
  // No text has the focus now, so the key means the last change of the board. That is the pin,
  // although the edit of Tea is also waiting to be undone.
  await userEvent.keyboard('{Control>}z{/Control}');
  await expect.poll(() => storedCard(2).pinned).toBeFalsy();
  expect(storedCard(1).content).toContain('milk');
});

test('undo and redo go on word by word after a tap that has changed nothing', async () => {
  await render(<TestBoard />);
  await page.getByText('Tea', { exact: true }).dblClick();
  await userEvent.keyboard('{End} and fresh milk');
  const field = page.elementLocator(document.activeElement as Element);
  const { x, y } = tab('All').element().getBoundingClientRect();
  // A tap on the tab that is already chosen. It changes nothing on the screen, but it is a press
  // outside the field.
  await finger.press(x + 9, y + 9);
  await finger.lift();
  // The tap has stored the text, yet the edit goes on. The steps inside the field must survive the
  // saving, so that the next undo takes back just "milk".
  await expect.poll(() => storedCard(1).content).toBe('Tea and fresh milk');
  await expect.element(field).toHaveFocus();
  await userEvent.keyboard('{Control>}z{/Control}');
  await expect.element(field).toHaveTextContent(/^Tea and fresh$/);
  await userEvent.keyboard('{Control>}{Shift>}z{/Shift}{/Control}');
  await expect.element(field).toHaveTextContent('Tea and fresh milk');
});

test('undo and redo mean a pin, too, that was set beside an empty field', async () => {
  await render(<TestBoard />);
  await page.getByRole('textbox', { name: /^Enter to send/ }).click();
  await choose('Cups', 'Pin');
  // The composer has the caret but no words, so the keys find nothing to take back there and pass
  // on to the board. The pin goes, comes back and goes again.
  for (const [keys, isPinned] of [
    ['{Control>}z{/Control}', false],
    ['{Control>}{Shift>}z{/Shift}{/Control}', true],
    ['{Control>}z{/Control}', false],
  ] as const) {
    await new Promise((resolve) => setTimeout(resolve, 110));
    await userEvent.keyboard(keys);
    await expect.poll(() => Boolean(storedCard(2).pinned)).toBe(isPinned);
  }
});

test('the undo key takes a new card to the trash, but no words that were written before it or elsewhere', async () => {
  await render(<TestBoard />);
  await cardWith('Tea').dblClick();
  await userEvent.keyboard(' and milk');
  // Looks through the whole stored board, because a new card has an id that the test does not
  // know.
  const isThere = (text: string) => JSON.stringify(read('nefo-pasteboard')).includes(text);
  const add = async (text: string) => {
    await page.getByRole('textbox', { name: /^Enter to send/ }).fill(text);
    await userEvent.keyboard('{Enter}');
    await userEvent.click(document.body);
    await expect.poll(() => isThere(text)).toBe(true);
  };
  const changeElsewhere = (change: Partial<BoardItem>) => {
    // A new card is stored at the front, so the first one is the card that `add` has just made.
    const [added, ...others] = read('nefo-pasteboard');
    const changed = JSON.stringify([{ ...added, ...change }, ...others]);
    openSecondWindow().localStorage.setItem('nefo-pasteboard', changed);
  };

  await add('Plates');
  // The title of a link comes later.
  changeElsewhere({ metadata: { title: 'A page' } });
  // Details of a link that arrive later do not count as a change by somebody. The card can still
  // be undone, and it goes to the trash instead of vanishing.
  await userEvent.keyboard('{Control>}z{/Control}');
  await expect.element(page.getByText('Undone')).toBeVisible();
  expect(isThere('Plates')).toBe(false);
  expect(read('nefo-trash-bin')).toMatchObject([{ content: { content: 'Plates' } }]);

  await add('Forks');
  changeElsewhere({ content: 'Forks and knives' });
  // This time the words themselves were changed elsewhere. Undo would destroy them, so it gives a
  // message and leaves the card where it is. The edit of Tea, which is older, must not be taken
  // back in its place.
  await userEvent.keyboard('{Control>}z{/Control}');
  await expect.element(page.getByText('Changed again since')).toBeVisible();
  expect(isThere('Forks and knives')).toBe(true);
  expect(storedCard(1).content).toContain('milk');
});

test('the undo key leaves older words alone while a pasted picture is prepared', async () => {
  await render(<TestBoard />);
  await cardWith('Tea').dblClick();
  await userEvent.keyboard(' and milk');
  await userEvent.click(document.body);
  const clipboardData = new DataTransfer();
  clipboardData.items.add(new File(['x'], 'cup.png', { type: 'image/png' }));
  // The board listens for this on the window, since no field is focused. The undo key follows at
  // once, before the picture has become a card, and must not fall through to the last older
  // change.
  window.dispatchEvent(new ClipboardEvent('paste', { clipboardData, cancelable: true }));
  await userEvent.keyboard('{Control>}z{/Control}');
  expect(storedCard(1).content).toContain('milk');
});

test('the button in a message undoes what the message names, even with a double click and while another card is edited', async () => {
  await render(<TestBoard />);
  await choose('Tea', 'Delete');
  await cardWith('Cups').getByText('Cups').dblClick();
  await userEvent.keyboard(' and plates');

  // Storage refuses while the button is pressed. The message has to stay with its Undo button, so
  // that the user can try again once there is room.
  const full = vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
    throw new Error('full');
  });
  onTestFinished(() => full.mockRestore());
  await button('Undo').click();
  full.mockRestore();
  await expect.element(page.getByText('Deleted 1 items')).toBeVisible();
  // Measured before the press, because the message changes afterwards. The second press of the
  // double click will fall on this same point.
  const { x, y, width, height } = button('Undo').element().getBoundingClientRect();
  const middle = [x + width / 2, y + height / 2] as const;
  await button('Undo').click();
  const redo = button('Redo').element();
  // Redo now lies exactly where Undo was. Without this check, the next press could miss the
  // button, and the test would pass for the wrong reason.
  await expect.poll(() => document.elementFromPoint(...middle)).toBe(redo);
  // Count 2 marks it as the second press of a double click. Redo has to ignore it, or Tea would be
  // deleted again at once.
  await mouse.press(...middle, 2);
  await mouse.lift(...middle, 2);
  await expect.poll(shownTexts).toEqual(['Tea', 'Cups', 'Sugar']);

  // The edit of Cups has been open all the time. Neither the failed undo nor the one that worked
  // has closed it or taken its words.
  await userEvent.keyboard('{Control>}{Enter}{/Control}');
  await expect.poll(() => storedCard(2).content).toBe('Cups and plates');
});

test.each(TEXTS)(
  'whoever writes on in a saved %s sees at once what the message undoes and redoes',
  async (...row) => {
    const [, word, readText] = row;
    store('nefo-pasteboard', [card(1, 'Tea', { thoughts: [{ id: 'green', content: 'Green' }] })]);
    await render(<TestBoard />);
    await page.getByText(word, { exact: true }).dblClick();
    await userEvent.keyboard('{End} and mint{Control>}{Enter}{/Control}');
    await page.getByText(`${word} and mint`).dblClick();
    await userEvent.keyboard('{End} at ');
    const field = page.elementLocator(document.activeElement as Element);
    await button('Undo').click();
    // Undo takes " and mint" out of the open field, because that was saved before, and leaves the
    // unsaved " at ". What is stored is the old word alone.
    await expect.element(field).toHaveTextContent(`${word} at`);
    expect(readText(storedCard(1))).toBe(word);
    await userEvent.keyboard('five');
    // Redo puts the saved words back in their place, in front of what was written since: "at five"
    // stays at the end. Storage gets the saved part, and the rest when the edit is finished.
    await button('Redo').click();
    await expect.element(field).toHaveTextContent(`${word} and mint at five`);
    expect(readText(storedCard(1))).toBe(`${word} and mint`);
    await userEvent.keyboard('!{Control>}{Enter}{/Control}');
    await expect.poll(() => readText(storedCard(1))).toBe(`${word} and mint at five!`);
  },
);

test.each(TEXTS)(
  'what another window writes in a %s while a word is being composed there is kept',
  async (...row) => {
    const [, word, readText] = row;
    store('nefo-pasteboard', [card(1, 'Tea', { thoughts: [{ id: 'green', content: 'Green' }] })]);
    await render(<TestBoard />);
    await page.getByText(word, { exact: true }).dblClick();
    await userEvent.keyboard('{End} and ');
    const composed = { text: 'ni', selectionStart: 2, selectionEnd: 2 };
    // Starts a composition as an input method does: "ni" stands in the field, but is not final
    // yet.
    await cdp().send('Input.imeSetComposition', composed);
    // Replaces the first place where the word occurs, so "Tea" becomes "Cold Tea" in storage while
    // the field is still being composed in.
    const changed = JSON.stringify(read('nefo-pasteboard')).replace(word, `Cold ${word}`);
    openSecondWindow().localStorage.setItem('nefo-pasteboard', changed);
    await new Promise((resolve) => setTimeout(resolve, 100));
    // Ends the composition: "milk" takes the place of "ni". After that, the field has to contain
    // both the word from the other window and the composed one.
    await cdp().send('Input.insertText', { text: 'milk' });
    await userEvent.keyboard('!');
    const field = page.elementLocator(document.activeElement as Element);
    await expect.element(field).toHaveTextContent(`Cold ${word} and milk!`);
    // Right after an input method has finished, Enter may still belong to it.
    await new Promise((resolve) => setTimeout(resolve, 100));
    await userEvent.keyboard('!{Control>}{Enter}{/Control}');
    await expect.poll(() => readText(storedCard(1))).toBe(`Cold ${word} and milk!!`);
  },
);

test('a space after Escape opens a half-written new thought again, and is written there', async () => {
  await render(<TestBoard />);
  await addButton('Tea').click();
  await userEvent.keyboard('Green{Escape}');
  await expect.element(addButton('Tea')).toHaveFocus();
  // On a focused button, the space key is a press. It opens the field again and has to be written
  // there as well, or the thought would read "Greenor mint".
  await userEvent.keyboard(' or mint{Control>}{Enter}{/Control}');
  await expect.poll(() => storedCard(1).thoughts?.[0]?.content).toBe('Green or mint');
});

test('one goes on writing a new thought after a press on the button in a message', async () => {
  await render(<TestBoard />);
  await choose('Tea', 'Delete');
  await cardWith('Cups').getByRole('button', { name: 'Add a thought' }).click();
  await userEvent.keyboard('Blue');
  await button('Undo').click();
  // Undo brings Tea back and moves Cups down the list. The draft about Cups must keep its field
  // and its caret meanwhile.
  await userEvent.keyboard(' ones{Control>}{Enter}{/Control}');
  await expect.poll(() => storedCard(2).thoughts?.[0]?.content).toBe('Blue ones');
});

test.each([
  ['an open text', () => page.getByText('Tea', { exact: true }).dblClick(), ''],
  ['a new thought', () => addButton('Tea').click(), '{Control>}{Enter}{/Control}'],
])(
  'whoever takes back too much with the button in a message, such as %s, gets it back there',
  async (_what, open, end) => {
    await render(<TestBoard />);
    await open();
    await userEvent.keyboard(`Green ${end}`);
    await choose('Cups', 'Delete');
    // Searches the whole card, because the words are in its text in one case and in a thought in
    // the other.
    const hasWords = () => JSON.stringify(storedCard(1)).includes('Green');
    expect(hasWords()).toBe(true);
    await button('Undo').click();
    await expect.poll(shownTexts).toEqual(['Tea', 'Cups', 'Sugar']);
    // One step too many: after the deletion of Cups, this press takes back the words in Tea. Redo
    // has to begin with this last step and return them.
    await button('Undo').click();
    await expect.poll(hasWords).toBe(false);
    await button('Redo').click();
    await expect.poll(hasWords).toBe(true);
  },
);

test.each([0, 1])(
  'a change that another window has changed again is not undone, the user is told so, and %i others can still be redone',
  async (count) => {
    await render(<TestBoard />);
    await cardWith('Tea').getByText('Tea').dblClick();
    await userEvent.keyboard('{End} cup{Control>}{Enter}{/Control}');
    await expect.poll(() => storedCard(1).content).toBe('Tea cup');
    // The other window continues the text that this one has just saved. Undoing the own edit would
    // now destroy words that this window did not write.
    const later = read('nefo-pasteboard').map((item: BoardItem) =>
      item.id === 1 ? { ...item, content: 'Tea cup and plate' } : item,
    );
    openSecondWindow().localStorage.setItem('nefo-pasteboard', JSON.stringify(later));
    // Leaves one change that can be redone. The refused undo below must neither remove it nor add
    // itself to it, so the number of Redo buttons stays at `count`.
    if (count) {
      await choose('Cups', 'Delete');
      await button('Undo').click();
      await expect.element(button('Redo')).toBeVisible();
    }
    await button('Undo').click();
    await expect.element(page.getByText('Changed again since')).toBeVisible();
    expect(storedCard(1).content).toBe('Tea cup and plate');
    await expect.poll(() => button('Redo').elements()).toHaveLength(count);
  },
);

test.each<[string, () => Promise<unknown>, string]>([
  ['makes a tab for a card', () => choose('Tea', 'Move to Workspace'), 'Create'],
  [
    'renames a tab',
    async () => {
      await tab('Kitchen').click({ button: 'right' });
      await button('Rename').click();
    },
    'Confirm',
  ],
])('whoever %s in mid-sentence writes on', async (_what, open, confirm) => {
  // A bare list of names works as well as the form with `tabs` and `updatedAt` that other tests
  // store.
  store('nefo-pasteboard-tabs', ['Kitchen']);
  await render(<TestBoard />);
  await page.getByRole('textbox', { name: /Enter to send/ }).click();
  await userEvent.keyboard('Half');
  await open();
  await expect.element(page.getByRole('dialog').getByRole('textbox')).toHaveFocus();
  await userEvent.keyboard('Garden');
  await button(confirm).click();
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument();
  // The dialog had its own field with the focus. Once it has closed, the words have to go on in
  // the composer, behind "Half".
  await userEvent.keyboard(' a sentence{Enter}');
  await expect.element(cardWith('Half a sentence')).toBeVisible();
});

test('cards are sorted into tabs, which can be renamed, archived and brought back', async () => {
  await render(<TestBoard />);
  await choose('Tea', 'Move to Workspace');
  // There is no tab to choose yet.
  await expect.element(page.getByPlaceholder('New partition name...')).toHaveFocus();
  await userEvent.keyboard('Kitchen');
  await button('Create').click();
  await tab('Kitchen').click();
  await expect.poll(shownTexts).toEqual(['Tea']);

  // A double click on a tab opens the same dialog as "Rename" in its menu.
  await tab('Kitchen').dblClick();
  await page.getByRole('dialog').getByRole('textbox').fill('Garden');
  await button('Confirm').click();
  await expect.element(tab('Garden')).toHaveAttribute('aria-selected', 'true');
  // Cards refer to their tab by its name. A rename therefore has to change the cards along with
  // the list of tabs, or they would belong to a tab that no longer exists.
  expect(storedCard(1).partition).toBe('Garden');

  await tab('Garden').click({ button: 'right' });
  await button('Archive').click();
  await page.getByRole('dialog').getByRole('button', { name: 'Archive' }).click();
  await expect.poll(shownTexts).toEqual(['Cups', 'Sugar']);
  await button('History').click();
  await expect.poll(shownTexts).toEqual(['Tea']);
  // The card was archived with its tab, so bringing back the card has to bring back the tab, too.
  // "History" is then pressed again to leave the archive.
  await choose('Tea', 'Move back to Board');
  await button('History').click();
  await expect.element(tab('Garden')).toBeVisible();
  expect(shownTexts()).toEqual(['Tea', 'Cups', 'Sugar']);
});

async function moveCups() {
  await choose('Cups', 'Move to Workspace');
  await page.getByPlaceholder('New partition name...').fill('Kitchen');
  await userEvent.keyboard('{Enter}');
  // The dialog and the menu must be gone before the tab is pressed, as they could still take the
  // click.
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument();
  await expect.element(page.getByRole('menu')).not.toBeInTheDocument();
  await tab('Kitchen').click();
}
async function writeSugar() {
  await button('New Tag').click();
  // Confirming the name leads the caret into the composer, so "Sugar" becomes a card in the new
  // tab without another click.
  await userEvent.keyboard('Kitchen{Enter}Sugar{Enter}');
}

test.each([
  ['moved to an archived tab', 'nefo-pasteboard-archived-tabs', moveCups, ['Cups']],
  ['written in an archived tab', 'nefo-pasteboard-archived-tabs', writeSugar, ['Sugar', 'Tea']],
  ['written in a tab whose cards were archived', TABS, writeSugar, ['Sugar']],
])('a card can be %s, which comes back', async (_how, list, use, shown) => {
  // `list` decides whether Kitchen begins as an archived tab or as an ordinary one; Tea is
  // archived in it each time. Making an archived tab anew brings Tea back as well, moving a card
  // there does not, and in an ordinary tab Tea stays archived.
  store(list, { tabs: ['Kitchen'], updatedAt: 1 });
  const tea = card(1, 'Tea', { partition: 'Kitchen', archivedAt: '2026-09-18T08:00:00.000Z' });
  store('nefo-pasteboard', [tea, card(2, 'Cups')]);
  await render(<TestBoard />);
  await use();
  await expect.element(tab('Kitchen')).toHaveAttribute('aria-selected', 'true');
  await expect.poll(shownTexts).toEqual(shown);
});

test('a tab that another window renames takes its cards along and leaves no old one behind', async () => {
  store(TABS, { tabs: ['Kitchen'], updatedAt: 1 });
  store('nefo-pasteboard', [card(1, 'Tea', { partition: 'Kitchen' })]);
  store('nefo-pasteboard-active-tab', 'Kitchen');
  // However slow this machine is, the parts of the change arrive quickly after each other.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  await render(<TestBoard />);
  await expect.element(tab('Kitchen')).toBeVisible();
  const other = openSecondWindow();
  const write = (key: string, value: unknown) =>
    other.localStorage.setItem(key, JSON.stringify(value));
  // The change arrives in three parts: the tabs, then the cards, then the chosen tab. For a while,
  // Tea still names Kitchen although no such tab is left. The board must not make the old tab
  // again for its sake.
  write(TABS, { tabs: ['Garden'], updatedAt: 2 });
  await expect.element(tab('Garden')).toBeVisible();
  await vi.advanceTimersByTimeAsync(50);
  write('nefo-pasteboard', [card(1, 'Tea', { partition: 'Garden' })]);
  await drawn();
  await vi.advanceTimersByTimeAsync(50);
  write('nefo-pasteboard-active-tab', 'Garden');
  await expect.element(tab('Garden')).toHaveAttribute('aria-selected', 'true');
  // Leaves time for anything the board does with a delay. If it were to repair the list of tabs
  // too eagerly, Kitchen would be back by now.
  await vi.advanceTimersByTimeAsync(300);
  expect(read(TABS).tabs).toEqual(['Garden']);
  await expect.element(tab('Garden')).toHaveAttribute('aria-selected', 'true');
});

test('the last name that is confirmed for a tab counts, whatever another window did with the tab meanwhile', async () => {
  store(TABS, { tabs: ['Kitchen'], updatedAt: 1 });
  store('nefo-pasteboard', [card(1, 'Tea', { partition: 'Kitchen' })]);
  await render(<TestBoard />);
  const other = openSecondWindow();
  const write = (key: string, value: unknown) =>
    other.localStorage.setItem(key, JSON.stringify(value));
  const name = page.getByRole('dialog').getByRole('textbox');

  await tab('Kitchen').dblClick();
  await name.fill('Pantry');
  // While the dialog is open, another window renames the same tab to Garden. The dialog was opened
  // for Kitchen and has to follow the tab, so that Pantry replaces Garden instead of standing
  // beside it.
  write(TABS, { tabs: ['Garden'], updatedAt: 2 });
  write('nefo-pasteboard', [card(1, 'Tea', { partition: 'Garden' })]);
  await expect.element(tab('Garden')).toBeVisible();
  await userEvent.keyboard('{Enter}');
  await expect.element(tab('Pantry')).toBeVisible();
  expect(read(TABS).tabs).toEqual(['Pantry']);
  expect(storedCard(1).partition).toBe('Pantry');

  await tab('Pantry').dblClick();
  await name.fill('Cellar');
  // This window has just stored its own list, so the other one needs a later time for its list to
  // count as the newer.
  write(TABS, { tabs: [], updatedAt: Date.now() + 1000 });
  write('nefo-pasteboard', [card(1, 'Tea')]);
  await expect.element(tab('Pantry')).not.toBeInTheDocument();
  await userEvent.keyboard('{Enter}');
  await expect.element(page.getByText('This tag was renamed or deleted elsewhere')).toBeVisible();
  // The tab to rename is gone. The dialog stays open with the name in it, so what was typed is not
  // lost.
  await expect.element(name).toHaveValue('Cellar');
});

test('an edit keeps what another window changed meanwhile', async () => {
  await render(<TestBoard />);
  await cardWith('Tea').getByText('Tea').dblClick();
  await text.fill('Green tea');
  const stored = read('nefo-pasteboard');
  // Pins the card elsewhere while its new text is still unsaved here. Saving must write the text
  // alone: storing the whole card as it was when the edit began would remove the pin.
  openSecondWindow().localStorage.setItem(
    'nefo-pasteboard',
    JSON.stringify(
      stored.map((item: BoardItem) => (item.id === 1 ? { ...item, pinned: true } : item)),
    ),
  );
  await userEvent.keyboard('{Control>}{Enter}{/Control}');
  await expect.element(page.getByText('Changes saved')).toBeVisible();
  expect(storedCard(1)).toMatchObject({ content: 'Green tea', pinned: true });
  // The same holds for undo. It takes back the text that this window has changed, and the pin of
  // the other window stays.
  await button('Undo').click();
  await expect.poll(() => storedCard(1)).toMatchObject({ content: 'Tea', pinned: true });
});

test('whoever selects a new thought may let go of the mouse beside its field', async () => {
  await render(<TestBoard />);
  await addToTea();
  await userEvent.keyboard('Ask Ann');
  const { left, top, right } = newThought().element().getBoundingClientRect();
  // Presses inside the field near its right end, drags to the left beyond its border and lets go
  // outside. That selects the text, and letting go there must not count as a press beside the
  // field, which would close it.
  await mouse.press(right - 60, top + 12);
  await mouse.move(left - 30, top + 12);
  await mouse.lift(left - 30, top + 12);
  await userEvent.keyboard('Call');
  // Just "Call" is left if the whole text was selected and the field was still open: the new word
  // has replaced "Ask Ann".
  await expect.element(newThought()).toHaveTextContent(/^Call$/);
  // Else, it would wait there for the next test.
  await userEvent.keyboard('{Control>}{Enter}{/Control}');
});

const newThought = () => page.getByRole('textbox', { name: 'Capture a thought…' });
/**
 * Presses near the beginning of the text. In one test the text also contains an address, which a
 * press in the middle could hit.
 */
const editTea = () =>
  cardWith('Tea')
    .getByText('Tea')
    .dblClick({ position: { x: 9, y: 9 } });
const openMenu = () => cardWith('Cups').getByRole('button', { name: 'More' }).click();
const addButton = (text: string) => cardWith(text).getByRole('button', { name: 'Add a thought' });
const addToTea = () => addButton('Tea').click();

// Each row gives what is pressed, the text of the field that should be open afterwards, and what
// is opened before. An empty text means the field for a new thought, and undefined means no field
// at all.
test.each<[string, string | undefined, () => Locator, (() => Promise<void>)?]>([
  ['a card below a form', 'Cups', () => cardWith('Cups').getByText('Cups'), editTea],
  ['a card below a new thought', 'Cups', () => cardWith('Cups').getByText('Cups'), addToTea],
  ['a thought below a form', 'Mint', () => cardWith('Cups').getByText('Mint'), editTea],
  ['the picture of a thought', 'Mint', () => page.getByRole('link', { name: /leaf/ }), editTea],
  ['the button for a first thought', '', () => addButton('Tea')],
  ['the button for a further thought', '', () => addButton('Cups')],
  ['an entry of a menu', undefined, () => page.getByRole('menuitem', { name: 'Pin' }), openMenu],
])(
  'a double click belongs to what its first press fell on, even if that moves: %s',
  async (_name, written, target, prepare) => {
    const leaf = '<svg xmlns="http://www.w3.org/2000/svg" width="20" height="20" />';
    const images = [
      { id: 'b', src: `data:image/svg+xml,${encodeURIComponent(leaf)}`, name: 'leaf' },
    ];
    const createdAt = '2026-09-01T08:00:00.000Z';
    const thoughts = [{ id: 'a', content: 'Mint', images, createdAt }];
    const tea = card(1, 'Leaf Tea https://a.example/p');
    store('nefo-pasteboard', [tea, card(2, 'Cups', { thoughts })]);
    await render(<TestBoard />);
    // Opens something above or over the target. The first press closes it again, so the cards may
    // move before the second press comes.
    await prepare?.();
    target().element().scrollIntoView({ block: 'nearest' });
    // Measured once for both presses. A real mouse does not move along with the page either, so
    // the second press can fall on something else than the first.
    const { x, y } = target().element().getBoundingClientRect();
    for (const clickCount of [1, 2]) {
      await mouse.press(x + 5, y + 12, clickCount);
      await mouse.lift(x + 5, y + 12, clickCount);
    }
    const field = () => document.activeElement?.closest('[role=textbox]');
    // For the menu entry, no field may open: the menu closes with the first press, and the second
    // must not start an edit of whatever lies below it.
    await expect.poll(() => field()?.textContent).toBe(written);
  },
);

test('the user can go on writing in a thought that another window deletes', async () => {
  const thoughts = [{ id: 'a', content: 'Milk', createdAt: '2026-09-01T08:00:00.000Z' }];
  store('nefo-pasteboard', [card(1, 'Tea', { thoughts })]);
  await render(<TestBoard />);
  await cardWith('Tea').getByText('Tea').dblClick();
  const thought = page.getByRole('textbox', { name: 'Edit 1' });
  await thought.click();
  await userEvent.keyboard('{End} and');
  // Starts to listen before the write, as the event could otherwise pass unnoticed.
  const news = new Promise((resolve) =>
    window.addEventListener('storage', resolve, { once: true }),
  );
  openSecondWindow().localStorage.setItem(
    'nefo-pasteboard',
    JSON.stringify([{ ...storedCard(1), thoughts: [] }]),
  );
  await news;
  await userEvent.keyboard(' sugar');
  await expect.element(thought).toHaveTextContent('Milk and sugar');
  await pressPage();
  // The other window has removed the thought, but it was being changed here. The unfinished words
  // win, and the thought is stored again with them.
  await expect.poll(() => storedCard(1).thoughts?.[0]?.content).toBe('Milk and sugar');
});

test('a thought that is added while its card is edited can be changed at once', async () => {
  await render(<TestBoard />);
  await cardWith('Tea').getByText('Tea').dblClick();
  await button('Add a thought').first().click();
  await userEvent.keyboard('Milk{Control>}{Enter}{/Control}');
  // The thought did not exist when the editor of the card was opened. The editor has to show it as
  // a field right away, and save changes to it with the rest.
  const thought = page.getByRole('textbox', { name: 'Edit 1' });
  await thought.click();
  await userEvent.keyboard('{End} and sugar');
  await pressPage();
  await expect.poll(() => storedCard(1).thoughts?.[0]?.content).toBe('Milk and sugar');
});

test('who leaves a new thought and its edited card with one press has saved the card', async () => {
  await render(<TestBoard />);
  await edit();
  await text.fill('Green tea');
  await button('Add a thought').first().click();
  await userEvent.keyboard('Milk');
  // Two things are open at once: the new thought with "Milk" and the edited text of its card. A
  // press that closes the thought must not stop there, or the text would not be stored.
  await cardWith('Sugar').getByText('Sugar').click();
  await expect.poll(() => storedCard(1).content).toBe('Green tea');
});

test('an edited card is still saved by a press beside it after a thought was added to it', async () => {
  await render(<TestBoard />);
  await edit();
  await text.fill('Green tea');
  await button('Add a thought').first().click();
  await userEvent.keyboard('Milk');
  // Storing the thought changes the card while its text is still being edited. The editor has to
  // go on after that, and the next press beside it has to store "Green tea".
  await button('Save thought').click();
  await expect.poll(() => storedCard(1).thoughts).toHaveLength(1);
  await cardWith('Sugar').getByText('Sugar').click();
  await expect.poll(() => storedCard(1).content).toBe('Green tea');
});

// The entries wrap `edit` and `addThought` in functions because this table is built while the
// module loads, before those constants further down have a value.
test.each<[string, () => Promise<unknown>, Partial<BoardItem>]>([
  ['moves', () => edit(), { partition: 'Home' }],
  ['archives', () => edit(), { archivedAt: '2026-09-18T08:00:00.000Z' }],
  ['moves', () => addThought(), { partition: 'Home' }],
  ['archives', () => addThought(), { archivedAt: '2026-09-18T08:00:00.000Z' }],
  ['changes so that a search no longer finds it', () => findAndAddThought(), { content: 'Cocoa' }],
])('one goes on writing in a card that another device %s', async (_what, open, change) => {
  store(TABS, { tabs: ['Kitchen', 'Home'], updatedAt: 1 });
  store('nefo-pasteboard', [card(1, 'Tea', { partition: 'Kitchen' }), card(2, 'Cups')]);
  store('nefo-pasteboard-active-tab', 'Kitchen');
  await render(<TestBoard />);
  await open();
  // The word is cut in two: "mi" is written before the change arrives, "lk" after it. If the field
  // lost its focus or were built anew in between, "milk" would not come out.
  await userEvent.keyboard('{End} and mi');
  await storeElsewhere([{ ...storedCard(1), ...change }, storedCard(2)]);
  await userEvent.keyboard('lk{Control>}{Enter}{/Control}');
  await expect.poll(() => JSON.stringify(storedCard(1))).toContain('and milk');
  // What the other device has changed is kept along with the new words.
  expect(storedCard(1)).toMatchObject(change);
  // Once the writing is finished, the card no longer belongs to this view and goes. Until then it
  // had to stay in spite of that.
  await expect.element(cardWith('Tea')).not.toBeInTheDocument();
});

test.each<[string, string, () => Promise<unknown>]>([
  ['card', '__ALL__', () => edit()],
  ['card', 'Kitchen', () => edit()],
  ['thought', '__ALL__', () => addThought()],
  ['thought', 'Kitchen', () => addThought()],
  ['new card', 'Kitchen', () => page.getByRole('textbox', { name: /Enter to send/ }).click()],
])(
  'one goes on writing in a %s, in the tab %s, while another window archives the tab of the card',
  async (_what, shown, open) => {
    store(TABS, { tabs: ['Kitchen'], updatedAt: 1 });
    store('nefo-pasteboard', [card(1, 'Tea', { partition: 'Kitchen' }), card(2, 'Cups')]);
    store('nefo-pasteboard-active-tab', shown);
    await render(<TestBoard />);
    await open();
    await userEvent.keyboard('{End} and mi');
    // Three writes make up the archiving: the tab leaves the list, enters the list of archived
    // ones, and its card gets a date.
    const other = openSecondWindow().localStorage;
    const archived = { ...storedCard(1), archivedAt: new Date().toISOString() };
    other.setItem(TABS, JSON.stringify({ tabs: [], updatedAt: 2 }));
    other.setItem('nefo-pasteboard-archived-tabs', '{"tabs":["Kitchen"],"updatedAt":2}');
    other.setItem('nefo-pasteboard', JSON.stringify([archived, storedCard(2)]));
    // By then, the board has followed the tab.
    await expect.element(tab('Kitchen')).not.toBeInTheDocument();
    // Gives the board time for whatever it does some moments after the tab has gone, such as
    // choosing another view.
    await new Promise((resolve) => setTimeout(resolve, 400));
    await userEvent.keyboard('lk{Control>}{Enter}{/Control}');
    // Looks at the whole board, because in the last case the words become a new card and are not
    // part of card 1.
    await expect.poll(() => localStorage.getItem('nefo-pasteboard')).toContain('and milk');
  },
);

test.each<[string, number, () => Promise<unknown>]>([
  ['card', 30, () => edit()],
  ['thought', 30, () => addThought()],
  // Here the card moves into the other column.
  ['card', 1, () => edit()],
  ['thought', 1, () => addThought()],
])('one goes on writing in a %s while another device adds %i', async (_what, count, open) => {
  await showTwoColumns();
  await render(<TestBoard />);
  await open();
  await userEvent.keyboard('{End} and mi');
  // Ids from 0 downwards are newer than Tea and come before it. With 30 of them, Tea falls behind
  // the first twenty cards that a list draws at first, and still has to stay drawn while somebody
  // writes in it.
  const newer = Array.from({ length: count }, (_, index) => card(-index, 'Cups'));
  await storeElsewhere([...newer, storedCard(1)]);
  await userEvent.keyboard('lk{Control>}{Enter}{/Control}');
  await expect.poll(() => JSON.stringify(storedCard(1))).toContain('and milk');
});

test('a thought about a card that another device deletes meanwhile brings it back, and is there once', async () => {
  await render(<TestBoard />);
  await addThought();
  await userEvent.keyboard('Mi');
  // Puts the card into the trash, where a deletion leaves it. Written from this window, this sends
  // no event here, so the board hears of the deletion through the next write.
  store('nefo-trash-bin', [
    { content: storedCard(1), sourceKey: 'nefo-pasteboard', deletedAt: '2026-09-01' },
  ]);
  await storeElsewhere([storedCard(2), storedCard(3)]);
  await userEvent.keyboard('lk{Control>}{Enter}{/Control}');
  await expect.element(cardWith('Tea').getByText('Milk')).toBeVisible();
  // Exactly one entry. Bringing the card back and adding the thought are two steps, and both could
  // have written it.
  expect(storedCard(1).thoughts).toEqual([expect.objectContaining({ content: 'Milk' })]);
});

test('an edited thought also keeps what another window wrote into it before it deleted the card', async () => {
  const thought = { id: 'a', content: 'Milk', createdAt: '2026-09-01T08:00:00.000Z' };
  store('nefo-pasteboard', [card(1, 'Tea', { thoughts: [thought] }), card(2, 'Cups')]);
  await render(<TestBoard />);
  await cardWith('Tea').getByText('Milk').dblClick();
  await userEvent.keyboard('{End} and sugar');
  const changed = { ...storedCard(1), thoughts: [{ ...thought, content: 'Cold Milk' }] };
  // The other window first changes the thought, then deletes the card. The board has seen both by
  // the time the user saves.
  await storeElsewhere([changed, storedCard(2)]);
  store('nefo-trash-bin', [
    { content: changed, sourceKey: 'nefo-pasteboard', deletedAt: '2026-09-01' },
  ]);
  await storeElsewhere([storedCard(2)]);
  await userEvent.keyboard('{Control>}{Enter}{/Control}');
  // Both changes began with "Milk": one put "Cold " before it, the other " and sugar" behind it.
  // The card that comes back has them joined.
  await expect.poll(() => storedCard(1)?.thoughts?.[0]?.content).toBe('Cold Milk and sugar');
});

/**
 * Searching for "tea" also finds "Tea". When the text then becomes "Cocoa" elsewhere, the card no
 * longer matches the search, and just the open thought can keep it in the list.
 */
async function findAndAddThought() {
  await page.getByRole('textbox', { name: /Search/ }).fill('tea');
  await addThought();
}

/** Resolves when this window has heard of the cards. */
async function storeElsewhere(cards: readonly BoardItem[]) {
  // Listens before it writes. The cards must differ from what is stored: for an unchanged value
  // the browser sends no event, and this would wait until the test runs out of time.
  const news = new Promise((resolve) =>
    window.addEventListener('storage', resolve, { once: true }),
  );
  openSecondWindow().localStorage.setItem('nefo-pasteboard', JSON.stringify(cards));
  await news;
}

/**
 * To be called before the render, because the board hears nothing of a value that its own window
 * stores. The size is put back afterwards, for the tests that follow.
 */
async function showTwoColumns() {
  store('nefo-pasteboard-columns-main', 2);
  await page.viewport(1200, 800);
  onTestFinished(() => page.viewport(1280, 800));
}

/**
 * The field with the text of a card, there just while the card is edited. That it is missing is
 * how the tests tell that an editor has closed.
 */
const text = page.getByRole('textbox', { name: 'Content details' });

/**
 * Writes "Green tea" into a card whose editor covers the whole list. That is possible with several
 * columns.
 */
async function writeLarge() {
  await showTwoColumns();
  // Kitchen is a tab without cards, for the tests that leave the editor by choosing a tab in which
  // Tea does not appear.
  store(TABS, { tabs: ['Kitchen'], updatedAt: 1 });
  const board = await render(<TestBoard />);
  await cardWith('Tea').getByText('Tea').dblClick();
  await button('Expand').click();
  await text.fill('Green tea');
  return board;
}

test.each([
  ['the field for new cards', () => composer.click()],
  ['a tab without the card', () => tab('Kitchen').click()],
])(
  'what is typed right after a press on %s during an edit in the large editor begins a new card',
  async (_where, leave) => {
    await writeLarge();
    // One press both closes the large editor and chooses where to go on. The editor covers the
    // list, so the composer has to be ready for the very next key.
    await leave();
    await userEvent.keyboard('Milk');
    await expect.element(composer).toHaveTextContent('Milk');
    await composer.fill('');
  },
);

// The functions receive the rendered board, as one of them takes it from the screen. Just Escape
// leads back to "Tea"; in the other cases nobody has confirmed the text, and it is stored
// nevertheless.
test.each<[string, (board: RenderResult) => unknown, string]>([
  ['the page closes', () => window.dispatchEvent(new Event('pagehide')), 'Green tea'],
  ['the board goes from the screen', (board) => board.unmount(), 'Green tea'],
  ['another tab is pressed', () => tab('Kitchen').click(), 'Green tea'],
  ['Escape is pressed', () => userEvent.keyboard('{Escape}{Escape}'), 'Tea'],
])(
  'a text in an editor that covers the list is stored, unless Escape cancels it: %s',
  async (_end, end, left) => {
    const board = await writeLarge();
    await end(board);
    await expect.poll(() => storedCard(1).content).toBe(left);
    await expect.element(text).not.toBeInTheDocument();
  },
);

test('after its editor has covered the list, a card is open and has the focus', async () => {
  await writeLarge();
  await text.fill('Green tea\n'.repeat(40));
  await userEvent.keyboard('{Control>}{Enter}{/Control}');
  // Forty lines make a card long enough to be folded. That it offers "Show less" means that it was
  // left unfolded after the edit, so the user still sees what was written.
  await expect.element(button('Show less')).toBeVisible();
  await expect.element(cardWith('Green tea')).toHaveFocus();
});

test('a thought goes on where it was after the editor around it covers the list no longer', async () => {
  await writeLarge();
  await addButton('Green tea').click();
  await userEvent.keyboard('With ');
  // The thought moves from the large editor into the list in mid-sentence. "milk" is typed without
  // a click and has to continue "With ".
  await button('Collapse').click();
  await userEvent.keyboard('milk');
  await expect.element(cardWith('Green tea')).toHaveTextContent('With milk');
});

test('the caret stays in the editor that covers the list when another window chooses one column', async () => {
  await writeLarge();
  // Puts the caret at the beginning, where it would hardly be by chance. A field that was built
  // anew with its caret at the end would give "Green teaHot".
  await userEvent.keyboard('{Home}');
  openSecondWindow().localStorage.setItem('nefo-pasteboard-columns-main', '1');
  await expect.poll(() => document.querySelectorAll('[data-board-column]').length).toBe(1);
  await userEvent.keyboard('Hot ');
  await expect.element(text).toHaveTextContent('Hot Green tea');
});

test.each<[string, () => Promise<unknown>]>([
  ['card', () => edit()],
  ['thought', () => addThought()],
  ['new card', () => page.getByRole('textbox', { name: /Enter to send/ }).fill('Tea')],
])('one goes on writing in a %s while another window chooses a tab', async (_what, open) => {
  store(TABS, { tabs: ['Kitchen'], updatedAt: 1 });
  await render(<TestBoard />);
  await open();
  await userEvent.keyboard('{End}');
  // The chosen tab is shared between windows. While somebody writes here, this window must not
  // follow, because Tea is not in Kitchen and its field would disappear.
  chooseElsewhere('Kitchen');
  await drawn();
  await userEvent.keyboard(' and milk{Control>}{Enter}{/Control}');
  await expect.element(cardWith('Tea').getByText('and milk')).toBeVisible();
  await tab('Kitchen').click();
  await expect.element(cardWith('Tea')).not.toBeInTheDocument();
  // Nobody is writing any more, so this time the board follows the other window.
  chooseElsewhere('__ALL__');
  // In the case of the new card there are two with "Tea" by now, so the first will do.
  await expect.element(cardWith('Tea').first()).toBeVisible();
});

/**
 * `__ALL__` is the stored name for the view of all cards.
 */
const chooseElsewhere = (name: string) =>
  openSecondWindow().localStorage.setItem('nefo-pasteboard-active-tab', JSON.stringify(name));

test('while storage refuses a text, its form stays open, and no other card can be edited', async () => {
  store(TABS, { tabs: ['Kitchen'], updatedAt: 1 });
  store('nefo-pasteboard', [card(1, 'Tea'), card(2, 'Cups', { partition: 'Kitchen' })]);
  const board = await render(<TestBoard />);
  const unsaved = page.getByText('Not saved yet');
  await cardWith('Tea').getByText('Tea').dblClick();
  await text.fill('Green tea');
  await expect.element(unsaved).not.toBeInTheDocument();
  const full = vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
    throw new Error('full');
  });
  onTestFinished(() => void vi.restoreAllMocks());
  // Leaving the card would normally store it. As that fails, neither another tab nor another card
  // may take the place of its text.
  await tab('Kitchen').click();
  await cardWith('Cups').getByText('Cups').dblClick();
  // The board goes back to the text that is not stored.
  await expect.element(cardWith('Green tea')).toBeVisible();
  await expect.element(text).toHaveTextContent('Green tea');
  await expect.element(text).toHaveFocus();
  // What is typed right after the second click goes there, too.
  const focused = new Promise((resolve) => {
    // Listens in the capture phase on the window, so it runs before handlers further inside. The
    // timeout then looks at the focus after those handlers have finished, as the next key would
    // find it.
    const answer = () => setTimeout(() => resolve(document.activeElement));
    window.addEventListener('dblclick', answer, { capture: true, once: true });
  });
  await cardWith('Cups').getByText('Cups').dblClick();
  expect(await focused).toBe(text.element());

  // The refused text exists nowhere in storage. It has to survive the removal of the board, and
  // the next one opens its editor with it.
  await board.unmount();
  await render(<TestBoard />);
  await expect.element(text).toHaveTextContent('Green tea');
  await expect.element(text).toHaveFocus();
  await expect.element(unsaved).toBeVisible();
  full.mockRestore();
  // Storage works again. Opening Cups now stores the waiting text first, and then the editor
  // changes to the other card.
  await cardWith('Cups').getByText('Cups').dblClick();
  await expect.element(text).toHaveTextContent('Cups');
  expect(storedCard(1).content).toBe('Green tea');
});

test('the board shows a text that a preview could not store, until a preview stores it', async () => {
  await render(<TestBoard />);
  const openPreview = async () => {
    const preview = await render(<TestBoard previewItemId={1} />);
    // Searches are limited to the container of the preview, since the board behind it shows the
    // same card.
    return { close: preview.unmount, shown: page.elementLocator(preview.container) };
  };
  const name = 'Content details';
  const refused = await openPreview();
  await refused.shown.getByText('Tea').dblClick();
  await refused.shown.getByRole('textbox', { name }).fill('Green tea');
  const full = vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
    throw new Error('full');
  });
  onTestFinished(() => void vi.restoreAllMocks());
  // Closing the preview tries to store the text and fails. The board behind it takes the text over
  // in an editor of its own, or nobody would see that it is unsaved.
  await refused.close();
  await expect.element(text).toHaveTextContent('Green tea');

  const stored = await openPreview();
  // The field is there without a double click: the new preview begins with the unsaved text. Once
  // it has stored its own version, the board has nothing left to show.
  await stored.shown.getByRole('textbox', { name }).fill('Green tea with milk');
  full.mockRestore();
  await stored.close();
  await expect.element(text).not.toBeInTheDocument();
  expect(storedCard(1).content).toBe('Green tea with milk');
});

test.each(['Tea', 'Milk'])(
  'what a preview could not store of "%s" is stored by the editor that is still open on the board behind it',
  async (words) => {
    const thought = { id: 'a', content: 'Milk', createdAt: '2026-09-01T08:00:00.000Z' };
    store('nefo-pasteboard', [card(1, 'Tea', { thoughts: [thought] })]);
    await render(<TestBoard />);
    await page.getByText(words).dblClick();
    // The dialog tells the two boards apart. Both have an editor open for the same words, and just
    // the one in front is written in.
    const preview = await render(
      <div role="dialog">
        <TestBoard previewItemId={1} />
      </div>,
    );
    await page.getByRole('dialog').getByText(words).dblClick();
    await userEvent.keyboard('{End} and sugar');
    const full = vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
      throw new Error('full');
    });
    onTestFinished(() => void vi.restoreAllMocks());
    await userEvent.keyboard('{Control>}{Enter}{/Control}');
    // The words that storage refused must pass to the editor behind, whose own text is still the
    // old one. The next press beside it then stores them.
    await preview.unmount();
    full.mockRestore();
    await pressPage();
    await expect.poll(() => JSON.stringify(storedCard(1))).toContain(`${words} and sugar`);
  },
);

const edit = () => cardWith('Tea').getByText('Tea').dblClick();
const addThought = () => cardWith('Tea').getByRole('button', { name: 'Add a thought' }).click();
const writeThought = async () => {
  await addThought();
  await userEvent.keyboard('Green');
};
const thought = { thoughts: [expect.objectContaining({ content: 'Green' })] };
const closeWindow = async () => window.dispatchEvent(new Event('pagehide'));
// Each row has what the user writes, what card 1 must contain at the end, or undefined if it must
// be gone, and how the user leaves it. Without the last, that is a press beside the card.
test.each<
  [string, () => Promise<unknown>, Partial<BoardItem> | undefined, (() => Promise<unknown>)?]
>([
  [
    'comes back with its new text',
    async () => {
      await edit();
      await text.fill('Green tea');
    },
    { content: 'Green tea' },
  ],
  [
    'stays open, also after a look at another window',
    async () => {
      await edit();
      await text.fill('Green');
      lookAway();
    },
    { content: 'Green tea' },
    async () => {
      await userEvent.keyboard(' tea');
      await pressPage();
    },
  ],
  ['comes back with a new thought', writeThought, thought],
  ['comes back with a new thought if this window closes', writeThought, thought, closeWindow],
  ['stays deleted if nothing was typed', edit, undefined],
])('a card that another window deletes while the user edits it %s', async (...row) => {
  const [, write, left, leave = pressPage] = row;
  await render(<TestBoard />);
  await write();
  const others = read('nefo-pasteboard').filter(({ id }: BoardItem) => id !== 1);
  const trash = [{ content: storedCard(1), sourceKey: 'nefo-pasteboard', deletedAt: '2026-09-01' }];
  const other = openSecondWindow().localStorage;
  // The trash is filled before the cards change, so it is complete when the board hears of the
  // deletion. This window gets no event from its own write, so `news` waits for the cards.
  store('nefo-trash-bin', trash);
  const news = new Promise((resolve) =>
    window.addEventListener('storage', resolve, { once: true }),
  );
  other.setItem('nefo-pasteboard', JSON.stringify(others));
  await news;
  await leave();
  await expect.element(text).not.toBeInTheDocument();
  // Without any typing, an open editor is no reason to bring a deleted card back.
  if (left) await expect.poll(() => storedCard(1)).toMatchObject(left);
  else expect(storedCard(1)).toBeUndefined();
});

test('the large view shows the same element for a card as before, and Escape closes it', async () => {
  await render(<TestBoard />);
  await expect.element(cardWith('Tea')).toBeVisible();
  const element = cardWith('Tea').element();
  await button('Board').click();
  const large = page.getByRole('region', { name: 'Board' });
  await expect.element(large.getByText('Tea')).toBeVisible();
  // Compares identity: a card that was built anew for the large view would fail here, even if it
  // looked the same.
  expect(cardWith('Tea').element()).toBe(element);
  await large.getByRole('textbox').last().fill('Half a thou');
  await userEvent.keyboard('{Escape}');
  await expect.element(large).not.toBeInTheDocument();
  await expect.element(cardWith('Tea')).toBeVisible();
  expect(cardWith('Tea').element()).toBe(element);
  await expect.element(page.getByRole('textbox').last()).toHaveTextContent('Half a thou');
  // The page behind the large view is inert while that is open. If a part stayed so, it could be
  // neither clicked nor reached by key.
  await expect.poll(() => document.body.querySelectorAll('[inert]')).toHaveLength(0);
});

test.each([
  ['a new card', () => page.getByRole('textbox').last().click()],
  ['a thought', () => button('Add a thought').first().click()],
  ['a card', () => cardWith('Tea').getByText('Tea').dblClick()],
])(
  'whoever writes %s goes on in the large view, and in the small one after it',
  async (_what, open) => {
    await render(<TestBoard />);
    await open();
    await userEvent.keyboard('{End}');
    // The three steps to the left put the caret before "tea". "green " goes in there in the large
    // view, then "Chinese " behind it in the small one, which gives "Buy green Chinese tea". A
    // caret that jumped to the end would mix up the order.
    await userEvent.keyboard('Buy tea{ArrowLeft>3/}');
    await button('Board').click();
    await userEvent.keyboard('green ');
    await page
      .getByRole('region', { name: 'Board' })
      .getByRole('button', { name: 'Board' })
      .click();
    await userEvent.keyboard('Chinese ');
    await expect.element(page.getByRole('region', { name: 'Board' })).not.toBeInTheDocument();
    expect(document.activeElement).toHaveTextContent(/Buy green Chinese tea$/);
  },
);

test('the archive that another window opens takes no composer away, and opens here when chosen', async () => {
  store('nefo-pasteboard', [
    card(1, 'Tea'),
    card(2, 'Cups', { archivedAt: new Date().toISOString() }),
  ]);
  await render(<TestBoard />);
  await page.getByRole('textbox').last().click();
  await userEvent.keyboard('Buy ');
  // The archive is a view for reading and has no composer, so following the other window would
  // take away the field in which somebody is writing.
  chooseElsewhere(ARCHIVED_PARTITION_ID);
  await drawn();
  await userEvent.keyboard('tea');
  await expect.element(page.getByRole('textbox').last()).toHaveTextContent('Buy tea');
  // Storage already names the archive as the chosen view, while this window still shows the board.
  // One press has to open it here, and not be taken for leaving it.
  await button('History').click();
  await expect.element(cardWith('Cups')).toBeVisible();
});

test('the large view begins where the list was, however far down', async () => {
  const many = Array.from({ length: 150 }, (_, index) => card(index + 1, `Cups ${index + 1}`));
  store('nefo-pasteboard', many);
  history.replaceState(null, '', '/board?focus=140');
  await render(<TestBoard />);
  await expect.poll(() => document.activeElement?.id).toBe('board-item-140');
  // Without an animation, so the position is final when the large view opens.
  document.activeElement?.scrollIntoView({ behavior: 'instant' });
  await button('Board').click();
  // A look for texts in all cards would keep the browser from drawing them.
  const card140 = () => document.querySelector('[data-board-fullscreen] #board-item-140');
  // Undefined as long as the large view has not drawn the card, which fails the comparison and
  // lets the poll go on.
  const getTop = () => card140()?.getBoundingClientRect().top;
  await expect.poll(getTop).toBeLessThan(innerHeight);
  expect(getTop()).toBeGreaterThan(0);
});

test('Tab switches to the next tab, and Ctrl+F moves the focus into the search', async () => {
  store(TABS, { tabs: ['Kitchen', 'Garden'], updatedAt: 1 });
  await render(<TestBoard />);
  await expect.element(tab('Garden')).toBeVisible();
  const chosen = () => page.getByRole('tab', { selected: true }).element().textContent;
  const press = async (keys: string) => {
    await userEvent.keyboard(keys);
    return chosen();
  };
  // The order is All, Kitchen, Garden, and it closes to a ring: two steps from Kitchen lead over
  // Garden back to All, and one step back from All leads to Garden.
  expect(await press('{Tab}')).toMatch('Kitchen');
  expect(await press('{Tab}{Tab}')).toMatch('All');
  expect(await press('{Shift>}{Tab}{/Shift}')).toMatch('Garden');
  expect(await press('{Tab}')).toMatch('All');
  await userEvent.keyboard('{Control>}f{/Control}sug');
  await expect.poll(shownTexts).toEqual(['Sugar']);

  // From the composer, Tab leads to its buttons.
  await composer.fill('Cups');
  // With words in the composer, Tab is needed to reach its buttons. The chosen tab stays All while
  // the focus moves on to Send.
  expect(await press('{Tab}{Tab}')).toMatch('All');
  await expect.element(button('Send')).toHaveFocus();
  await userEvent.keyboard(' ');
  await expect.element(cardWith('Cups')).toBeVisible();
  await expect.element(composer).toHaveFocus();
  await userEvent.keyboard('{Tab}');

  // While a dialog is open, Tab moves the focus within it.
  await tab('Garden').click({ button: 'right' });
  await button('Delete').click();
  const dialog = page.getByRole('dialog');
  await expect.element(dialog.getByRole('button', { name: 'Cancel' })).toHaveFocus();
  // The dialog keeps the key for its own two buttons, so the tabs behind it do not change.
  expect(await press('{Tab}')).toMatch('All');
  await expect.element(dialog.getByRole('button', { name: 'Delete' })).toHaveFocus();
  await userEvent.keyboard('{Escape}');
  await expect.element(dialog).not.toBeInTheDocument();
});

test('the arrow keys move the focus from card to card, and through the buttons of each', async () => {
  await render(<TestBoard />);
  await expect.element(cardWith('Sugar')).toBeInTheDocument();
  // Gives the arrow keys a known place to begin, above the first card.
  (tab('All').element() as HTMLElement).focus();
  const press = async (keys: string) => {
    await userEvent.keyboard(keys);
    // Buttons are named by their label, and an element without one by its id. The card around it
    // follows, so one text tells both.
    const { ariaLabel, id } = document.activeElement as HTMLElement;
    return `${ariaLabel ?? id} in ${document.activeElement?.closest('article')?.id}`;
  };
  // Down and up go from card to card and land on the "More" button, left goes to the button beside
  // it in the same card. Going up from "Copy" ends at "More" again, so the place within a card is
  // not kept.
  expect(await press('{ArrowDown}{ArrowDown}')).toBe('More in board-item-2');
  expect(await press('{ArrowLeft}')).toBe('Copy in board-item-2');
  expect(await press('{ArrowUp}')).toBe('More in board-item-1');
  // An open menu uses the arrow keys itself.
  await userEvent.keyboard('{Enter}{ArrowDown}');
  await expect.element(page.getByRole('menuitem', { name: 'Pin' })).toHaveFocus();
});

test('no new tab can have a name of the one with all cards', async () => {
  await render(<TestBoard />);
  // These names stand for the view of all cards, also in the other language. A tab with one of
  // them could not be told from it.
  for (const name of ['Everything', 'All', '全部']) {
    await button('New Tag').click();
    await userEvent.keyboard(`${name}{Enter}`);
    await expect.element(page.getByText('Tag already exists')).toBeVisible();
  }
  expect(page.getByRole('tab').elements()).toHaveLength(1);
  await page.getByRole('textbox', { name: /Enter to send/ }).fill('Green');
  await button('New Tag').click();
  // The name is confirmed by the first Enter. The rest goes into the composer behind "Green",
  // which was there before the tab was named.
  await userEvent.keyboard('Kitchen{Enter} Tea{Enter}');
  await expect.element(tab('Kitchen')).toHaveAttribute('aria-selected', 'true');
  await expect.poll(() => read('nefo-pasteboard')?.[0].content).toBe('Green Tea');
});

test('whoever presses a control while naming a tab goes on with the name, and then with the sentence before', async () => {
  await render(<TestBoard />);
  await edit();
  await userEvent.keyboard('{End} or');
  await button('New Tag').click();
  await userEvent.keyboard('Kit');
  // Copying takes the focus away from the half-written name. The next letters have to complete it,
  // and neither confirm "Kit" as a tab nor end up in the card.
  await cardWith('Cups').getByRole('button', { name: 'Copy', exact: true }).click();
  await userEvent.keyboard('chen');
  await expect.element(page.getByPlaceholder('New tag...')).toHaveValue('Kitchen');
  // Escape gives up the name, and the caret goes one step further back, into the sentence about
  // Tea. That there is still a single tab shows that no part of the name was used.
  await userEvent.keyboard('{Escape} mint{Control>}{Enter}{/Control}');
  await expect.poll(() => storedCard(1).content).toBe('Tea or mint');
  expect(page.getByRole('tab').elements()).toHaveLength(1);
});

test('a new tab that is left for a card or for another tab does not take its place', async () => {
  store('nefo-pasteboard', [card(1, 'Tea'), card(2, 'Cups', { partition: 'Home' })]);
  await render(<TestBoard />);
  await button('New Tag').click();
  await userEvent.keyboard('Kitchen');
  // Leaving the field makes the tab, but does not choose it. Tea is not in Kitchen, so switching
  // there would remove the card that was just opened.
  await cardWith('Tea').getByText('Tea').dblClick();
  await expect.element(tab('Kitchen')).toBeVisible();
  await text.fill('Green tea');
  await button('New Tag').click();
  await expect.element(cardWith('Green tea')).toBeVisible();

  await button('New Tag').click();
  await userEvent.keyboard('Garden');
  await tab('Kitchen').click();
  await expect.element(tab('Garden')).toBeVisible();
  await expect.element(tab('Kitchen')).toHaveAttribute('aria-selected', 'true');
  // Whoever was writing a card before begins the next one.
  await userEvent.keyboard('Pan');
  await expect
    .element(page.getByRole('textbox', { name: /Enter to send/ }))
    .toHaveTextContent('Pan');

  await tab('All').click();
  await button('New Tag').click();
  await userEvent.keyboard('Trips');
  // The label on a card leads to its tab. The new tab Trips is made as well, but the press decides
  // which one is shown.
  await cardWith('Cups').getByRole('button', { name: 'Home' }).click();
  await expect.element(tab('Trips')).toBeVisible();
  await expect.element(tab('Home')).toHaveAttribute('aria-selected', 'true');
});

test('if the first cards do not fill the large view, the others are drawn as well', async () => {
  await page.viewport(1400, 1600);
  onTestFinished(() => page.viewport(1280, 800));
  store(
    'nefo-pasteboard',
    Array.from({ length: 30 }, (_, index) => card(index + 1, 'Tea')),
  );
  await render(<TestBoard />);
  await button('Board').click();
  // The list draws twenty cards at first and more when somebody scrolls. In a window this high,
  // twenty short cards leave nothing to scroll, so the board has to go on by itself.
  await expect.poll(() => shownTexts().length).toBe(30);
});

test.each([
  ['in two columns', 2, false],
  ['in the large view', 1, true],
])(
  'the list leads to a new card, also in random order %s',
  async (_where, columns, isFullscreen) => {
    store(
      'nefo-pasteboard',
      Array.from({ length: 40 }, (_, index) => card(index + 1, TALL)),
    );
    store('nefo-pasteboard-columns-main', columns);
    await render(<TestBoard isFullscreen={isFullscreen} />);
    await button('More').first().click();
    await page.getByRole('menuitem', { name: 'Layout' }).click();
    await page.getByRole('switch', { name: 'Random' }).click();
    await expect.poll(() => shownTexts().length).toBe(20);
    // Goes to the end of what is drawn, so that the top of the list, where the new card appears,
    // is out of sight.
    page.getByRole('article').last().element().scrollIntoView({ behavior: 'instant' });
    vi.setSystemTime(Date.now() + 1000);
    await page.getByRole('textbox', { name: /Enter to send/ }).click();
    await userEvent.keyboard('Sugar{Enter}');
    await expect.element(cardWith('Sugar')).toBeInViewport();
    // The new card stands first although the order is random. Mixed in among the others, it might
    // be far down and not even drawn.
    expect(shownTexts()[0]).toBe('Sugar');
  },
);

const byKey = () => userEvent.keyboard('{Control>}{Enter}{/Control}');
test.each([
  ['card', 'a key', () => choose('Tea', 'Edit'), byKey],
  ['card', 'a press beside it', () => choose('Tea', 'Edit'), pressPage],
  ['thought', 'a key', () => button('Add a thought').first().click(), byKey],
])(
  'what is written at the end of a long %s stays in sight when it is saved by %s',
  async (place, _how, open, save) => {
    // Sixty paragraphs are higher than the window. The end of such a text is far from the top of
    // its card, and the closing editor may change the height of all that.
    const long = 'Tea\n\n'.repeat(60);
    const cups = Array.from({ length: 15 }, (_, index) => card(index + 2, 'Cups'));
    store('nefo-pasteboard', [card(1, place === 'card' ? long : 'Tea'), ...cups]);
    await render(<TestBoard />);
    await open();
    const field = cardWith('Tea').getByRole('textbox');
    if (place === 'thought') await field.fill(long);
    await userEvent.keyboard('{Control>}{End}{/Control}Sugar');
    await save();
    await expect.element(field).not.toBeInTheDocument();
    await drawn();
    // The last word has to be wholly visible, not just touched by the edge of the window.
    await expect.element(page.getByText('Sugar', { exact: true })).toBeInViewport({ ratio: 1 });
  },
);

test.each([
  ['the list was scrolled away from the edited one', ' with milk', 15, 9],
  ['the edited one above folds its long text', ' with milk\n'.repeat(30), 15, 0],
  ['the list gets too short to hold its place', ' with milk\n'.repeat(30), 2, 1],
])('a press on another card counts, though %s', async (_case, written, count, pressed) => {
  const cups = Array.from({ length: count }, (_, index) => card(index + 2, 'Cups'));
  store('nefo-pasteboard', [card(1, 'Tea'), ...cups]);
  await render(<TestBoard />);
  await edit();
  await text.fill(`Tea${written}`);
  // Counted from zero among the cards with Cups, so 9 is the tenth of them.
  const add = cardWith('Cups').nth(pressed).getByRole('button', { name: 'Add a thought' });
  // The board draws its cards over several frames.
  await expect.element(add).toBeInTheDocument();
  add.element().scrollIntoView({ block: 'center', behavior: 'instant' });
  const { x, y } = add.element().getBoundingClientRect();
  // Pressing down already ends the edit and may move the list. The page is drawn before the button
  // is let go at the same point, where another element may lie by then. The press still has to
  // count for the button it began on.
  await mouse.press(x + 5, y + 5);
  await drawn();
  await mouse.lift(x + 5, y + 5);
  await userEvent.keyboard('Sugar');
  // The words have arrived at the card that was pressed, and not at the one that has moved under
  // the pointer.
  await expect.element(cardWith('Cups').nth(pressed)).toHaveTextContent('Sugar');
});

test('the list scrolls to a new card, however many are pinned before it', async () => {
  const pinned = Array.from({ length: 40 }, (_, index) => card(index + 1, TALL, { pinned: true }));
  store('nefo-pasteboard', pinned);
  await render(<TestBoard />);
  await page.getByRole('textbox', { name: /Enter to send/ }).click();
  await userEvent.keyboard('Sugar{Enter}');
  // The new card is not pinned and so comes after forty long ones, of which the list draws twenty
  // at first. All of them have to be drawn before it can be reached.
  await expect.poll(() => shownTexts().at(-1)).toBe('Sugar');
  await expect.element(cardWith('Sugar')).toBeInViewport();
});

test('a new card is shown whatever was searched for or chosen before', async () => {
  await render(<TestBoard />);
  const search = page.getByRole('textbox', { name: /Search/ });
  await search.fill('cup');
  await expect.poll(shownTexts).toEqual(['Cups']);
  vi.setSystemTime(Date.now() + 1000);
  await page.getByRole('textbox', { name: /Enter to send/ }).click();
  await userEvent.keyboard('More Tea{Enter}');
  // "More Tea" does not match the search, but it is shown on top of the result, so that the user
  // sees where the words went. It goes as soon as something else is searched for.
  await expect.poll(shownTexts).toEqual(['Tea', 'Cups']);
  await search.fill('cups');
  await expect.poll(shownTexts).toEqual(['Cups']);

  await search.fill('');
  await button('More').first().click();
  await page.getByRole('menuitem', { name: 'Layout' }).click();
  await button('Images').click();
  await expect.poll(shownTexts).toEqual([]);
  vi.setSystemTime(Date.now() + 1000);
  await page.getByRole('textbox', { name: /Enter to send/ }).click();
  await userEvent.keyboard('Last Tea{Enter}');
  // The same with the choice of pictures: the new text appears although it has none, while the
  // other cards stay left out.
  await expect.poll(shownTexts).toEqual(['Tea']);
});

test('a card that was searched for is corrected by its menu', async () => {
  await render(<TestBoard />);
  await page.getByRole('textbox', { name: /Search/ }).fill('cup');
  await choose('Cups', 'Edit');
  // Typed right after the choice in the menu, so the editor has to have the caret behind "Cups" by
  // then.
  await userEvent.keyboard(' and saucers{Control>}{Enter}{/Control}');
  await expect.poll(() => storedCard(2).content).toBe('Cups and saucers');
});

test('an edited card stays until something else is searched for, and an empty list leads back to all', async () => {
  await render(<TestBoard />);
  const search = page.getByRole('textbox', { name: /Search/ });
  await search.fill('cup');
  await expect.poll(shownTexts).toEqual(['Cups']);
  await cardWith('Cups').getByText('Cups').dblClick();
  await text.fill('Sugar bowl');
  await userEvent.keyboard('{Control>}{Enter}{/Control}');
  await expect.poll(() => storedCard(2).content).toBe('Sugar bowl');
  await drawn();
  // "Sugar bowl" no longer matches "cup". The card stays nevertheless, so that it does not vanish
  // from under the user's hands; `shownTexts` reports it by its first word.
  expect(shownTexts()).toEqual(['Sugar']);
  await search.fill('cups');
  await expect.element(page.getByText('“cups”')).toBeVisible();
  await button('Show everything').click();
  // The first Sugar is the changed card 2, the second the old card 3.
  await expect.poll(shownTexts).toEqual(['Tea', 'Sugar', 'Sugar']);
});

test('a tab that was scrolled far begins with its first cards when it is opened again', async () => {
  const many = Array.from({ length: 60 }, (_, index) => card(index + 1, 'Tea'));
  store('nefo-pasteboard', [...many, card(99, 'Cups', { partition: 'Kitchen' })]);
  store(TABS, ['Kitchen']);
  await render(<TestBoard />);
  const list = () => document.querySelector('[data-scroll-axis]') as HTMLElement;
  await expect
    .poll(() => {
      // Each scroll to the end lets the list draw some more cards and grow, so it is repeated with
      // every attempt.
      list().scrollTop = list().scrollHeight;
      return shownTexts().length;
    })
    .toBeGreaterThan(40);
  await tab('Kitchen').click();
  await expect.poll(shownTexts).toEqual(['Cups']);
  await tab('All').click();
  await expect.poll(() => shownTexts().length).toBe(20);
  // If the number of cards had been kept from before, they would be drawn by then.
  await new Promise((resolve) => setTimeout(resolve, 500));
  expect(shownTexts().length).toBe(20);
});

test('when a card is deleted, the next one moves up to the end of a long list', async () => {
  // Tea and nineteen Cups fill the first twenty places. Sugar is number 21 and the second Tea
  // number 22, neither of them drawn, so "Tea" still means a single card.
  const cups = Array.from({ length: 19 }, (_, index) => card(index + 2, 'Cups'));
  store('nefo-pasteboard', [card(1, 'Tea'), ...cups, card(21, 'Sugar'), card(22, 'Tea')]);
  await render(<TestBoard />);
  await expect.poll(() => shownTexts().length).toBe(20);
  await choose('Tea', 'Delete');
  // Still twenty: Sugar has taken the free place, and the second Tea waits for the user to scroll.
  await expect.poll(shownTexts).toEqual([...cups.map(() => 'Cups'), 'Sugar']);
});

/**
 * Sends events of the window while React is in the middle of rendering. Listeners that the board
 * has set then run at a moment when React cannot draw anything at once.
 */
function LeftWindow() {
  for (const type of ['blur', 'focus', 'resize', 'visibilitychange', 'pagehide']) {
    window.dispatchEvent(new Event(type));
  }
  return null;
}

test('an event of the window causes no error while React renders', async () => {
  const { rerender } = await render(<TestBoard />);
  // An error in a listener does not reach the code that sent the event: the browser reports it as
  // an `error` event on the window. Preventing the default keeps it from being reported further,
  // and the check below decides.
  const fault = vi.fn((event: ErrorEvent) => event.preventDefault());
  window.addEventListener('error', fault, { once: true });
  await rerender(
    <>
      <TestBoard />
      <LeftWindow />
    </>,
  );
  expect(fault).not.toHaveBeenCalled();
});

test('a card has a page of its own, to which the history of the browser leads back', async () => {
  history.replaceState(null, '', '/board/2');
  await render(<TestBoard />);
  await expect.element(page.getByRole('article', { name: 'Content details' })).toBeVisible();
  await button('Back to Board').click();
  await expect.poll(shownTexts).toEqual(['Tea', 'Cups', 'Sugar']);
  expect(location.pathname).toBe('/board');
  // The button has added an entry to the history instead of replacing the one of the card. Going
  // back therefore opens the card's page again.
  history.back();
  await expect.element(button('Back to Board')).toBeVisible();
});

test.each<[string, Partial<PasteBoardProps>, (() => Promise<void>)?]>([
  ['the page of a card', {}],
  ['a preview', { previewItemId: 2 }, () => button('Add to the Board').click()],
  ['the archive', {}, () => button('Add to the Board').click()],
])(
  'what is pasted on %s comes to the board, and a message says so',
  async (place, props, agree) => {
    // In the preview and the archive, the board asks before it takes what is pasted, and `agree`
    // presses its button. On the page of a card there is no question, and the absence of `agree`
    // is also what chooses that address here.
    store('nefo-pasteboard-archived-tabs', { tabs: ['Old'], updatedAt: 1 });
    if (!agree) history.replaceState(null, '', '/board/2');
    await render(<TestBoard {...props} />);
    if (place === 'the archive') await button('History').click();
    const clipboardData = new DataTransfer();
    clipboardData.setData('text/plain', 'Milk');
    // Sent to the window, as no field is focused. It can be cancelled, so the board is able to
    // take the text for itself.
    window.dispatchEvent(new ClipboardEvent('paste', { clipboardData, cancelable: true }));
    await agree?.();
    await expect.element(page.getByText('Added to the Board')).toBeVisible();
    expect(read('nefo-pasteboard')[0].content).toBe('Milk');
  },
);

test('a link leads to its card, also into the archive and far down the list', async () => {
  const many = Array.from({ length: 60 }, (_, index) => card(index + 1, TALL));
  store('nefo-pasteboard', [
    ...many,
    card(99, 'Tea', { partition: 'Old', archivedAt: '2026-09-01' }),
  ]);
  history.replaceState(null, '', '/board?focus=55');
  await render(<TestBoard />);
  const found = () => document.activeElement?.id;
  await expect.poll(found).toBe('board-item-55');
  // Counted from zero, so this is card 55. The cards before it have all been drawn, too, although
  // the list begins with twenty.
  await expect.element(page.getByRole('article').nth(54)).toBeInViewport();
  // The request is gone from the address once it is fulfilled, so a reload does not jump to the
  // card again.
  expect(location.search).toBe('');
  const locate = new CustomEvent('board:locate', { detail: { id: '99' }, cancelable: true });
  window.dispatchEvent(locate);
  // By preventing the default, the board tells the sender that it has dealt with the request. The
  // id arrives as a string, while the stored ones are numbers.
  expect(locate.defaultPrevented).toBe(true);
  await expect.poll(found).toBe('board-item-99');
  await expect.element(tab('Old')).toHaveAttribute('aria-selected', 'true');
});

test('a new card that cannot be stored stays in the field', async () => {
  await render(<TestBoard />);
  const field = page.getByRole('textbox').last();
  await field.fill('Never lost');
  vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
    throw new Error('full');
  });
  onTestFinished(() => void vi.restoreAllMocks());
  await userEvent.keyboard('{Enter}');
  // Time enough for the field to be emptied if the board did so without waiting for storage.
  await new Promise((resolve) => setTimeout(resolve, 100));
  await expect.element(field).toHaveTextContent('Never lost');
  expect(shownTexts()).toEqual(['Tea', 'Cups', 'Sugar']);
});

test('closing the archive restores the search and the scroll position from before', async () => {
  const many = Array.from({ length: 50 }, (_, index) => card(index + 1, `Cups ${index + 1}`));
  const archived = card(99, 'Tea', { archivedAt: '2026-09-01' });
  store('nefo-pasteboard', [card(0, 'Sugar'), ...many, archived]);
  await render(<TestBoard />);
  const list = () => document.querySelector('[data-scroll-axis]') as HTMLElement;
  await expect.element(cardWith('Sugar')).toBeVisible();
  await userEvent.keyboard('{Control>}f{/Control}cups');
  await expect.element(cardWith('Sugar')).not.toBeInTheDocument();
  // The id of the card in the middle of the list, 60 pixels below its upper edge. That describes
  // the place better than a number of pixels, which depends on the heights of the cards above.
  const inSight = () => {
    const { x, y, width } = list().getBoundingClientRect();
    return document.elementFromPoint(x + width / 2, y + 60)?.closest('article')?.id;
  };
  // Scrolls further than the first cards reach.
  await expect
    .poll(() => {
      // The browser cuts the value down to what the list allows. It reads 5000 once enough cards
      // have been drawn, so each attempt makes the list draw more.
      list().scrollTop = 5000;
      return list().scrollTop;
    })
    .toBe(5000);
  await new Promise((resolve) => setTimeout(resolve, 100));
  const before = inSight();
  const entry = button('History');
  await entry.click();
  // Tea does not match "cups". The archive shows it nevertheless, so the search is laid aside
  // there and comes back with the board.
  await expect.poll(shownTexts).toEqual(['Tea']);
  await entry.click();
  await expect.poll(inSight).toBe(before);
  const search = page.getByPlaceholder('Cmd + F Search');
  await expect.element(search).toHaveValue('cups');
  await expect.element(entry).toHaveFocus();

  // Any other view begins at its top, even if it shows the same cards.
  await search.fill('cup');
  // This search finds the same cards, but it is a new view. The place is kept for coming back from
  // the archive, and not for this.
  await expect.poll(() => list().scrollTop).toBe(0);
});

test('a tab that is dragged takes the place of the one that the pointer rests on', async () => {
  store(TABS, { tabs: ['Kitchen', 'Garden', 'Attic'], updatedAt: 1 });
  await render(<TestBoard />);
  const press = (name: string, type: string) =>
    tab(name)
      .element()
      .dispatchEvent(new PointerEvent(type, { bubbles: true, pointerType: 'mouse' }));
  // `pointerover` bubbles, and React derives its own enter events from it, so this serves for
  // listeners of both kinds.
  const enter = (name: string) => press(name, 'pointerover');
  await expect.element(tab('Attic')).toBeVisible();
  press('Attic', 'pointerdown');
  // The tab has to be held for a moment before it can be moved. A shorter press would be a click.
  await new Promise((resolve) => setTimeout(resolve, 240));
  enter('Kitchen');
  await expect.poll(() => read(TABS).tabs).toEqual(['Attic', 'Kitchen', 'Garden']);
  press('Attic', 'pointerup');
  // The pointer was let go before, so resting on another tab must not move anything any more. The
  // wait is long enough for a move that was still under way.
  enter('Garden');
  await new Promise((resolve) => setTimeout(resolve, 350));
  expect(read(TABS).tabs).toEqual(['Attic', 'Kitchen', 'Garden']);
});

test('the words of all selected cards are copied, also those beside a picture', async () => {
  const thoughts = [{ id: 'a', content: 'Receipt', createdAt: '2026-09-18T08:00:00.000Z' }];
  const picture = { type: 'image', thoughts } as const;
  store('nefo-pasteboard', [card(1, 'Tea'), card(2, 'data:image/gif;base64,R0lGODlh', picture)]);
  const write = vi.spyOn(navigator.clipboard, 'writeText').mockResolvedValue();
  onTestFinished(() => write.mockRestore());
  await render(<TestBoard />);
  await button('Select Items').click();
  await button('Select All').click();
  await button('Copy selected').click();
  // A blank line separates the cards. Of the picture, just the words of its thought are copied,
  // and not the long data address that is its content.
  await expect.poll(() => write.mock.calls).toEqual([['Tea\n\nReceipt']]);
});

test('clearing deletes all cards of the shown tab, whatever is searched for, and undo brings them back', async () => {
  store('nefo-pasteboard', [
    card(1, 'Tea', { partition: 'Kitchen' }),
    card(2, 'Cups', { partition: 'Kitchen' }),
    card(3, 'Sugar'),
  ]);
  await render(<TestBoard />);
  await tab('Kitchen').click();
  await userEvent.keyboard('{Control>}f{/Control}tea');
  await expect.poll(shownTexts).toEqual(['Tea']);
  await button('More').first().click();
  const clear = page.getByRole('menuitem', { name: 'Clear All' }).element();
  // Sent by hand straight to the entry, as the press alone is meant to start the clearing.
  clear.dispatchEvent(new MouseEvent('mousedown', { bubbles: true }));
  // Two, although the search shows just Tea: Cups is in the same tab and goes as well. The one
  // card left belongs to no tab.
  await expect.element(page.getByText('Deleted 2 items')).toBeVisible();
  expect(read('nefo-pasteboard')).toHaveLength(1);
  await button('Undo').click();
  expect(read('nefo-pasteboard')).toHaveLength(3);
});

test('each card with a video that is in the floating player offers to bring it back', async () => {
  const video = 'https://www.bilibili.com/video/BV1xx411c7mD';
  store('nefo-pasteboard', [card(1, video), card(2, `Again ${video}`)]);
  await render(<TestBoard />);
  await page.getByRole('button', { name: 'Mini Player' }).first().click();
  // The player was opened from the first card. The second has the same video in a longer text and
  // must offer the same button.
  await expect.poll(() => button('Restore').elements()).toHaveLength(2);
});

test.each([
  [0, 'without a picture', undefined],
  [1, 'with one in a thought', [{ id: 'a', content: '', images: [{ src: 'data:image/gif,' }] }]],
])('%i galleries are offered on a board %s', async (count, _what, thoughts) => {
  store('nefo-pasteboard', [card(1, 'Tea', { thoughts })]);
  await render(<TestBoard />);
  await button('More').first().click();
  // Waits until the menu is open. With a closed menu, the number of galleries would be zero in any
  // case, and the first row would prove nothing.
  await expect.element(page.getByRole('menuitem', { name: 'Clear All' })).toBeVisible();
  expect(page.getByRole('menuitem', { name: 'Gallery Mode' }).elements()).toHaveLength(count);
});

test('more cards are drawn before the end of the shortest column is in sight', async () => {
  await page.viewport(1200, 800);
  const long = 'Cups\n\n'.repeat(20);
  // Long and short cards take turns, so the two columns can end at very different heights.
  const cards = Array.from({ length: 60 }, (_, index) => card(index + 1, index % 2 ? 'Tea' : long));
  store('nefo-pasteboard', cards);
  store('nefo-pasteboard-columns-main', 2);
  await render(<TestBoard />);
  const shown = () => page.getByRole('article').elements().length;
  await expect.poll(shown).toBe(20);
  (document.querySelector('[data-scroll-axis]') as HTMLElement).scrollTop = 700;
  // The next twenty have come, although the longer column still goes on. Waiting for the end of
  // that one would leave a gap under the shorter.
  await expect.poll(shown).toBe(40);
});
