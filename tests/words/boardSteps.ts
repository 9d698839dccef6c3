import type { Locator } from 'playwright';
import { fillStorage } from '../page/fillStorage';
import {
  closeWindow,
  freeStorage,
  keepApart,
  openWindow,
  pastePicture,
  reload,
  startChange,
  touch,
  touchAt,
  type User,
  write,
} from './user';

/** Something that a user does. Answers false if it is not possible now. */
export type Step = (user: User) => Promise<unknown>;

/** Only so many cards and thoughts are edited, so that two windows often edit the same. */
const MEETING_PLACES = 3;

export const WRITING_STEPS: Record<string, Step> = {
  async 'write a card'(user) {
    if (!(await press(user, 'textbox', /^(Enter to send|Type to capture)/))) return false;
    await user.page.keyboard.press('Control+End');
    await write(user);
    if (user.pick([true, true, false])) await user.page.keyboard.press('Enter');
  },
  async 'edit a card'(user) {
    const card = await pickCard(user);
    if (!card) return false;
    const field = card.getByRole('textbox', { name: 'Content details' });
    // The first press may close another form, which moves the card away.
    for (let tries = 0; tries < 3 && !(await field.count()); tries++) {
      await touch(user, card, 2, { x: 40, y: 14 });
    }
    if (!(await field.count())) return false;
    startChange(user, (await card.getAttribute('id')) ?? '');
    if (user.pick([true, false])) await press(user, 'button', 'Expand');
    await writeMore(user);
  },
  async 'add a thought'(user) {
    const card = await pickCard(user);
    if (!card) return false;
    // The form may still be open.
    const field = card.getByRole('textbox', { name: 'Capture a thought…' }).first();
    const button = card.getByRole('button', { name: 'Add a thought' });
    await touch(user, (await field.count()) ? field : button);
    await writeMore(user);
  },
  async 'edit a thought'(user) {
    const view = await lookAt(user);
    const thoughts = await view.getByRole('button', { name: /^Edit \d+$/ }).all();
    const thought = user.pick(thoughts.slice(0, MEETING_PLACES));
    if (!thought) return false;
    const id = await thought.locator('..').getAttribute('data-thought-id');
    await thought.press('Enter');
    startChange(user, id ?? '');
    await writeMore(user);
  },
};

export const BOARD_STEPS: Record<string, Step> = {
  async 'add a tab'(user) {
    if (!(await press(user, 'button', 'New Tag'))) return false;
    await write(user, 1);
    await user.page.keyboard.press('Enter');
  },
  async 'rename a tab'(user) {
    const tab = await pickTab(user);
    if (!tab) return false;
    await tab.click({ button: 'right' });
    await user.page.getByRole('button', { name: 'Rename' }).click();
    await user.page.getByRole('dialog').getByRole('textbox').press('End');
    startChange(user, 'tabs');
    await write(user, 1);
    await keepApart(user);
    await user.page.keyboard.press('Enter');
  },
  async 'choose a tab'(user) {
    const tab = await pickTab(user);
    if (!tab) return false;
    await touch(user, tab);
  },
  async 'archive a tab'(user) {
    const tab = await pickTab(user);
    if (!tab) return false;
    await tab.click({ button: 'right' });
    await user.page.getByRole('button', { name: 'Archive', exact: true }).click();
    await user.page.getByRole('dialog').getByRole('button', { name: 'Archive' }).click();
  },
  async 'delete a tab'(user) {
    const tab = await pickTab(user);
    if (!tab) return false;
    const name = await tab.innerText();
    await tab.click({ button: 'right' });
    await user.page.getByRole('button', { name: 'Delete', exact: true }).click();
    await user.page.getByRole('dialog').getByRole('button', { name: 'Delete' }).click();
    // The name is deleted, but no card.
    for (const word of user.story.words.keys()) {
      if (name.includes(word)) user.story.words.delete(word);
    }
  },
  'show all cards': (user) => press(user, 'tab', /^All/),
  async 'move a card'(user) {
    if (!(await openMenu(user, 'Move to Workspace'))) return false;
    const tabs = user.page.getByRole('dialog').getByRole('listitem').getByRole('button');
    await user.pick(await tabs.all())?.click();
  },
  'pin a card': (user) => openMenu(user, /^(Pin|Unpin)$/),
  'archive a card': (user) => openMenu(user, 'Archive'),
  'look at the archive': (user) => press(user, 'button', /^History/),
  'take a card back': (user) => openMenu(user, /^(Move back|Restore)/),
  async 'choose several cards'(user) {
    if (!(await press(user, 'button', 'Select Items'))) return false;
    for (const card of (await listCards(user)).slice(0, 2)) await touch(user, card);
    const what = user.pick(['Copy selected', 'Move to Workspace', 'Delete selected']) ?? '';
    user.step += ` (${what})`;
    await press(user, 'button', what);
    const answers = user.page.getByRole('dialog').getByRole('button');
    await user.pick(await answers.filter({ hasNotText: /Cancel|Create/ }).all())?.click();
    await press(user, 'button', 'Done');
  },
  async 'change what the board shows'(user) {
    if (!(await press(user, 'button', 'More'))) return false;
    await user.page.getByRole('menuitem', { name: 'Layout' }).click();
    const panel = user.page.getByRole('dialog', { name: 'Layout' });
    await user.pick(await panel.getByRole('button').or(panel.getByRole('switch')).all())?.click();
    await user.page.keyboard.press('Escape');
  },
  async 'delete a card'(user) {
    if (!(await openMenu(user, 'Delete'))) return false;
    // Asked if other cards lead to this one.
    const confirm = user.page.getByRole('dialog').last().getByRole('button', { name: 'Delete' });
    if (await confirm.count()) await confirm.click();
  },
  'open the page of a card': (user) => openMenu(user, 'Open standalone page'),
  'go back to the board': (user) => press(user, 'button', 'Back to Board'),
  'open a link': (user) => press(user, 'link', 'Card 1'),
  'close the preview': (user) => press(user, 'button', 'Close'),
  'change the size of the board': (user) => press(user, 'button', /^Board( Zen Mode)?$/),
  async undo(user) {
    const undo = user.page.getByRole('button', { name: 'Undo' });
    if (!(await undo.count())) return false;
    await takeBack(user, () => undo.click());
  },
  async 'undo with a key'(user) {
    // In a field, the key takes back what was typed there.
    if (await user.page.evaluate(() => document.activeElement !== document.body)) return false;
    await takeBack(user, () => user.page.keyboard.press('Control+z'));
    if (user.pick([true, false])) await user.page.keyboard.press('Control+Shift+z');
  },
  async redo({ page }) {
    const redo = page.getByRole('button', { name: 'Redo' });
    if (!(await redo.count())) return false;
    await redo.click();
  },
  async search(user) {
    const field = (await lookAt(user)).getByRole('textbox', { name: /Search$/ });
    if (!(await field.count())) return false;
    await field.fill((await field.inputValue()) ? '' : 'w');
  },
};

/** What people do in a hurry. If there is a caret afterwards, they go on writing. */
export const HASTY_STEPS: Record<string, Step> = {
  async 'press something twice'(user) {
    const things = (await lookAt(user)).locator('article').locator('p, button');
    const thing = user.pick((await things.all()).slice(0, 20));
    if (!thing) return false;
    user.step += ` (${(await thing.getAttribute('aria-label')) ?? (await thing.innerText())})`;
    await touch(user, thing, 2);
    await writeOn(user);
  },
  async 'press anywhere'(user) {
    const { width = 0, height = 0 } = user.page.viewportSize() ?? {};
    const [x, y] = [user.pick(PLACES) ?? 0, user.pick(PLACES) ?? 0];
    const times = user.pick([1, 2]) ?? 1;
    const place = { x: x * width, y: y * height };
    // Only the step `undo` knows which words a press on it takes back.
    if (await isUndo(user, place)) return false;
    user.step += ` (${x} ${y}, ${times} times)`;
    await touchAt(user, place, times);
    await writeOn(user);
  },
  async 'change the size of the form'(user) {
    if (!(await press(user, 'button', /^(Expand|Collapse)$/))) return false;
    await write(user);
  },
  async 'paste a picture while writing'(user) {
    if (!(await write(user))) return false;
    await pastePicture(user.page);
    await write(user);
  },
  async 'undo and redo while writing'(user) {
    if (!(await write(user))) return false;
    // For a moment after an input method has finished, keys may still belong to it. Nobody is that fast.
    await user.page.waitForTimeout(100);
    await user.page.keyboard.press('Control+z');
    await user.page.keyboard.press('Control+Shift+z');
  },
};

const isUndo = ({ page }: User, place: { x: number; y: number }) =>
  page.evaluate(
    ({ x, y }) => document.elementFromPoint(x, y)?.closest('button')?.textContent === 'Undo',
    place,
  );

async function writeOn(user: User) {
  // Two presses on a word select it, and typing there would replace or split it.
  await user.page.keyboard.press('Control+End');
  await write(user);
}

/** Shares of the window. Above them are links to other pages. */
const PLACES = [0.15, 0.25, 0.35, 0.45, 0.55, 0.65, 0.75, 0.85, 0.95];

export const WINDOW_STEPS: Record<string, Step> = {
  reload,
  async 'reload all windows'({ story: { users } }) {
    // Each window stores its open forms, and of two versions of a text only one may stay.
    const changed = users.flatMap((user) => [...user.changed]);
    if (new Set(changed).size < changed.length) return false;
    await Promise.all(users.map(reload));
  },
  async 'close the window'(user) {
    if (!(await closeWindow(user))) return;
    user.changed.clear();
    user.page = await openWindow(user.story, user.name, user.pick(user.story.paths));
  },
  async 'write with a full storage'(user) {
    await user.page.evaluate(fillStorage);
    try {
      for (let left = 3; left > 0; left--) {
        await user.pick(Object.values(WRITING_STEPS))?.(user);
        await keepApart(user);
      }
    } finally {
      await freeStorage(user.page);
    }
  },
};

/** What the user can reach: an open preview or large view covers everything else. */
export async function lookAt({ page }: User): Promise<Locator> {
  const dialog = page.getByRole('dialog').last();
  return (await dialog.count()) ? dialog : page.getByRole('main');
}

export async function press(
  user: User,
  role: 'button' | 'link' | 'tab' | 'textbox',
  name: string | RegExp,
) {
  const target = (await lookAt(user)).getByRole(role, { name, exact: true }).first();
  if (!(await target.count())) return false;
  await touch(user, target);
  return true;
}

const pickCard = async (user: User) => user.pick(await listCards(user));

async function listCards(user: User): Promise<Locator[]> {
  const view = await lookAt(user);
  // A preview is an article as well, around its card.
  const cards = view.getByRole('article').filter({ hasNot: user.page.getByRole('article') });
  return (await cards.all()).slice(0, MEETING_PLACES);
}

async function pickTab(user: User): Promise<Locator | undefined> {
  const tabs = (await lookAt(user)).getByRole('tab');
  return user.pick((await tabs.all()).slice(1));
}

/** Chooses an entry in the menu of a card. */
async function openMenu(user: User, name: string | RegExp) {
  const card = await pickCard(user);
  if (!card) return false;
  await touch(user, card.getByRole('button', { name: 'More' }));
  await touch(user, user.page.getByRole('menuitem', { name, exact: true }));
  return true;
}

/**
 * The window takes back its own change, and only the words that were typed there may go with it. After a name was
 * changed in mid-sentence, the key belongs to the sentence again, of which only a draft is stored.
 */
async function takeBack({ name, story }: User, undo: () => Promise<unknown>) {
  const places = [/^nefo-(pasteboard|.*tasks)/, /^nefo-(pasteboard|.*tasks)|draft/];
  const find = () => Promise.all(places.map((keys) => story.findMissing(keys)));
  const before = await find();
  await undo();
  for (const [index, taken] of (await find()).entries()) {
    for (const word of taken) {
      if (!before[index]?.includes(word) && word.startsWith(`w${name}`)) story.words.delete(word);
    }
  }
}

/** Adds words to the text in the open form, and either stores it or leaves it open. */
async function writeMore(user: User) {
  const { page, pick } = user;
  await page.keyboard.press(pick(['Control+End', 'Control+End', 'Control+Home']) ?? '');
  await write(user);
  if (pick([true, false])) return;
  await keepApart(user);
  await page.keyboard.press('Control+Enter');
}
