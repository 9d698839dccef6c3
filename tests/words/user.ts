import type { Page } from 'playwright';
import { isLoaded } from '../page/isLoaded';
import type { PickOne } from '../sync/pickFrom';
import type { Story } from './createStory';

/** Somebody who works in one window. If it is closed, the user opens another one. */
export type User = {
  name: string;
  story: Story;
  pick: PickOne;
  page: Page;
  /** What the user is doing, and since when. */
  step: string;
  /** The text that the user changes. Whatever is done next stores it. */
  field?: string | undefined;
};

/** The dashboard shows both the board and the task list. */
export const PATHS = ['/', '/board', '/board', '/brain-dump', '/calendar'];
/** On a busy machine, a page takes its time. */
const LOADING = { timeout: 60_000 };
/** Of two texts that windows store in one field within this time, only one may stay. */
const APART_MS = 1000;

export async function openWindow(story: Story, name: string, path = '/board'): Promise<Page> {
  const page = await story.profile.newPage();
  story.nameWindow(page, name);
  page.setDefaultTimeout(5000);
  // With a full storage, Tavrin asks: the user deletes nothing for good, and stays if something is not stored.
  page.on('dialog', (dialog) => void dialog.dismiss().catch(() => {}));
  await page.goto(path, LOADING);
  await page.waitForFunction(isLoaded, null, LOADING);
  return page;
}

export async function reload({ page }: User) {
  const isLeft = await Promise.race([page.reload(LOADING), page.waitForEvent('dialog', LOADING)]);
  if (isLeft) await page.waitForFunction(isLoaded, null, LOADING);
}

/** Answers false if the user was asked, and has stayed. */
export async function closeWindow({ page }: User): Promise<boolean> {
  const ends = [page.waitForEvent('close', LOADING), page.waitForEvent('dialog', LOADING)];
  await Promise.all([Promise.race(ends), page.close({ runBeforeUnload: true })]);
  // The answer takes a moment to reach the page.
  if (!page.isClosed()) await page.waitForTimeout(200);
  return page.isClosed();
}

/** Takes away what filled the storage. */
export const freeStorage = (page: Page) =>
  page.evaluate(() => {
    for (const key of Object.keys(localStorage)) {
      if (/^(x|\d+-\d+)$/.test(key)) localStorage.removeItem(key);
    }
  });

/** Types words where the caret is, some of them in Chinese. */
export async function write({ page, name, pick, story, step }: User, count = pick([1, 2, 3]) ?? 1) {
  for (let left = count; left > 0; left--) {
    const place = story.countWord();
    const isChinese = pick([true, false, false, false]);
    const word = `w${name}${isChinese ? place.replace(/\d/g, (digit) => '零一二三四五六七八九'[+digit] ?? '') : place}`;
    if (isChinese) await compose(page, word);
    else await page.keyboard.type(` ${word}`, { delay: pick([10, 20, 30]) });
    // If another window has closed the form meanwhile, the user sees that the keys go nowhere.
    const isSeen = await page.evaluate((word) => {
      const field = document.activeElement;
      return (field instanceof HTMLInputElement ? field.value : field?.textContent)?.includes(word);
    }, word);
    if (!isSeen) return;
    story.words.set(word, step);
  }
}

/** Writes as with an input method, which shows Latin letters until the user has chosen the characters. */
async function compose(page: Page, text: string) {
  const input = await page.context().newCDPSession(page);
  for (const letters of ['l', 'li', 'ling']) {
    const end = letters.length;
    await input.send('Input.imeSetComposition', {
      text: letters,
      selectionStart: end,
      selectionEnd: end,
    });
    await page.waitForTimeout(20);
  }
  await input.send('Input.insertText', { text });
  await input.detach();
}

/** Waits before the user stores a text that another window has stored just now. */
export async function keepApart({ field, story: { stored }, page }: User) {
  if (!field) return;
  const pause = (stored.get(field) ?? 0) + APART_MS - Date.now();
  stored.set(field, Date.now() + Math.max(0, pause));
  if (pause > 0) await page.waitForTimeout(pause);
}
