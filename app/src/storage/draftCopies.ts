import { createUuid } from '../utils/createUuid';
import { keepOverflow } from './draftOverflow';
import { keepPictures, splitPictures } from './draftPictures';
import { writeDrafts } from './draftRoom';
import { holdLock } from './holdLock';
import { quietStorage } from './quietStorage';
import { readText } from './storedText';

/** The texts of a page that were written but not sent yet, by their keys. */
export type Drafts = Record<string, string>;

/** A page that closes leaves its drafts under a key that begins with this. */
export const CLOSED = 'nefo-closed-page-';
/**
 * An open page keeps a copy of its drafts under such a key, in case it crashes. As long as it lives, it holds
 * a lock of the same name.
 */
export const OPEN = 'nefo-open-page-';
/** Whether page storage keeps a page's drafts, or their pictures, under the key. */
export const isCopyOfDrafts = (key: string) => key.includes(OPEN) || key.includes(CLOSED);
/** Tells the next page of the same tab under which key its drafts were put aside. */
const LEFT = 'nefo-left-page';

const isDraft = (key: string) => key.includes('draft');
/** Whether a key of this tab holds a draft, or tells where their copy is. */
export const isOfDrafts = (key: string) => isDraft(key) || key === LEFT;

export const readOwn = (): Drafts =>
  Object.fromEntries(Object.entries(sessionStorage).filter(([key]) => isDraft(key)));

/**
 * Copies this tab's drafts to the storage that all windows share. Answers false when there is no room for all of
 * them: then at least the texts are copied, without their pictures.
 */
export function putAside(name = CLOSED + createUuid()): boolean {
  const drafts = readOwn();
  if (!Object.keys(drafts).length) {
    takeBack();
    return true;
  }
  const { words, pictures } = splitPictures(JSON.stringify(drafts));
  const write = () => {
    try {
      sessionStorage.setItem(LEFT, name);
      quietStorage.removeItem(name);
      writeDrafts(name, words);
      keepPictures(name, pictures);
      return true;
    } catch {
      return false;
    }
  };
  const former = readText(LEFT, 'session');
  const isLeft = write();
  if (former === null || former === name) return isLeft;
  // The browser may end a busy page at any moment, so its former copy goes last, unless there is no room for both.
  removeCopy(former);
  return isLeft || write();
}

/** Removes the copy that this page has left, since the page goes on. */
export function takeBack() {
  const name = forgetLeft();
  if (name !== null) removeCopy(name);
}

/** Removes the copy that the page before has left in this tab, which still has the drafts, as after a reload. */
export function takeBackFormer() {
  const name = forgetLeft();
  // A duplicated tab begins with the storage of the first one, which lives on and needs its copy.
  if (name !== null) void holdLock(name, async () => removeCopy(name), { ifAvailable: true });
}

function forgetLeft() {
  const name = readText(LEFT, 'session');
  if (name !== null) sessionStorage.removeItem(LEFT);
  return name;
}

/** Removes what a page has copied, wherever it is. */
export function removeCopy(name: string) {
  removeTexts(name);
  void keepOverflow(name, null);
}

/** Removes what a page has copied to page storage. */
export function removeTexts(name: string) {
  quietStorage.removeItem(name);
  keepPictures(name, []);
}
