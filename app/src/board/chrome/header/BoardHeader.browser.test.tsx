/*
 * Drives the board's header in a real browser through TestBoard, with the cards kept in storage.
 * Each test stores a board, renders it and then acts by role and name, as a user would. The tests
 * cover the hold to clear, the tools that depend on there being cards, the layout panel in both
 * views, Escape, the selection and the folding search. Expected values follow from what storeBoard
 * and createCards put in, so a change there shows up here.
 */
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import { openSecondWindow } from '../../../../../tests/page/secondWindow';
import { setStoredItems } from '../../../storage/board/storedItems';
import { createCards, readCards, storeBoard, TestBoard } from '../../TestBoard';

/**
 * The exact match matters: without it, "Select" would also find "Select Items" and "Select All".
 */
const button = (name: string) => page.getByRole('button', { name, exact: true });
/** The button in the header. The cards have such a button, too. */
const more = button('More').first();
/**
 * Matches a part of the name, and looks the entry up anew at each use, so it follows the clear
 * button through its changing texts.
 */
const entry = (name: string) => page.getByRole('menuitem', { name });
const panel = page.getByRole('dialog', { name: 'Layout' });

beforeEach(() => page.viewport(1280, 800));

/**
 * Needs a closed menu, since the button toggles it.
 */
async function openLayout() {
  await more.click();
  await entry('Layout').click();
}

/**
 * Sends half of a mouse press to the last menu entry, which is the clear button, so that a test
 * can let time pass between the halves. The event has to bubble because React listens at the root.
 */
function send(type: 'mousedown' | 'mouseup') {
  const clear = page.getByRole('menuitem').elements().at(-1);
  clear?.dispatchEvent(new MouseEvent(type, { bubbles: true }));
}

test('holding the button for a second clears the cards that were there when the press began', async () => {
  storeBoard({});
  await render(<TestBoard />);
  await more.click();
  // Fakes just these two timers, so that the hold takes no real time while everything else in the
  // browser goes on as usual.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });

  send('mousedown');
  // 900 ms is short of the 1000 ms hold, so the button still waits for its release.
  await vi.advanceTimersByTimeAsync(900);
  await expect.element(entry('Release to confirm')).toBeVisible();
  send('mouseup');
  await expect.element(page.getByText('Hold for a second')).toBeVisible();
  // Long enough for the first press to have cleared the board if its timer had survived the
  // release. All five cards are still there.
  await vi.advanceTimersByTimeAsync(1000);
  expect(readCards()).toHaveLength(5);

  send('mousedown');
  // Card 9 arrives after the press began. The function that clears was prepared at the mousedown,
  // so this card has to be the one that remains.
  setStoredItems((cards) => [{ id: 9, type: 'text', content: 'From elsewhere' }, ...cards]);
  await vi.advanceTimersByTimeAsync(1000);
  await expect.poll(() => readCards().map(({ id }) => id)).toEqual([9]);
  send('mouseup');
  await expect.element(entry('Workspace cleared')).toBeVisible();
  // The success text stays for 800 ms, then the menu closes and hands the focus back to its
  // button.
  await vi.advanceTimersByTimeAsync(800);
  await expect.element(page.getByRole('menu')).not.toBeInTheDocument();
  await expect.element(more).toHaveFocus();
});

test('the button says when nothing could be cleared, also after a held key', async () => {
  storeBoard({});
  await render(<TestBoard />);
  await more.click();
  // Every write to storage fails from here on, so the board must already be stored and rendered.
  vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
    throw new Error('full');
  });
  onTestFinished(() => void vi.restoreAllMocks());
  // ArrowUp goes to the last entry, and Enter stays down with repeated keydowns until it is let go
  // further below. The repeats must neither restart the hold nor begin another after the error.
  await userEvent.keyboard('{ArrowUp}{Enter>20}');
  await expect.element(entry('Release to confirm')).toHaveFocus();
  await expect.element(entry('Could not clear. Your content is safe. Try again.')).toBeVisible();
  // Letting go after the error changes nothing, and ArrowDown wraps from the last entry to the
  // first.
  await userEvent.keyboard('{/Enter}{ArrowDown}');
  await expect.element(entry('Layout')).toHaveFocus();
});

test('the tools disappear with the last card, and their menu is closed when they return', async () => {
  storeBoard({});
  await render(<TestBoard />);
  // Writes from another window, because a storage event reaches the other documents of an origin
  // but not the one that wrote.
  const write = (cards: readonly object[]) =>
    openSecondWindow().localStorage.setItem('nefo-pasteboard', JSON.stringify(cards));
  await more.click();
  write([]);
  await expect.element(more).not.toBeInTheDocument();
  await expect.element(page.getByRole('textbox', { name: /Search/ })).not.toBeInTheDocument();
  write(createCards(1));
  await expect.element(more).toHaveAttribute('aria-expanded', 'false');
});

// tileCount does double duty: 1 selects the large view, and it is also the expected number of
// shuffle tiles in the panel and of panels left open at the end.
test.each<[string, number, string, string]>([
  ['a board in its card', 0, '2', 'Text'],
  ['the large view', 1, '3', 'Just Text'],
])('the layout of %s', async (_view, tileCount, columns, textLabel) => {
  storeBoard({ columns: 3 });
  await render(<TestBoard isFullscreen={tileCount === 1} />);
  await openLayout();
  const slider = panel.getByRole('slider');
  await expect.element(slider).toHaveValue(columns);

  await panel.getByRole('button', { name: textLabel, exact: true }).click();
  await expect
    .element(panel.getByRole('button', { name: textLabel, exact: true }))
    .toHaveAttribute('aria-pressed', 'true');
  expect(panel.getByRole('button', { name: 'Shake it up' }).elements()).toHaveLength(tileCount);
  await panel.getByRole('switch').click();
  await expect.element(button('Reset Order')).toBeVisible();
  const tools = page.getByRole('button', { name: /^(Reset Order|Select Items)$/ }).elements();
  // The card shows shuffle before select, the large view select before shuffle. So the index is 1
  // - 0 = 1 in the card and 1 - 1 = 0 in the large view.
  expect(tools[1 - tileCount]?.ariaLabel).toBe('Select Items');

  // A press in the menu beside the large view's panel leaves the panel open.
  await more.click();
  await expect.poll(() => panel.elements().length).toBe(tileCount);

  // In the card the panel is already closed by now. In the large view it is open, and drops the
  // slider once no more than one column is allowed.
  await page.viewport(400, 800);
  await expect.element(slider).not.toBeInTheDocument();
});

test('Escape in the menu closes only the menu, but in the layout panel it also closes the large view', async () => {
  storeBoard({});
  await render(<TestBoard isFullscreen />);
  const large = page.getByRole('region', { name: 'Board' });
  await more.click();
  await userEvent.keyboard('{Escape}');
  await expect.element(more).toHaveFocus();
  await expect.element(large).toBeVisible();
  await openLayout();
  await userEvent.keyboard('{Escape}');
  await expect.element(panel).not.toBeInTheDocument();
  await expect.element(large).not.toBeInTheDocument();
});

test('all cards of a tab can be selected at once, if there are any', async () => {
  storeBoard({ tabs: ['Empty'] });
  await render(<TestBoard />);
  const tools = ['Copy selected', 'Move to Workspace', 'Delete selected'].map(button);
  const canAct = () => tools.map((tool) => !(tool.element() as HTMLButtonElement).disabled);
  await button('Select Items').click();
  // Select mode starts with nothing selected, so there is nothing to act on.
  expect(canAct()).toEqual([false, false, false]);
  await button('Select').first().click();
  await button('Select All').click();
  await expect.element(button('Deselect').first()).toHaveAttribute('aria-pressed', 'true');
  expect(canAct()).toEqual([true, true, true]);
  // This takes back the whole selection, not one card of it, as the disabled tools show.
  await button('Deselect').first().click();
  await expect.element(button('Select All')).toBeVisible();
  expect(canAct()).toEqual([false, false, false]);

  await page.getByRole('tab', { name: 'Empty' }).click();
  // With no card to select, the button keeps its name instead of turning into Deselect.
  await button('Select All').click();
  await expect.element(button('Select All')).toBeVisible();
  await button('Done').click();
  await expect.element(button('Select Items')).toBeVisible();
});

test('the search opens by its shortcut and stays open while it holds a text', async () => {
  storeBoard({});
  await render(<TestBoard />);
  const search = page.getByRole('textbox', { name: 'Cmd + F Search' });
  const width = () => (search.element() as HTMLElement).offsetWidth;
  expect(search.element().id).toBe('small-search-input');
  // The folded width. Once it holds a text, the field has to stay wider than 100 even without the
  // focus.
  expect(width()).toBe(28);
  await userEvent.keyboard('{Meta>}f{/Meta}tea');
  (search.element() as HTMLElement).blur();
  await expect.poll(width).toBeGreaterThan(100);
  await button('Clear').click();
  await expect.element(search).toHaveFocus();
  await expect.element(search).toHaveValue('');
});
