import { hasRoom } from './hasRoom';
import { quietStorage } from './quietStorage';
import { parseOr, readText } from './storedText';

/** Comes before the name under which a page copies its drafts, in the key of the pictures that belong to them. */
const PICTURES_OF = 'nefo-pictures-of-';
const PICTURE = /data:image\/[^"\\\s)]{1000,}/g;
/** Stands in a copied text for a picture, followed by its place among the pictures and a semicolon. */
const MARK = 'data:image/copied-';
const MARKS = new RegExp(`${MARK}(\\d+);`, 'g');

/**
 * Takes the pictures out of a text. They are long and don't change, while the words around them are copied again and
 * again.
 */
export function splitPictures(text: string) {
  const pictures: string[] = [];
  const words = text.replace(PICTURE, (picture) => {
    if (!pictures.includes(picture)) pictures.push(picture);
    return `${MARK}${pictures.indexOf(picture)};`;
  });
  return { words, pictures };
}

/** Throws if the pictures would not leave as much room again, which they need once their draft is saved. */
export function keepPictures(page: string, pictures: readonly string[]) {
  const key = PICTURES_OF + page;
  const text = pictures.length ? JSON.stringify(pictures) : null;
  if (text === readText(key)) return;
  quietStorage.removeItem(key);
  if (!text) return;
  if (!hasRoom(2 * text.length)) throw new Error('No room for pictures');
  quietStorage.setItem(key, text);
}

/** Puts the pictures that a page has kept back into its words. */
export function joinPictures(page: string, words: string) {
  const pictures = parseOr<string[]>(readText(PICTURES_OF + page), []);
  return words.replace(MARKS, (_mark, place) => pictures[place] ?? '');
}
