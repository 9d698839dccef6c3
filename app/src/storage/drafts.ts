import { putText } from '../utils/putText';
import { parseOr, readText } from './storedText';

/**
 * Unsent texts are kept for their tab, so that no two windows write into one. What a closed window leaves
 * behind goes on in the next that shows such a field.
 */
export function keepDrafts() {
  takeBack();
  window.addEventListener('pagehide', leaveDrafts);
  // The browser may have kept the page for the way back.
  window.addEventListener('pageshow', ({ persisted }) => persisted && takeBack());
}

/** Null when there is none. The key says that it is a draft: `…-draft`, or `…-draft:` and a name. */
export function readDraft(key: string): string | null {
  const own = readText(key, 'session');
  const left = own === null ? readLeft(key) : [];
  const text = left.pop();
  if (text === undefined) return own;
  try {
    sessionStorage.setItem(key, text);
    storeLeft(key, left);
  } catch {
    // It stays where it is until there is room.
  }
  return text;
}

const LEFT = 'nefo-left:';

const readLeft = (key: string) => parseOr<string[]>(readText(LEFT + key), []);

/** Tells nobody: it is no list of the user's that windows would put together again. */
function storeLeft(key: string, texts: readonly string[]) {
  if (texts.length) putText(localStorage, LEFT + key, JSON.stringify(texts));
  else localStorage.removeItem(LEFT + key);
}

/** Nobody can tell a page that closes from one that loads again, so each leaves its texts. */
const leaveDrafts = () => changeLeft((texts, own) => [...texts, own]);

const takeBack = () => changeLeft((texts) => texts);

function changeLeft(change: (others: readonly string[], own: string) => readonly string[]) {
  for (const key of listDrafts()) {
    const own = readText(key, 'session') ?? '';
    try {
      const others = readLeft(key).filter((text) => text !== own);
      storeLeft(key, change(others, own));
    } catch {
      // A full storage has no room for it.
    }
  }
}

function listDrafts(): string[] {
  try {
    return Object.keys(sessionStorage).filter((key) => /-draft(:|$)/.test(key));
  } catch {
    return [];
  }
}
