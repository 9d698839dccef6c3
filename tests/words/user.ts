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
  /** The text that the user changes. Whatever is done next stores it. */
  field?: string | undefined;
};

/** On a busy machine, a page takes its time. */
const LOADING = { timeout: 60_000 };
/** Of two texts that windows store in one field within this time, only one may stay. */
const APART_MS = 1000;

export async function openWindow(story: Story, name: string, path = '/board'): Promise<Page> {
  const page = await story.profile.newPage();
  story.windows.set(page, name);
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
  const end = Promise.race([
    page.waitForEvent('close', LOADING),
    page.waitForEvent('dialog', LOADING),
  ]);
  await page.close({ runBeforeUnload: true });
  await end;
  if (page.isClosed()) return true;
  // The answer takes a moment to reach the page.
  await page.waitForTimeout(200);
  return false;
}

/** Takes away what filled the storage. */
export const freeStorage = (page: Page) =>
  page.evaluate(() => {
    for (const key of Object.keys(localStorage)) {
      if (/^(x|\d+-\d+)$/.test(key)) localStorage.removeItem(key);
    }
  });

/** Types words where the caret is. */
export async function write({ page, name, pick, story }: User, count = pick([1, 2, 3]) ?? 1) {
  for (let left = count; left > 0; left--) {
    const word = story.createWord(name);
    await page.keyboard.type(` ${word}`, { delay: pick([10, 20, 30]) });
    // If another window has closed the form meanwhile, the user sees that the keys go nowhere.
    const isSeen = await page.evaluate((word) => {
      const field = document.activeElement;
      return (field instanceof HTMLInputElement ? field.value : field?.textContent)?.includes(word);
    }, word);
    if (!isSeen) return;
    story.addWord(word);
  }
}

/** Waits before the user stores a text that another window has stored just now. */
export async function keepApart({ field, story: { stored }, page }: User) {
  if (!field) return;
  const pause = (stored.get(field) ?? 0) + APART_MS - Date.now();
  stored.set(field, Date.now() + Math.max(0, pause));
  if (pause > 0) await page.waitForTimeout(pause);
}
