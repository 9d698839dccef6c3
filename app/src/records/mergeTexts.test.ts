/*
 * Checks how the changes of two writers to one text are joined. Each row gives the common former
 * text, the version stored elsewhere, the version typed here and the expected result. The rows
 * cover words, lists, several lines and Chinese text, and a last test does the same with thousands
 * of lines.
 */
import { expect, test } from 'vitest';
import { mergeTexts } from './mergeTexts';

// Where both replace the same word, as 5 becomes 6 there and 7 here, the result keeps both, the
// stored one first. In 去北京出差, both replace one character in the middle, so the two whole versions
// stay side by side. Behind 买苹果, both only add something, so just 汁 and 酱 are joined after the
// shared text. A line that was deleted there but edited here stays, as "Milk, 2 l" shows.
test.each([
  ['Call Ada', 'Call Ada at five', 'Please call Ada', 'Please call Ada at five'],
  ['Call Ada', 'Call Ada today', 'Call Ada or Mina', 'Call Ada today or Mina'],
  ['Call at 5 sharp', 'Call at 6 sharp', 'Call at 7 sharp', 'Call at 6 7 sharp'],
  ['Call Ada', 'Write to her', 'Call Ada and Mina', 'Write to her and Mina'],
  ['Call Ada', 'Call Adam', 'Call Adam', 'Call Adam'],
  ['Call Ada', '现在，Call Ada', 'Please Call Ada', '现在， Please Call Ada'],
  ['Call Ada', 'Please call Ada today', 'Call Ada or Mina', 'Please call Ada today or Mina'],
  [
    'One day we paint the old kitchen',
    'Soon we paint the old kitchen green',
    'One day we paint the small kitchen',
    'Soon we paint the small kitchen green',
  ],
  [
    'Send the report to Anna',
    'Ask Anna to check the numbers in the report first',
    'The report is late, write to Anna and to the boss',
    'Ask Anna to check the numbers in the report first The report is late, write to Anna and to the boss',
  ],
  [
    'Plans for the trip',
    'Call the plumber at nine',
    'Call the plumber at nine or ten',
    'Call the plumber at nine or ten',
  ],
  ['Tea\nMilk\nBread', 'Tea\nMilk\nBread\nJam', 'Green tea\nMilk', 'Green tea\nMilk\nJam'],
  [
    '- [ ] tea\n- [ ] milk',
    '- [ ] tea',
    '- [ ] tea\n- [ ] milk\n- [ ] jam',
    '- [ ] tea\n- [ ] jam',
  ],
  [
    '1. tea\n2. milk',
    '1. tea\n2. soy drink',
    '1. tea\n2. milk\n3. jam',
    '1. tea\n2. soy drink\n3. jam',
  ],
  ['Tea\nMilk', 'Tea\nSoy drink', 'Tea\nJam\nMilk', 'Tea\nJam\nSoy drink'],
  ['Tea\nMilk', 'Tea', 'Tea\nMilk, 2 l', 'Tea\nMilk, 2 l'],
  ['Tea\nMilk', 'Tea\nOat milk\nJam', 'Tea\nMilk, 2 l', 'Tea\nOat milk, 2 l\nJam'],
  ['买茶\n买牛奶', '买茶\n买面包', '买茶\n买牛奶\n买米', '买茶\n买面包\n买米'],
  ['Tea', 'Tea\nMilk', 'Tea\nJam', 'Tea\nMilk\nJam'],
  ['Tea', 'Milk\nTea', 'Jam\nTea', 'Milk\nJam\nTea'],
  ['Tea', '- Milk\n- Jam', '- Bread', '- Milk\n- Jam\n- Bread'],
  ['带牛奶', '带牛奶和面包', '带牛奶、鸡蛋', '带牛奶和面包、鸡蛋'],
  ['买牛奶', '明天买牛奶', '买牛奶和面包', '明天买牛奶和面包'],
  ['去北京出差', '去东京出差', '去南京出差', '去东京出差 去南京出差'],
  ['订火车票', '订汽车票', '订飞机票', '订汽车票 订飞机票'],
  ['周二晚上看电影', '周四晚上看电影', '周三晚上看电影', '周四晚上看电影 周三晚上看电影'],
  ['周五下午开会', '周五上午开会', '周六下午开会', '周五上午开会 周六下午开会'],
  ['买三斤苹果', '买五斤苹果', '买三斤香蕉', '买五斤苹果 买三斤香蕉'],
  ['买苹果', '买苹果汁', '买苹果酱', '买苹果汁 酱'],
  ['下午三点开会', '下午四点开会', '下午三点半开会', '下午四点开会 下午三点半开会'],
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

test('the changes of a long text stay apart, too', () => {
  const long = Array.from({ length: 3000 }, (_, line) => `- [ ] call number ${line}`).join('\n');
  // Both put a line in front. At the end, one adds a line and the other extends the last one, so
  // these two changes touch but don't conflict.
  const merged = mergeTexts(long, `New\n${long}\nlast`, `Old\n${long} now`);
  // New stands before Old because the stored version comes first.
  expect(merged).toBe(`New\nOld\n${long} now\nlast`);
});
