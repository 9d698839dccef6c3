/*
 * Checks that rewriting a card's links changes the matching task and the parents above it, while
 * other records stay the same objects.
 */
import { expect, test } from 'vitest';
import type { BoardItem } from '../card/boardItem';
import type { Task } from '../task/task';
import { rewriteBoardReference } from './rewriteBoardReference';

const NOW = '2026-09-18T08:24:00.000Z';
const rum: BoardItem = { id: 9, type: 'text', content: 'Rum' };
const drink: Task = { id: 2, text: 'Drink [Tea](tavrin://board/7)', boardItemIds: [7, 9] };
const evening: Task = { id: 1, text: 'Evening', subtasks: [{ id: 3, text: 'Light' }, drink] };
const tasks: Task[] = [{ id: 4, text: drink.text }, evening];

test('the links of one task lead to another card, or become their labels', () => {
  // The id is a text here and a number in the list. Card 9 is already among the task's cards, so
  // removing 7 from [7, 9] leaves [9] and adds nothing.
  const [other, parent] = rewriteBoardReference(tasks, { ...drink, id: '2' }, '7', rum, NOW);
  expect(other).toBe(tasks[0]);
  expect(parent?.subtasks?.[0]).toBe(evening.subtasks?.[0]);
  expect(parent).toMatchObject({
    updatedAt: NOW,
    subtasks: [{}, { text: 'Drink [Rum](tavrin://board/9)', boardItemIds: [9], updatedAt: NOW }],
  });

  const [unlinked] = rewriteBoardReference(tasks, { ...drink, id: 4 }, 7, null, NOW);
  // The strict comparison also fails if an undefined list of card ids is added.
  expect(unlinked).toStrictEqual({ id: 4, text: 'Drink Tea', updatedAt: NOW });
});

test('a task that was edited meanwhile is not changed', () => {
  const stale = { ...drink, text: 'Drink [Tea](tavrin://board/7) now' };
  expect(rewriteBoardReference(tasks, stale, 7, rum, NOW)).toBe(tasks);
});
