/*
 * Runs storeTogether against an in-memory store that holds eight characters in total, and checks
 * that either all texts arrive or the earlier ones are back.
 */
import { expect, test } from 'vitest';
import { storeTogether } from './storeTogether';

test.each<[string, Record<string, string | null>, boolean]>([
  ['what grows waits for the room of what shrinks', { a: '1234567', b: '1' }, true],
  ['a removed text leaves its room', { a: '12345678', b: null }, true],
  ['all stays as it was where one has no room', { a: '12345678', b: '1', c: '1' }, false],
])('%s', (_rule, texts, fits) => {
  // The store starts full, 1 + 7 = 8. Writing the seven characters of the first case to a at once
  // would make 14; with b cut to 1 before, the total goes to 2 and then 8.
  const before = { a: '1', b: '1234567' };
  const stored = new Map<string, string>(Object.entries(before));
  const writeSyncedValue = (key: string, text: string | null) => {
    // The old text of the key is replaced, so it takes no room.
    const others = [...stored].filter(([other]) => other !== key);
    const length = others.reduce((sum, [, other]) => sum + other.length, text?.length ?? 0);
    if (length > 8) throw new Error('Full');
    if (text === null) stored.delete(key);
    else stored.set(key, text);
  };
  const storage = { getItem: (key: string) => stored.get(key) ?? null };
  const context = { host: { storage }, writeSyncedValue } as Parameters<typeof storeTogether>[0];
  const store = () => storeTogether(context, new Map(Object.entries(texts)));
  if (fits) store();
  else expect(store).toThrow('Full');
  const wanted = Object.entries(fits ? texts : before).filter(([, text]) => text !== null);
  expect(Object.fromEntries(stored)).toEqual(Object.fromEntries(wanted));
});
