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
  ['去北京出差', '去东京出差', '去南京出差', '去东京 南京出差'],
  ['订火车票', '订汽车票', '订飞机票', '订汽车票 飞机票'],
  ['周二晚上看电影', '周四晚上看电影', '周三晚上看电影', '周四 周三晚上看电影'],
  ['Film s.tv/b at 8', 'Film long.tv at 8', 'Kinofilm s.tv/b by nine', 'Kinofilm long.tv by nine'],
  ['See s.tv/b', 'See long.tv', 'Now see s.tv/b, with Ada', 'Now see long.tv, with Ada'],
  ['s.tv/b', 'long.tv', 'Film s.tv/b', 'Film long.tv'],
  ['Party 😀 now', 'Party 😃 now', 'Party 😀 now or never', 'Party 😃 now or never'],
])('"%s" that became "%s" there and "%s" here reads "%s"', (before, stored, typed, merged) => {
  expect(mergeTexts(before, stored, typed)).toBe(merged);
});
