/*
 * Checks which changes of its props let a card skip rendering. Each row holds a description, the
 * props before, the props that change and whether both sides count as equal.
 */
import { expect, test } from 'vitest';
import type { BoardItem } from '../../records/card/boardItem';
import type { BoardCardProps } from '../cardProps';
import { areBoardCardPropsEqual } from './areBoardCardPropsEqual';

const item: BoardItem = { id: 1, type: 'image', content: 'a', imageLoadingStage: 'compressing' };
const card = { item, isEditing: false, editText: '' } as BoardCardProps;
/**
 * Typed text counts only during editing, so the same `editText` of 'b' is ignored for `card` but
 * not for this one.
 */
const edited = { ...card, isEditing: true };

test.each<[string, BoardCardProps, Partial<BoardCardProps>, boolean]>([
  ['another callback', card, { onDelete: () => {} }, true],
  ['a text that is typed into another card', card, { editText: 'b' }, true],
  ['a text that is typed into this card', edited, { editText: 'b' }, false],
  ['a source link that is typed', edited, { editSourceUrl: 'b' }, false],
  ['the beginning of editing', card, { isEditing: true }, false],
  [
    'the next stage of loading a picture',
    card,
    { item: { ...item, imageLoadingStage: 'uploading' } },
    false,
  ],
  ['a player that stopped', card, { mediaPlayState: false }, false],
])(
  'after %s, a card is rendered again only if it may look different',
  (_change, before, change, isEqual) => {
    // A prop that `before` lacks counts as changed: `mediaPlayState` goes from undefined to false.
    expect(areBoardCardPropsEqual(before, { ...before, ...change })).toBe(isEqual);
  },
);
