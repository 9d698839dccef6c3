/*
 * Checks with plain numbers how sleep, mood and actions become points and stars, and which face
 * the mascot shows for them.
 */
import { expect, it } from 'vitest';
import { computeEnergyStats, energyAvatarExpression } from './energyStats';

/**
 * Twelve actions with one-letter ids, so a string such as 'abcdef' can stand for six of them:
 * iterating over it yields the ids.
 */
const snacks = Object.fromEntries([...'abcdefghijkl'].map((id) => [id, { restore: 8 }]));

// Levels out of range give the stats of the rested day: 9 counts as 2, and `NaN` as 1. Repeated
// and unknown ids add nothing, so 'aa?' equals 'a'.
it.each([
  ['a rested day', 2, 1, '', { hp: 30, mp: 75, lit: 1, total: 3, count: 0 }],
  ['a hard day', 0, 0, '', { hp: 15, mp: 25, lit: 0, total: 3, count: 0 }],
  ['one action', 2, 1, 'a', { hp: 41, mp: 78, lit: 2, total: 3, count: 1 }],
  ['six actions', 2, 1, 'abcdef', { hp: 74, mp: 87, lit: 7, total: 7, count: 6 }],
  [
    'an action twice and an unknown one',
    2,
    1,
    'aa?',
    { hp: 41, mp: 78, lit: 2, total: 3, count: 1 },
  ],
  [
    'all actions on a hard day',
    0,
    0,
    'abcdefghijkl',
    { hp: 88, mp: 48, lit: 12, total: 12, count: 12 },
  ],
  ['levels out of reach', 9, Number.NaN, '', { hp: 30, mp: 75, lit: 1, total: 3, count: 0 }],
])('counts %s', (_day, sleep, mood, actions, stats) => {
  expect(computeEnergyStats(sleep, mood, actions, snacks)).toEqual(stats);
});

it('knows what common actions cost and give back', () => {
  // Without a table of effects, the ids alone decide. From the 75 of a rested day, these two
  // together take 24, and 'carbs' adds 5.
  expect(computeEnergyStats(2, 1, ['run', 'short']).mp).toBe(51);
  expect(computeEnergyStats(2, 1, ['carbs']).mp).toBe(80);
});

// The rows mark the borders: 39 is tired and 40 is not, and poor sleep outweighs both a good mood
// and an energy of 90.
it.each([
  [0, 0, 90, 'sad'],
  [0, 2, 90, 'sleepy'],
  [2, 2, 39, 'tired'],
  [2, 2, 40, 'happy'],
  [2, 1, 75, 'neutral'],
])('sleep %i, mood %i and energy %i make the mascot look %s', (sleep, mood, mp, expression) => {
  expect(energyAvatarExpression(sleep, mood, mp)).toBe(expression);
});
