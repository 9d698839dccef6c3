/*
 * Checks that reading and repairing a stored layout drops or mends damaged cards and keeps a valid
 * layout as the same object.
 */
import { expect, test } from 'vitest';
import { DEFAULT_LAYOUT } from './defaultLayout';
import { readLayout, repairLayout } from './repairLayout';

const repair = (stored: unknown) => repairLayout(readLayout(stored) ?? DEFAULT_LAYOUT);

test('damaged layouts become cards that the grid can show', () => {
  const [timer, brainDump, cycle] = DEFAULT_LAYOUT;
  const old = { id: 'brainDump', colSpan: 4, order: 1, visible: true };
  const { zenVisible: _, ...plain } = { ...cycle, rowSpan: 100 };
  // Null, the unknown id and the second timer are dropped. Plain objects inherit `toString`, so a
  // lookup that includes inherited names would accept it as a module.
  const stored = [null, { id: 'toString' }, timer, { ...timer, order: 5 }, old, plain];
  // The missing height counts as 1 and rises to 9, while 100 falls to 18.
  expect(repair(stored)).toEqual([
    timer,
    { ...old, rowSpan: 9, zenVisible: true },
    { ...cycle, rowSpan: 18 },
  ]);
  expect(repair({ a: timer, b: brainDump })).toEqual([timer, brainDump]);
  for (const damaged of [null, 'timer', 7, {}, [7]]) expect(repair(damaged)).toBe(DEFAULT_LAYOUT);
});

test('a valid layout stays the same object, so that nothing is stored or rendered again', () => {
  expect(repair(DEFAULT_LAYOUT)).toBe(DEFAULT_LAYOUT);
});
