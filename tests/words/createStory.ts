import type { BrowserContext, Page } from 'playwright';
import type { User } from './user';

export type Story = Awaited<ReturnType<typeof createStory>>;

/** A text that a window has stored, in the storage of all windows or its own. */
type Write = { at: string; window: string; place: string; text: string };

/** What the user's next window shows. The other keys hold copies, also of what was lost. */
const KEPT = /^nefo-(?!board-recovery|recent-)|draft/;
const RECORDS = /^nefo-(pasteboard|(.*-)?tasks|trash-bin)$/;

/** Writes down what is typed in all windows of a profile, and where they store it. */
export async function createStory(profile: BrowserContext, isPhone: boolean, paths: string[]) {
  const began = Date.now();
  const windows = new Map<Page, string>();
  const words = new Map<string, string>();
  const writes: Write[] = [];
  let count = 0;
  const now = () => ((Date.now() - began) / 1000).toFixed(1);

  await profile.exposeBinding(
    'noteWrite',
    ({ page }, key: string, text: string, isOwn: boolean) => {
      const window = windows.get(page) ?? '';
      writes.push({ at: now(), window, place: isOwn ? `${key} of ${window}` : key, text });
    },
  );
  await profile.addInitScript(tellWrites, KEPT.source);

  return {
    profile,
    isPhone,
    /** The pages that new windows show. */
    paths,
    openPage: await createPageOpener(profile),
    users: [] as User[],
    /** Names the next window of a user. */
    nameWindow: (page: Page, user: string) => void windows.set(page, `${user}${windows.size}`),
    /** When each text was stored last. */
    stored: new Map<string, number>(),
    /** What was done so far, for whoever looks for the reason of a loss. */
    steps: [] as string[],
    /** Each word that was seen on the screen, and the step in which it was typed. */
    words,
    /** Returns the next number, always as long as the others, so that no word is a part of another. */
    countWord: () => String(count++).padStart(4, '0'),
    now,

    /** Returns the words that none of these stored texts of the open windows holds. */
    async findMissing(keys = KEPT): Promise<string[]> {
      const stored = profile
        .pages()
        .map((page) =>
          page.evaluate(() =>
            [localStorage, sessionStorage].flatMap((part) => Object.entries(part)),
          ),
        );
      const texts = (await Promise.all(stored)).flat();
      const records = texts.filter(([key]) => RECORDS.test(key)).join('\n');
      const kept = texts
        .filter(([key]) => keys.test(key))
        // Each page keeps a copy of its drafts, by their keys.
        .flatMap(([key, text]) =>
          /^nefo-(open|closed)-page-/.test(key) ? Object.entries(readObject(text)) : [[key, text]],
        )
        // Nobody finds the draft of a card or task that is gone.
        .filter(([key = '']) => {
          const id = /draft:(\d.*)/.exec(key)?.[1];
          return !id || new RegExp(`"(id|previousTaskIds)":[^a-z]*\\b${id}\\b`).test(records);
        })
        .join('\n');
      return [...words.keys()].filter((word) => !kept.includes(word));
    },
    tellWay,
  };

  /** Tells in which step the word was typed, when it came into a stored text, and by which change it left it. */
  function tellWay(word: string): string {
    const texts = new Map<string, string>();
    const way = writes.flatMap(({ at, window, place, text }) => {
      const before = texts.get(place) ?? '';
      texts.set(place, text);
      const isThere = text.includes(word);
      if (before.includes(word) === isThere) return [];
      const how = isThere ? `into ${place}` : `out of ${place}: ${tellChange(before, text)}`;
      return `  ${at} s, ${window}: ${how}`;
    });
    return [`${word} is lost. ${words.get(word)}`, ...way.slice(-6)].join('\n');
  }
}

/**
 * Opens each page in a window of its own. As tabs of one window, all but one would be drawn only once
 * a second.
 */
async function createPageOpener(profile: BrowserContext) {
  const first = await profile.newPage();
  const tab = await profile.newCDPSession(first);
  const { browserContextId } = (await tab.send('Target.getTargetInfo')).targetInfo;
  const browser = await profile.browser()?.newBrowserCDPSession();
  await first.close();
  const target = { url: 'about:blank', browserContextId, newWindow: true };
  const open = async () => {
    const opened = profile.waitForEvent('page');
    await browser?.send('Target.createTarget', target);
    return opened;
  };
  // One after the other, or two users would get the same page.
  let last: Promise<unknown> = Promise.resolve();
  return (): Promise<Page> => {
    const next = last.then(open);
    last = next;
    return next;
  };
}

function readObject(text: string): Record<string, string> {
  try {
    return JSON.parse(text);
  } catch {
    return {};
  }
}

function tellChange(before: string, after: string): string {
  let start = 0;
  while (start < before.length && before[start] === after[start]) start++;
  return [before, after]
    .map((text) => text.slice(Math.max(0, start - 60), start + 200))
    .join(' => ');
}

/** Runs in each page before its own code. */
function tellWrites(kept: string) {
  const { setItem, removeItem } = Storage.prototype;
  const tell = (storage: Storage, key: string, text: string) => {
    const isOwn = storage === sessionStorage;
    if (new RegExp(kept).test(key)) Reflect.get(window, 'noteWrite')(key, text, isOwn);
  };
  Storage.prototype.setItem = function (key, text) {
    setItem.call(this, key, text);
    tell(this, key, text);
  };
  Storage.prototype.removeItem = function (key) {
    removeItem.call(this, key);
    tell(this, key, '');
  };
}
