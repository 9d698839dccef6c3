import { expect, test } from 'vitest';
import { mergeTexts } from './mergeTexts';

const LONG = '一路顺风'.repeat(15);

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
  ['Tea', 'Tea\nMilk', 'Tea\nJam', 'Tea\nMilk\nJam'],
  ['Tea', 'Milk\nTea', 'Jam\nTea', 'Milk\nJam\nTea'],
  ['Tea', '- Milk\n- Jam', '- Bread', '- Milk\n- Jam\n- Bread'],
  ['买牛奶', '明天买牛奶', '买牛奶和面包', '明天买牛奶和面包'],
  ['去北京出差', '去东京出差', '去南京出差', '去东京 南京出差'],
  ['订火车票', '订汽车票', '订飞机票', '订汽车票 订飞机票'],
  ['周二晚上看电影', '周四晚上看电影', '周三晚上看电影', '周四 周三晚上看电影'],
  ['周五下午开会', '周五上午开会', '周六下午开会', '周五上午 周六下午开会'],
  ['买三斤苹果', '买五斤苹果', '买三斤香蕉', '买五斤苹果 买三斤香蕉'],
  ['买苹果', '买苹果汁', '买苹果酱', '买苹果汁 苹果酱'],
  ['下午三点开会', '下午四点开会', '下午三点半开会', '下午四点开会 下午三点半开会'],
  [`去北京${LONG}`, `去东京${LONG}`, `去南京${LONG}`, `去东京 南京${LONG}`],
  ['tea and milk', 'tea', 'green tea and milk', 'green tea'],
  ['Milk', 'Milk, bread', 'Milk, jam', 'Milk, bread, jam'],
  ['Milk', 'Milk and bread', 'Milk and bread and jam', 'Milk and bread and jam'],
  ['Film s.tv/b at 8', 'Film long.tv at 8', 'Kinofilm s.tv/b by nine', 'Kinofilm long.tv by nine'],
  ['See s.tv/b', 'See long.tv', 'Now see s.tv/b, with Ada', 'Now see long.tv, with Ada'],
  ['s.tv/b', 'long.tv', 'Film s.tv/b', 'Film long.tv'],
  ['Party 😀 now', 'Party 😃 now', 'Party 😀 now or never', 'Party 😃 now or never'],
])('"%s" that became "%s" there and "%s" here reads "%s"', (before, stored, typed, merged) => {
  expect(mergeTexts(before, stored, typed)).toBe(merged);
});
