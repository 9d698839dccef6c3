import { expect, test } from 'vitest';
import type { BoardItem } from '../../records/card/boardItem';
import type { BoardCardProps } from '../boardProps';
import { areBoardCardPropsEqual } from './areBoardCardPropsEqual';

const item: BoardItem = { id: 1, type: 'text', content: 'a', metadata: { title: 'A' } };
const card = { item, isEditing: false, editText: '' } as BoardCardProps;
const edited = { ...card, isEditing: true };

test.each<[string, BoardCardProps, Partial<BoardCardProps>, boolean]>([
  ['an equal copy of the card', card, { item: { ...item, metadata: { title: 'A' } } }, true],
  ['a function that acts on the board of its time', card, { onDelete: () => {} }, true],
  ['what is written in another card', card, { editText: 'b' }, true],
  ['what is written in this card', edited, { editText: 'b' }, false],
  ['a source link that is written', edited, { editSourceUrl: 'b' }, false],
  ['the beginning of editing', card, { isEditing: true }, false],
  ['a change of the card', card, { item: { ...item, updatedAt: 'now' } }, false],
  ['a title that was found', card, { item: { ...item, metadata: { title: 'B' } } }, false],
  ['a player that stopped', card, { mediaPlayState: false }, false],
])('%s draws a card anew only where it shows', (_change, before, change, isEqual) => {
  expect(areBoardCardPropsEqual(before, { ...before, ...change })).toBe(isEqual);
});
