import type { Locator, Page } from 'playwright';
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
  /** The texts that were changed since the page was loaded. Their forms may still be open. */
  changed: Set<string>;
};

/** The dashboard shows both the board and the task list. */
export const PATHS = ['/', '/', '/board', '/board', '/board', '/brain-dump', '/calendar'];
/** On a busy machine, a page takes its time. */
const LOADING = { timeout: 60_000 };
/** Of two texts that windows store in one field within this time, only one may stay. */
const APART_MS = 1000;

export async function openWindow(story: Story, name: string, path = '/board'): Promise<Page> {
  const page = await story.openPage();
  story.nameWindow(page, name);
  page.setDefaultTimeout(5000);
  // With a full storage, Tavrin asks: the user deletes nothing for good, and stays if something is not stored.
  page.on('dialog', (dialog) => void dialog.dismiss().catch(() => {}));
  await page.goto(path, LOADING);
  await page.waitForFunction(isLoaded, null, LOADING);
  return page;
}

export async function reload({ page, changed }: User) {
  const isLeft = await Promise.race([page.reload(LOADING), page.waitForEvent('dialog', LOADING)]);
  if (isLeft) await page.waitForFunction(isLoaded, null, LOADING);
  changed.clear();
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

type Point = { x: number; y: number };

/** Presses something with the mouse, or on a phone with a finger. */
export async function touch(user: User, target: Locator, times = 1, position?: Point) {
  await target.click({ position, trial: true });
  const box = await target.boundingBox();
  if (!box) return;
  const { x, y } = position ?? { x: box.width / 2, y: box.height / 2 };
  await touchAt(user, { x: box.x + x, y: box.y + y }, times);
}

/** Presses there, whatever the press before has brought to that place. */
export async function touchAt({ page, story }: User, { x, y }: Point, times = 1) {
  await page.mouse.move(x, y);
  for (let clickCount = 1; clickCount <= times; clickCount++) {
    if (clickCount > 1) await page.waitForTimeout(80);
    if (story.isPhone) {
      await page.touchscreen.tap(x, y);
    } else {
      await page.mouse.down({ clickCount });
      await page.mouse.up({ clickCount });
    }
  }
}

/** Drags with the mouse, or on a phone with a finger that first rests on what it drags. */
export async function drag({ page, story }: User, from: Locator, to: Locator) {
  await from.scrollIntoViewIfNeeded();
  const start = await findCentre(from);
  if (!story.isPhone) {
    await page.mouse.move(start.x, start.y);
    await page.mouse.down();
  }
  const input = await page.context().newCDPSession(page);
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...touchPoints: Point[]) =>
    input.send('Input.dispatchTouchEvent', { type, touchPoints });
  if (story.isPhone) await touch('touchStart', start);
  await page.waitForTimeout(300);
  for (let step = 1; step <= 6; step++) {
    // What lies below may move apart for the drag.
    const end = await findCentre(to);
    const x = start.x + ((end.x - start.x) * step) / 6;
    const y = start.y + ((end.y - start.y) * step) / 6;
    await (story.isPhone ? touch('touchMove', { x, y }) : page.mouse.move(x, y));
    await page.waitForTimeout(30);
  }
  await (story.isPhone ? touch('touchEnd') : page.mouse.up());
  await input.detach();
}

async function findCentre(target: Locator): Promise<Point> {
  const box = await target.boundingBox();
  if (!box) throw new Error('What is dragged, or its place, is out of sight');
  return { x: box.x + box.width / 2, y: box.y + box.height / 2 };
}

/** Writes words where the caret is. Answers false if the keys go nowhere. */
export async function write({ page, name, pick, story, step }: User, count = pick([1, 2, 3]) ?? 1) {
  for (let left = count; left > 0; left--) {
    // Other windows may change something while the user thinks.
    if (left < count) await page.waitForTimeout(pick([0, 0, 300, 1500]) ?? 0);
    const place = story.countWord();
    const way = pick(['type', 'type', 'type', 'paste', 'compose']);
    const digits = way === 'compose' ? '零一二三四五六七八九' : '0123456789';
    const word = `w${name}${place.replace(/\d/g, (digit) => digits[+digit] ?? '')}`;
    if (way === 'compose') await compose(page, word);
    else if (way === 'paste') await paste(page, `- First line\n- ${word}\n\nLast line`);
    else await page.keyboard.type(` ${word}`, { delay: pick([10, 20, 30]) });
    // If another window has closed the form meanwhile, the user sees that the keys go nowhere.
    const isSeen = await page.evaluate((word) => {
      const field = document.activeElement;
      if (!(field instanceof HTMLInputElement)) return field?.textContent?.includes(word);
      // Nobody misses what they have searched for.
      return field.value.includes(word) && !/search/i.test(field.ariaLabel ?? field.placeholder);
    }, word);
    if (!isSeen) return false;
    story.words.set(word, step);
  }
  return true;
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

export async function pastePicture(page: Page) {
  await page.evaluate(async () => {
    const canvas = new OffscreenCanvas(20, 20);
    canvas.getContext('2d')?.fillRect(5, 5, 10, 10);
    const picture = await canvas.convertToBlob({ type: 'image/png' });
    await navigator.clipboard.write([new ClipboardItem({ 'image/png': picture })]);
  });
  await page.keyboard.press('Control+v');
}

async function paste(page: Page, text: string) {
  await page.evaluate((text) => navigator.clipboard.writeText(text), text);
  await page.keyboard.press('Control+v');
}

/** Notes which text the user is about to change. */
export function startChange(user: User, field: string) {
  user.field = field;
  user.changed.add(field);
}

/** Waits before the user stores a text that another window has stored just now. */
export async function keepApart({ field, story: { stored }, page }: User) {
  if (!field) return;
  const pause = (stored.get(field) ?? 0) + APART_MS - Date.now();
  stored.set(field, Date.now() + Math.max(0, pause));
  if (pause > 0) await page.waitForTimeout(pause);
}
