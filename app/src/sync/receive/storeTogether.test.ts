/*
 * Stores texts in a storage that holds eight characters and is full from the start, with one in
 * `a` and seven in `b`. Each case gives the texts wanted and whether they fit. Storage must then
 * hold either all of them or what it held before.
 */
import { expect, test } from 'vitest';
import { storeTogether } from './storeTogether';

// In the first case `a` needs six more characters and fails until `b` has given up six. In the
// third, growth is 7 - 6 + 1 = 2, which has no room, so `b` must not be touched.
test.each<[string, Record<string, string | null>, boolean]>([
  ['what grows waits for the room of what shrinks', { a: '1234567', b: '1' }, true],
  ['a removed text leaves its room', { a: '12345678', b: null }, true],
  ['all stays as it was where one has no room', { a: '12345678', b: '1', c: '1' }, false],
])('%s', (_rule, texts, fits) => {
  const before = { a: '1', b: '1234567' };
  const stored = new Map<string, string>(Object.entries(before));
  const written = new Set<string>();
  const countUsed = () => [...stored.values()].join('').length;
  const writeSyncedValue = (key: string, text: string | null) => {
    const growth = (text?.length ?? 0) - (stored.get(key)?.length ?? 0);
    if (countUsed() + growth > 8) throw new Error('Full');
    written.add(key);
    if (text === null) stored.delete(key);
    else stored.set(key, text);
  };
  const storage = {
    getItem: (key: string) => stored.get(key) ?? null,
    hasRoom: (length: number) => countUsed() + length <= 8,
  };
  const context = { host: { storage }, writeSyncedValue } as Parameters<typeof storeTogether>[0];
  const store = () => storeTogether(context, new Map(Object.entries(texts)));
  if (fits) store();
  else expect(store).toThrow('Full');
  // If the page crashed right after `b` has shrunk, the records that are to move to `a` would be lost.
  expect(written.has('b')).toBe(fits);
  // Null means removed, so such a key must be absent.
  const wanted = Object.entries(fits ? texts : before).filter(([, text]) => text !== null);
  expect(Object.fromEntries(stored)).toEqual(Object.fromEntries(wanted));
});
