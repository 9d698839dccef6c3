import { expect, test } from 'vitest';
import { mergeTexts } from './mergeTexts';

test.each([
  ['Call Ada', 'Call Ada at five', 'Please call Ada', 'Please call Ada at five'],
  ['Call Ada', 'Call Ada today', 'Call Ada or Mina', 'Call Ada today or Mina'],
  ['Call at 5 sharp', 'Call at 6 sharp', 'Call at 7 sharp', 'Call at 6 7 sharp'],
  ['Call Ada', 'Write to her', 'Call Ada and Mina', 'Write to her Call Ada and Mina'],
  ['Call Ada', 'Call Adam', 'Call Adam', 'Call Adam'],
  ['Call Ada', '现在，Call Ada', 'Please Call Ada', '现在， Please Call Ada'],
  ['Call Ada', 'Please call Ada today', 'Call Ada or Mina', 'Please call Ada today or Mina'],
  [
    'One day we paint the old kitchen',
    'Soon we paint the old kitchen green',
    'One day we paint the small kitchen',
    'Soon we paint the small kitchen green',
  ],
  ['Tea\nMilk\nBread', 'Tea\nMilk\nBread\nJam', 'Green tea\nMilk', 'Green tea\nMilk\nBread\nJam'],
  ['买牛奶', '明天买牛奶', '买牛奶和面包', '明天买牛奶和面包'],
  ['Film s.tv/b at 8', 'Film long.tv at 8', 'Kinofilm s.tv/b by nine', 'Kinofilm long.tv by nine'],
  ['See s.tv/b', 'See long.tv', 'Now see s.tv/b, with Ada', 'Now see long.tv, with Ada'],
  ['s.tv/b', 'long.tv', 'Film s.tv/b', 'Film long.tv'],
  ['Party 😀 now', 'Party 😃 now', 'Party 😀 now or never', 'Party 😃 now or never'],
])('"%s" that became "%s" there and "%s" here reads "%s"', (before, stored, typed, merged) => {
  expect(mergeTexts(before, stored, typed)).toBe(merged);
});
