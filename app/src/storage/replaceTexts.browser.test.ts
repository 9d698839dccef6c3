/*
 * Cuts `replaceTexts` off after a given number of writes, lets `undoBrokenReplacements` settle
 * what is left, and compares storage with the old and the new texts. The reload that follows an
 * undo is cancelled, as it would end the test.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { replaceTexts, undoBrokenReplacements } from './replaceTexts';

const reload = vi.fn((event: NavigateEvent) => event.preventDefault());
beforeEach(() => navigation.addEventListener('navigate', reload));
afterEach(() => navigation.removeEventListener('navigate', reload));

const before = { a: 'old and long', b: '1', c: '2' };
const after = { a: 'new', b: 'longer', d: '3' };

// The six writes are the id, `a` (9 characters shorter), `c` (removed), `d` (1 longer), `b` (5
// longer) and `done`. After five, all new texts are stored, but the mark is still the id, so they
// are undone.
test.each([
  [1, before, 'done'],
  [3, before, 'done'],
  [5, before, 'done'],
  [6, after, null],
])(
  'a window that closes after %i writes leaves either all old texts or all new ones',
  async (arrived, texts, mark) => {
    Object.assign(localStorage, before);
    // The browser keeps only those writes of a closing window that have already left it.
    let writes = 0;
    const spies = (['setItem', 'removeItem'] as const).map((name) => {
      const write = Storage.prototype[name] as (...args: string[]) => void;
      return vi.spyOn(Storage.prototype, name).mockImplementation(function (
        this: Storage,
        ...args: string[]
      ) {
        if (writes++ < arrived) write.apply(this, args);
      });
    });
    await replaceTexts(new Map(Object.entries({ ...after, c: null })));
    for (const spy of spies) spy.mockRestore();

    undoBrokenReplacements();
    // Once all is put back, the page is loaded anew.
    await expect.poll(() => localStorage.getItem('tavrin-import')).toBe(mark);
    localStorage.removeItem('tavrin-import');
    expect({ ...localStorage }).toEqual(texts);
  },
);
