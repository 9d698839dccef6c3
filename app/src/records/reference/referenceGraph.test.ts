/*
 * Checks which cards and tasks are found through links, former ids and steps. The tests share one
 * task list, in which `shop` links to a card and its step to another task, while `ada` is reached
 * by a former id. Each result is reduced to ids, so their order and type are checked too.
 */
import { expect, test } from 'vitest';
import type { BoardItem } from '../card/boardItem';
import type { Task } from '../task/task';
import {
  countRecordsLinkingTo,
  findTaskByAnyId,
  getBoardItemBacklinks,
  getBoardItemsLinkingTask,
  getItemBoardLinks,
  getItemTaskLinks,
  getReferencedBoardItemIds,
  getTaskBacklinks,
} from './referenceGraph';

const ids = (records: readonly { id: string | number }[]) => records.map(({ id }) => id);
const card = (
  id: number | string,
  content: string,
  fields: Partial<BoardItem> = {},
): BoardItem => ({
  id,
  type: 'text',
  content,
  ...fields,
});

const shop: Task = {
  id: 1,
  text: 'Shop for [Tea](tavrin://board/7)',
  previousTaskIds: ['10'],
  subtasks: [{ id: 2, text: 'Ask [Ada](tavrin://task/30)', boardItemIds: [8, '7'] }],
};
const ada: Task = { id: 3, text: 'Ada', previousTaskIds: ['30'] };
const tasks: Task[] = [
  { id: 4, text: 'After [it](tavrin://task/2) and [it](/brain-dump?task=10)' },
  shop,
  ada,
  { id: 5, text: 'Not `[it](tavrin://task/1)`' },
  { id: '10', text: 'An older copy of [it](tavrin://task/1)' },
];

// The text gives 7 and the step adds 8 and 7 again; a set of strings keeps each once, in order of
// discovery.
test('a task links to the cards that it or one of its steps mentions', () => {
  expect(getReferencedBoardItemIds(shop)).toEqual(['7', '8']);
});

// The last task has 10 as its present id, yet `shop`, which had it before, wins because it is
// earlier in the list.
test('a task is found by its id, the ids of its steps and all former ids', () => {
  expect([1, '10', 2, 30, '__proto__'].map((id) => findTaskByAnyId(tasks, id)?.id)).toEqual([
    1,
    1,
    1,
    3,
    undefined,
  ]);
});

// Task 10 links to `shop` but shares an id with it, so it is left out.
test('linked tasks are related in both directions, but not to their own copies', () => {
  expect(ids(getTaskBacklinks(shop, tasks))).toEqual([4, 3]);
  expect(ids(getTaskBacklinks(ada, tasks))).toEqual([1]);
});

test('a card links by its text and its thoughts, a picture only by its thoughts', () => {
  const thoughts = [
    { id: 'a', content: 'Like tavrin://board/9, https://www.tavrin.example/board/7.' },
  ];
  const cards = [
    card(7, 'Tea, see [Tea](tavrin://board/7) and `[Rum](tavrin://board/9)`'),
    card(8, '[Tea](tavrin://board/7)', { type: 'image', thoughts }),
    card(9, '[Tea](tavrin://board/7) [Ada](tavrin://task/30)', { note: '[Shop](tavrin://task/2)' }),
    card('9', '[Tea](tavrin://board/7)'),
  ];
  expect(cards.map(getItemBoardLinks)).toEqual([['7'], ['7'], ['7'], ['7']]);
  expect(cards.map(getItemTaskLinks)).toEqual([[], [], ['30', '2'], []]);
  // Card 7 links to itself and is dropped; the ids 9 and '9' count as one card.
  expect(ids(getBoardItemBacklinks(cards, 7))).toEqual([8, 9]);
  expect(ids(getBoardItemsLinkingTask(cards, shop))).toEqual([9]);
  expect(ids(getBoardItemsLinkingTask(cards, ada))).toEqual([9]);
});

test('counts the tasks, steps and other cards that link to a card', () => {
  const cards = [
    card(7, '[Tea](tavrin://board/7)'),
    card(8, 'Cups', { thoughts: [{ id: 'a', content: '`[Tea](tavrin://board/7)`' }] }),
    card(9, 'Cake', { note: '[Tea](/board/7)' }),
  ];
  // `shop`, its step and cards 8 and 9 make 4. Here a link in backticks does count.
  expect(countRecordsLinkingTo(['7'], tasks, cards)).toBe(4);
  // Cards that are deleted together don't count, which leaves `shop` and its step.
  expect(countRecordsLinkingTo([7, 8, 9], tasks, cards)).toBe(2);
});
