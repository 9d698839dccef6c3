/*
 * Lists measurable actions, each split into a `prepare` that sets the page up and a `press` that
 * is the action itself. Entries build on one another: pinning and undoing need a card whose text
 * an earlier entry typed, so their order matters.
 */
import type { Page } from 'playwright';
import type { Press } from './main';
import { BY_HAND } from './paint';

const CARDS = 'nefo-pasteboard';
const TRASH = 'nefo-trash-bin';

/** Actions on the board's own page, with a thousand cards of all kinds. */
export const BOARD_PRESSES: Press[] = [
  {
    what: 'a keystroke on the board',
    lists: [],
    prepare: (page) => composer(page).focus(),
    press: (page) => page.keyboard.press('a'),
  },
  {
    what: 'a keystroke in its search',
    lists: [],
    // Typing goes to whatever has the focus, so the search must take it from the composer, which
    // is emptied of earlier letters.
    prepare: async (page) => {
      await composer(page).fill('');
      await page.locator('#small-search-input').focus();
    },
    press: (page) => page.keyboard.press('e'),
  },
  {
    what: 'switching its tab',
    lists: [],
    goal: 50,
    // The search may still hold letters, and an earlier round leaves Reading selected. Without the
    // return to the first tab, the press would switch nothing.
    prepare: async (page) => {
      await page.locator('#small-search-input').fill('');
      await rest(page);
      await page.getByRole('tab').first().click();
      await rest(page);
    },
    press: (page) => page.getByRole('tab', { name: 'Reading' }).click(BY_HAND),
  },
  {
    what: 'adding a card',
    lists: [CARDS],
    prepare: (page) => composer(page).fill('Tea for the guests'),
    press: (page) => page.keyboard.press('Enter'),
  },
  {
    what: 'pinning a card',
    lists: [CARDS],
    prepare: openMenu,
    // Either label fits, since an earlier press may have pinned the card already.
    press: (page) => page.getByRole('menuitem', { name: /^(Pin|Unpin)$/ }).click(BY_HAND),
  },
  {
    what: 'deleting a card',
    lists: [CARDS, TRASH],
    // Adds a card of its own, so repeated deletions do not run out of cards.
    prepare: async (page) => {
      await composer(page).fill('Nobody refers to this');
      await page.keyboard.press('Enter');
      await openMenu(page);
    },
    press: (page) => page.getByRole('menuitem', { name: 'Delete' }).click(BY_HAND),
  },
  {
    what: 'undoing that',
    lists: [CARDS],
    // The deletion belongs to the preparation, so the press consists of the click on Undo alone.
    prepare: async (page) => {
      await openMenu(page);
      await page.getByRole('menuitem', { name: 'Delete' }).click();
      await rest(page);
    },
    press: (page) => page.getByRole('button', { name: 'Undo' }).click(BY_HAND),
  },
];

/** Opening the large board from its card on the dashboard, and closing it. */
export const LARGE_BOARD_PRESSES: Press[] = [
  {
    what: 'opening the large board',
    lists: [],
    goal: 50,
    prepare: async (page) => {
      await page.keyboard.press('Escape');
      await rest(page);
    },
    press: openLarge,
  },
  {
    what: 'closing it',
    lists: [],
    goal: 50,
    prepare: async (page) => {
      // An earlier round's Escape has closed the board, so it is reopened if the count is 0.
      if (!(await page.locator('[data-board-fullscreen]').count())) await openLarge(page);
      await rest(page);
    },
    press: (page) => page.keyboard.press('Escape'),
  },
];

const composer = (page: Page) => page.locator('[data-board-mention=boardInput]');

/**
 * Must stay a hoisted function, like `openMenu`: the lists above read both while the module loads,
 * when a `const` down here would still throw.
 */
function openLarge(page: Page) {
  return page.locator('[data-dashboard-card=pasteboard] .module-title-toggle').click(BY_HAND);
}

/** Opens the menu of the newest card that is not pinned. No other record refers to it. */
async function openMenu(page: Page) {
  await rest(page);
  const card = page
    .getByRole('article')
    .filter({ hasText: /Tea for|Nobody/ })
    .first();
  await card.hover();
  await card.locator('[data-board-item-menu]').click();
}

/** Waits for the end of animations and delayed work, which would count for the next action. */
const rest = (page: Page) => page.waitForTimeout(600);
