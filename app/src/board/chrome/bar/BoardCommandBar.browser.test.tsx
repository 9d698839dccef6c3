/*
 * Tests the command bar as part of the whole `TestBoard` in a real browser: they type, paste and
 * click, then look at the page or at the stored cards and tabs. Tests that need cards or tabs
 * store them before they render. Spies and changed globals are undone in `onTestFinished`, which
 * also runs when a test fails, so they do not reach the next one.
 */
import axe from 'axe-core';
import { expect, onTestFinished, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import type { PlaySound } from '../../../services/useSound';
import { createCards, readCards, storeBoard, TestBoard } from '../../TestBoard';

/**
 * Locators search the page anew whenever they are used, so they can be made before a board is
 * rendered.
 */
const composer = page.getByRole('textbox', { name: /Enter to send/ });
const button = (name: string) => page.getByRole('button', { name, exact: true });
const tab = (name: string | RegExp) => page.getByRole('tab', { name, exact: true });
const readTexts = () => readCards().map(({ content }) => content);
/**
 * Gives undefined, not an error, while no tabs are stored.
 */
const readTabs = () => JSON.parse(localStorage.getItem('nefo-pasteboard-tabs') ?? '{}').tabs;

function paste(text: string) {
  const clipboardData = new DataTransfer();
  clipboardData.setData('text/plain', text);
  // A browser inserts no text for a paste event made by a script, so whatever appears in the
  // composer was put there by the board's own handler.
  const event = new ClipboardEvent('paste', { clipboardData, bubbles: true, cancelable: true });
  composer.element().dispatchEvent(event);
}

// Each row holds the rule, the draft typed first, the pasted text, the texts of the stored cards
// and what is left in the composer. The first link is pasted with blanks around it, and its card
// has none.
test.each<[string, string, string, string[], string]>([
  ['a pasted link becomes a card at once', '', ' https://a.com/p ', ['https://a.com/p'], ''],
  [
    'a link that is pasted behind a text becomes part of it',
    'See ',
    'https://a.com/p',
    [],
    'See https://a.com/p',
  ],
  [
    'a pasted text with a link in it stays text',
    '',
    'See https://a.com/p',
    [],
    'See https://a.com/p',
  ],
])('%s', async (_rule, draft, pasted, added, left) => {
  // Without a connection, no answer about the link changes the card after this test.
  vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false);
  onTestFinished(() => void vi.restoreAllMocks());
  await render(<TestBoard />);
  await composer.click();
  if (draft) await userEvent.keyboard(draft);
  paste(pasted);
  await expect.element(composer).toHaveTextContent(left);
  expect(readTexts()).toEqual(added);
});

test('a pasted link that could not be stored stays in the composer', async () => {
  await render(<TestBoard />);
  await composer.click();
  // Storing starts to fail only after the board is rendered, so just the paste meets the error.
  vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
    throw new Error('full');
  });
  onTestFinished(() => void vi.restoreAllMocks());
  paste('https://a.com/p');
  await expect.element(composer).toHaveTextContent('https://a.com/p');
});

// The number is the count of stored cards: a line break made with Shift sends nothing, and neither
// does a draft of blanks.
test.each<[string, string, number]>([
  ['Enter', 'Tea{Enter}', 1],
  ['Enter with Ctrl', 'Tea{Control>}{Enter}{/Control}', 1],
  ['Enter with Shift', 'Tea{Shift>}{Enter}{/Shift}', 0],
  ['Enter after blanks', '  {Enter}', 0],
])('%s', async (_key, keys, sent) => {
  await render(<TestBoard />);
  await expect.element(button('Send')).toBeDisabled();
  await composer.click();
  await userEvent.keyboard(keys);
  expect(readTexts()).toHaveLength(sent);
});

// The bar counts the tab for all cards too and shows the button above five entries: four stored
// tabs make 5, five make 6.
test('from five tabs on, a button shows all of them', async () => {
  const cards = createCards(2, { partition: 'Reading' });
  const show = async (tabs: string[]) => {
    storeBoard({ cards, tabs });
    return await render(<TestBoard />);
  };
  const four = await show(['Reading', 'Home', 'Garden', 'Trips']);
  await expect.element(tab('Trips')).toBeInTheDocument();
  await expect.element(button('Expand All')).not.toBeInTheDocument();
  // Two boards on one page would make the locators match twice.
  await four.unmount();
  const five = await show(['Reading', 'Home', 'Garden', 'Trips', 'Books']);
  await expect.element(tab('Reading')).toHaveTextContent(/^Reading$/);
  await button('Expand All').click();
  // A tab that is not chosen shows its count only while the strip is expanded, and a count of zero
  // stays hidden: the two cards give "Reading2", and "Home" stays bare.
  await expect.element(tab(/^Reading/)).toHaveTextContent(/^Reading2$/);
  await expect.element(tab('Home')).toHaveTextContent(/^Home$/);
  await five.unmount();

  // Even with hundreds of tabs, the cards below must stay visible.
  await show(Array.from({ length: 300 }, (_, place) => `Tab ${place}`));
  await button('Expand All').click();
  await expect.element(tab('Tab 299')).toBeInTheDocument();
  const strip = tab('Tab 299').element().closest('[data-left] > div') as HTMLElement;
  // The expanded strip has to stop growing below 40% of the window's height, however many tabs it
  // holds.
  expect(strip.offsetHeight / window.innerHeight).toBeLessThan(0.4);
});

test('a finger opens the menu of the chosen tab by a button', async () => {
  // Makes the window look like one with touch before the board renders. The key has to exist; its
  // value may be null.
  Object.assign(window, { ontouchstart: null });
  onTestFinished(() => void Reflect.deleteProperty(window, 'ontouchstart'));
  storeBoard({ tabs: ['Reading', 'Home'] });
  await render(<TestBoard />);
  // The tab for all cards is active at first, and it cannot be managed.
  await expect.element(page.getByRole('button', { name: /^Manage/ })).not.toBeInTheDocument();
  await tab('Home').click();
  await button('Manage tag “Home”').click();
  await expect.element(button('Rename')).toBeVisible();
});

test('a selected tab is scrolled into view, clear of the faded edge', async () => {
  storeBoard({ tabs: Array.from({ length: 30 }, (_, index) => `Tab number ${index}`) });
  const playSound = vi.fn() as unknown as PlaySound;
  await render(<TestBoard playSound={playSound} />);
  // Waits until the strip has noticed that it overflows to the right and is still at its left end.
  await expect
    .poll(() => document.querySelector('[data-left=false][data-right=true]'))
    .toBeTruthy();
  const strip = document.querySelector('[data-right=true] > div') as HTMLElement;
  // Uses the element's own click, because a locator's click would scroll the tab into view by
  // itself and the test would prove nothing.
  (tab('Tab number 12').element() as HTMLElement).click();
  const gap = () =>
    strip.getBoundingClientRect().right -
    tab('Tab number 12').element().getBoundingClientRect().right;
  // The tab comes to rest 32 pixels before the strip's right edge, not flush with it.
  await expect.poll(() => Math.round(gap())).toBe(32);
  expect(playSound).toHaveBeenCalledWith('click');
  await expect.poll(() => strip.parentElement?.dataset.left).toBe('true');

  const before = strip.scrollLeft;
  await button('Scroll tabs left').click();
  // The distance as a share of the visible width: a strip 500 pixels wide has to move by 350,
  // which is 0.7.
  const step = () => (before - strip.scrollLeft) / strip.clientWidth;
  await expect.poll(step).toBeCloseTo(0.7);
});

test('leaving the field for a new tab creates the tab, unless the field is empty or was left by Escape', async () => {
  await render(<TestBoard />);
  const field = page.getByRole('textbox', { name: 'New tag...' });
  await button('New Tag').click();
  // A click elsewhere takes the focus from the empty field, which closes without a new tab.
  await composer.click();
  await expect.element(field).not.toBeInTheDocument();

  await button('New Tag').click();
  await userEvent.keyboard('Trips{Escape}');
  await expect.element(field).not.toBeInTheDocument();
  await expect.element(tab('Trips')).not.toBeInTheDocument();

  await button('New Tag').click();
  // Escape closed the field but kept its text, so one more character completes "Trips" to
  // "Trips!".
  await userEvent.keyboard('!');
  await composer.click();
  await expect.poll(readTabs).toEqual(['Trips!']);

  await button('New Tag').click();
  // The Tab key creates the tab, chooses it and moves on to the composer, where the rest of the
  // typing lands.
  await userEvent.keyboard('Home{Tab}Rake');
  await expect.element(tab('Home')).toHaveAttribute('aria-selected', 'true');
  await expect.element(composer).toHaveTextContent('Rake');
});

test('the archive can be filtered by its cards’ tabs, and has no composer', async () => {
  const archivedAt = '2026-09-01T00:00:00.000Z';
  // By place: a card archived without a tab, a card whose whole tab is archived, and an archived
  // card whose tab no longer exists.
  const places = [{ archivedAt }, { partition: 'Old' }, { partition: 'Gone', archivedAt }];
  storeBoard({ cards: createCards(3).map((card, place) => ({ ...card, ...places[place] })) });
  localStorage.setItem('nefo-pasteboard-archived-tabs', '{"tabs":["Empty","Old"],"updatedAt":1}');
  await render(<TestBoard />);
  await button('History').click();
  const tabs = page.getByRole('tablist', { name: 'Filter by original partition' }).getByRole('tab');
  // Stored archived tabs lead, even the empty one, then the other names in the order of the cards.
  // The first count is their sum, 0 + 1 + 1 + 1.
  expect(tabs.elements().map(({ textContent }) => textContent)).toEqual([
    'All3',
    'Empty0',
    'Old1',
    'Unpartitioned1',
    'Gone1',
  ]);
  await expect.element(page.getByRole('status')).toHaveTextContent(/^Archive to keep Board clear/);
  expect(composer.elements()).toHaveLength(0);

  // "Gone" is in no list of tabs any more, so there is nothing to manage; "Old" still is.
  await tab(/^Gone/).click();
  await expect.element(button('Manage archived partition “Gone”')).not.toBeInTheDocument();
  await tab(/^Old/).click();
  await expect.element(button('Manage archived partition “Old”')).toBeVisible();
});

test('the menu of a tab opens above the pointer, and gives the focus back to it', async () => {
  storeBoard({ tabs: ['Reading', 'Home'] });
  await render(<TestBoard />);
  await tab('Home').click({ button: 'right' });
  const menu = page.getByRole('group', { name: 'More' });
  await expect.element(button('Rename')).toHaveFocus();
  const { bottom } = menu.element().getBoundingClientRect();
  // The menu's lower edge must lie higher than the tab's, so it cannot have opened downwards.
  expect(bottom).toBeLessThan(tab('Home').element().getBoundingClientRect().bottom);
  await userEvent.keyboard('{ArrowUp}{Escape}');
  await expect.element(tab('Home')).toHaveFocus();
  await expect.element(menu).not.toBeInTheDocument();
});

test.each([false, true])(
  'everything has a name and its place (large view: %s)',
  async (isFullscreen) => {
    storeBoard({ tabs: ['Reading', 'Home'] });
    await render(<TestBoard isFullscreen={isFullscreen} />);
    await expect.element(tab(/^All/)).toBeVisible();
    // Text that is still fading in has a weaker contrast, which the check would report.
    await Promise.all(document.getAnimations().map(({ finished }) => finished));
    // The two rules that are switched off concern a complete page, and this is only a part of one.
    const { violations } = await axe.run(document.body, {
      rules: { region: { enabled: false }, 'page-has-heading-one': { enabled: false } },
    });
    // Compares readable lines instead of a count, so a failure names the rule and the element.
    expect(
      violations.flatMap(({ id, nodes }) => nodes.map(({ html }) => `${id}: ${html}`)),
    ).toEqual([]);
  },
);
