import { expect, test } from 'vitest';
import { readStored } from './readStored';

const settings = { startDate: '2026-09-01', cycleLength: 30 };
const menu = { id: 'a', type: 'custom', title: 'Mine', categories: [], items: [] };
const item = { id: 1, title: 'Tea', category: 'b' };
const thought = { neg: 'No', pos: 'Yes' };
/** Nothing can be made of it, not even a text. */
const strange = { toString: 1, valueOf: 1 };

test.each<[string, string, unknown, unknown]>([
  [
    'an endless cycle',
    'nefo-cycle',
    { ...settings, cycleLength: 1e9 },
    { startDate: '2026-09-01' },
  ],
  ['lengths as text', 'nefo-cycle', { cycleLength: '30' }, { cycleLength: 30 }],
  [
    'links of no kind',
    'nefo-cycle',
    { ...settings, startDate: 7, energySections: { pms: ['a', null], menstrual: 'a' } },
    { ...settings, startDate: null, energySections: { pms: ['a'] } },
  ],
  ['no settings', 'nefo-cycle', [settings], 'default'],
  ['an end that is no date', 'nefo-timer-endtime', 1e300, 'default'],
  ['an end of no kind', 'nefo-timer-endtime', strange, 'default'],
  ['a length beyond all dates', 'nefo-timer-session-duration', 1e300, 1500],
  ['months of focus', 'nefo-timer-custom-duration', 1e9, 0],
  ['an alert that nobody can answer', 'nefo-timer-alert', { id: {}, mode: 'focus' }, 'default'],
  [
    'a menu whose title is a number',
    'nefo-neuro-menu-v5',
    [{ ...menu, title: 7 }],
    [{ ...menu, title: '7' }],
  ],
  ['half a menu', 'nefo-neuro-menu-v5', [null, { id: 'a', items: 'b' }], [{ ...menu, title: '' }]],
  [
    'strange actions',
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
  ['no menus', 'nefo-neuro-menu-v5', { a: menu }, 'default'],
  [
    'what is no thought',
    'nefo-reframer-thoughts-v7',
    [null, 7, { neg: ' ', pos: 'Yes' }, thought],
    [thought],
  ],
  [
    'a thought of no kind',
    'nefo-reframer-thoughts-v7',
    [{ ...thought, neg: [1], tags: 7 }],
    [{ ...thought, neg: '[1]' }],
  ],
  ['no filter', 'nefo-reframer-active-tags-v2', null, 'default'],
  ['a difficulty as text', 'nefo-xp-multiplier', '1', 1],
  ['a difficulty that lifts to the last level', 'nefo-xp-multiplier', 1e300, 'default'],
])('reads past %s', (_case, key, stored, read) => {
  expect(readStored<unknown>(key, stored, 'default')).toEqual(read);
});
