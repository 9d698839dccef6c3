/*
 * Checks that an id from a link leads to the record with its title, text and permalink, and that a
 * card that isn't found is told apart as deleted or missing.
 */
import { expect, test } from 'vitest';
import type { BoardItem } from '../card/boardItem';
import type { Task } from '../task/task';
import { getReferenceAvailability, resolveReference } from './resolveReference';

const tea: BoardItem = {
  id: 'a b',
  type: 'text',
  content: '# Tea\n•green',
  note: 'Hot',
  thoughts: [{ id: 'c', content: ' ' }],
};
const step: Task = { id: 6, text: 'Buy rice' };
const task: Task = { id: 5, text: 'Shop & cook', previousTaskIds: ['4'], subtasks: [step] };

test('a reference leads to a card, a task or a step, also by a former id', () => {
  expect(resolveReference({ kind: 'board', sourceId: 'a b' }, [], [tea])).toEqual({
    title: 'Tea',
    content: 'Hot\n\n# Tea\n- green',
    url: 'https://tavrin.example/board/a%20b',
    source: tea,
  });
  // The link holds the former id 4, but the permalink is built from the current id 5.
  expect(resolveReference({ kind: 'task', sourceId: '4' }, [task], [])).toEqual({
    title: task.text,
    content: task.text,
    url: 'https://tavrin.example/brain-dump?task=5',
    source: task,
  });
  expect(resolveReference({ kind: 'task', sourceId: '6' }, [task], [])?.source).toBe(step);
  // Task 5 exists, but a board reference is looked up among the cards only.
  expect(resolveReference({ kind: 'board', sourceId: '5' }, [task], [tea])).toBeNull();
});

test('tells a deleted card from one that was never on this device', () => {
  const entry = (sourceKey: string, id: number) => ({ sourceKey, content: { id }, deletedAt: '' });
  const trash = [entry('nefo-pasteboard', 1), entry('nefo-tasks', 2)];
  const tombstones = { 'nefo-pasteboard': { 3: '2026-09-01T00:00:00Z' } };
  // Id 2 is in the trash as a task, so no card was deleted. The name of an inherited object method
  // must not pass for a tombstone.
  const availability = ['a b', '1', 2, 3, 'toString'].map((id) =>
    getReferenceAvailability(id, [tea], trash, tombstones),
  );
  expect(availability).toEqual(['available', 'deleted', 'missing', 'deleted', 'missing']);
});
