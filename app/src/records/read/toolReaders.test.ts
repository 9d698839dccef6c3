/*
 * Runs damaged settings of the timer, the cycle, the energy menus and the reframer through
 * `readStored`. The results show how much of a value is given up: a single field, an entry of a
 * list, or the whole value in favour of the default.
 */
import { expect, test } from 'vitest';
import { readStored } from './readStored';

const settings = { startDate: '2026-09-01', cycleLength: 30 };
/**
 * Also the shape to which an incomplete menu is filled up: `{ id: 'a', items: 'b' }` gains the
 * type, an empty title and two empty lists.
 */
const menu = { id: 'a', type: 'custom', title: 'Mine', categories: [], items: [] };
const item = { id: 1, title: 'Tea', category: 'b' };
/**
 * Neither member is callable, so converting it to a text or number throws a TypeError. A reader
 * has to check the type first.
 */
const thought = { neg: 'No', pos: 'Yes' };
/** An object that can't even be turned into a text. */
const strange = { toString: 1, valueOf: 1 };

// The expected 'default' is the fallback passed below, so it means that the reader gave up. The
// 1500 and 0 of the two lengths differ from it and thus come from the readers. Numbers stored as
// text are converted, as '30' to 30.
test.each<[string, string, unknown, unknown]>([
  [
    'an endless cycle',
    'nefo-cycle',
    { ...settings, cycleLength: 1e9 },
    { startDate: '2026-09-01' },
  ],
  ['lengths as text', 'nefo-cycle', { cycleLength: '30' }, { cycleLength: 30 }],
  [
    'invalid links',
    'nefo-cycle',
    { ...settings, startDate: 7, energySections: { pms: ['a', null], menstrual: 'a' } },
    { ...settings, startDate: null, energySections: { pms: ['a'] } },
  ],
  ['a list instead of settings', 'nefo-cycle', [settings], 'default'],
  ['an end that is not a date', 'nefo-timer-endtime', 1e300, 'default'],
  ['an end of an unknown type', 'nefo-timer-endtime', strange, 'default'],
  ['a length beyond all dates', 'nefo-timer-session-duration', 1e300, 1500],
  ['a focus time of months', 'nefo-timer-custom-duration', 1e9, 0],
  ['an alert without a valid id', 'nefo-timer-alert', { id: {}, mode: 'focus' }, 'default'],
  [
    'a menu whose title is a number',
    'nefo-neuro-menu-v5',
    [{ ...menu, title: 7 }],
    [{ ...menu, title: '7' }],
  ],
  [
    'an incomplete menu',
    'nefo-neuro-menu-v5',
    [null, { id: 'a', items: 'b' }],
    [{ ...menu, title: '' }],
  ],
  [
    'damaged actions',
    'nefo-neuro-menu-v5',
    [{ ...menu, items: [null, 'Tea', { ...item, title: null, color: {} }, { title: 'Nap' }] }],
    [
      {
        ...menu,
        items: [
          { ...item, title: '' },
          { id: 'unnamed-Nap', title: 'Nap' },
        ],
      },
    ],
  ],
  ['a record instead of a list of menus', 'nefo-neuro-menu-v5', { a: menu }, 'default'],
  [
    'entries that are not thoughts',
    'nefo-reframer-thoughts-v7',
    [null, 7, { neg: ' ', pos: 'Yes' }, thought],
    [thought],
  ],
  [
    'a damaged thought',
    'nefo-reframer-thoughts-v7',
    [{ ...thought, neg: [1], tags: 7 }],
    [{ ...thought, neg: '[1]' }],
  ],
  ['an empty filter', 'nefo-reframer-active-tags-v2', null, 'default'],
  ['a difficulty that is a text', 'nefo-xp-multiplier', '1', 1],
  ['an impossible difficulty', 'nefo-xp-multiplier', 1e300, 'default'],
])('repairs or skips %s', (_case, key, stored, read) => {
  expect(readStored<unknown>(key, stored, 'default')).toEqual(read);
});
