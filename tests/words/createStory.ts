import type { BrowserContext, Page } from 'playwright';

export type Story = Awaited<ReturnType<typeof createStory>>;

type Write = { at: number; window: string; key: string; text: string };

/** What the next window of a user has: records, the trash, and drafts. */
const KEPT = /^nefo-(pasteboard|trash-bin|closed-page)|draft/;

/** Writes down what is typed in all windows of a profile, and where they store it. */
export async function createStory(profile: BrowserContext) {
  const began = Date.now();
  const windows = new Map<Page, string>();
  const steps: string[] = [];
  const words = new Map<string, string>();
  const writes: Write[] = [];
  let count = 0;
  const now = () => ((Date.now() - began) / 1000).toFixed(1);

  await profile.exposeBinding('noteWrite', ({ page }, key: string, text: string) => {
    writes.push({ at: Date.now(), window: windows.get(page) ?? '', key, text });
  });
  await profile.addInitScript(tellWrites, KEPT.source);

  return {
    profile,
    windows,
    /** When each text was stored last. */
    stored: new Map<string, number>(),
    steps,
    words,
    now,
    createWord: (name: string) => `w${name}${String(count++).padStart(4, '0')}`,
    /** Notes a word that was seen on the screen. */
    addWord: (word: string) => void words.set(word, steps.at(-1) ?? ''),

    /** Returns the words that this window's storage does not hold. */
    async findLost(page: Page): Promise<string[]> {
      const texts = await page.evaluate(() => [
        ...Object.entries(localStorage),
        ...Object.entries(sessionStorage),
      ]);
      const kept = texts.filter(([key]) => KEPT.test(key)).join('\n');
      return [...words.keys()].filter((word) => !kept.includes(word));
    },
    tellFate,
  };

  function tellFate(word: string): string {
    const places = new Set<string>();
    let fate = 'was never stored';
    for (const { at, window, key, text } of writes) {
      const place = key.startsWith('nefo-') ? key : `${window} ${key}`;
      if (text.includes(word)) places.add(place);
      else if (places.delete(place) && !places.size) {
        fate = `was gone after window ${window} wrote ${key} at ${((at - began) / 1000).toFixed(1)} s`;
      }
    }
    if (places.size) fate = `was last in ${[...places]}`;
    return `${word} (${words.get(word)}) ${fate}`;
  }
}

/** Runs in each page before its own code. */
function tellWrites(kept: string) {
  const { setItem, removeItem } = Storage.prototype;
  const tell = (key: string, text: string) => {
    if (new RegExp(kept).test(key)) Reflect.get(window, 'noteWrite')(key, text);
  };
  Storage.prototype.setItem = function (key, text) {
    setItem.call(this, key, text);
    tell(key, text);
  };
  Storage.prototype.removeItem = function (key) {
    removeItem.call(this, key);
    tell(key, '');
  };
}
