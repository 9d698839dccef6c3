/*
 * Checks how edits reach a card that may have been changed in storage since it was opened. The
 * first table opens a form, overwrites some of its fields and applies it to the stored card, where
 * edits from both sides have to be joined. The second applies the text of a single thought, which
 * may add, change, delete or restore it, or change nothing.
 */
import { expect, test } from 'vitest';
import {
  BOARD_ORIGINAL_NOTE,
  type BoardItem,
  type BoardThought,
} from '../../records/card/boardItem';
import { applyCardForm, applyThought, type CardForm, openCardForm } from './cardEdits';

const NOW = '2026-09-18T08:24:00.000Z';
/**
 * Has no `updatedAt`, so a thought that is expected as it stands here also proves that it was not
 * stamped.
 */
const thought = (id: string, content: string): BoardThought => ({ id, content, createdAt: id });
/**
 * The picture keeps this thought in the card when its text is emptied, while one without a picture
 * is dropped.
 */
const pictured = { ...thought('c', 'Cup'), images: [{ src: 'cup.png' }] };
const card: BoardItem = {
  id: 1,
  type: 'text',
  content: 'Tea',
  metadata: { title: 'Shop', icon: 'cup' },
  thoughts: [thought('a', 'Black'), thought('b', 'Green'), pictured],
};
/**
 * Has a note but no file name, so the rows can show a name being given and the note being emptied
 * or changed.
 */
const photo: BoardItem = { id: 2, type: 'image', content: 'https://a.test/cup.png', note: 'Mine' };

// Each row holds the card as opened, the fields written in the form, the fields another window
// stored meanwhile, and the expected differences from that stored card. From 'Tea', one side
// writes 'Green Tea' and the other 'Tea for two', which has to become 'Green Tea for two'. The
// short link is the exception: its looked-up address replaced the content meanwhile, yet the
// written text stands alone and isn't mixed with it.
test.each<[string, BoardItem, Partial<CardForm>, Partial<BoardItem>, Partial<BoardItem>]>([
  [
    'the text, while another window changes the title',
    card,
    { text: '• Coffee' },
    { metadata: { title: 'New' } },
    { content: '- Coffee', metadata: { title: 'New' } },
  ],
  [
    'the text and a thought, while another window writes on in both',
    card,
    { text: 'Green Tea', thoughts: [thought('a', 'Very Black')] },
    { content: 'Tea for two', thoughts: [thought('a', 'Black with milk')] },
    {
      content: 'Green Tea for two',
      thoughts: [{ ...thought('a', 'Very Black with milk'), updatedAt: NOW }],
    },
  ],
  [
    'a short link into other words, while the video behind it is looked up',
    { ...card, content: 'https://b23.tv/a' },
    { text: 'Call Ada' },
    {
      content: 'https://www.bilibili.com/video/BV1xx',
      metadata: {
        shortSourceUrl: 'https://b23.tv/a',
        resolvedUrl: 'https://www.bilibili.com/video/BV1xx',
      },
    },
    { content: 'Call Ada' },
  ],
  [
    'the title, which is marked so that the title of the linked page never replaces it',
    card,
    { title: 'Mine' },
    { content: 'Cocoa' },
    { content: 'Cocoa', metadata: { title: 'Mine', icon: 'cup', titleEdited: true } },
  ],
  [
    'the title, while another window writes on in it',
    card,
    { title: 'Shop for tea' },
    { metadata: { title: 'My Shop', titleEdited: true } },
    { metadata: { title: 'My Shop for tea', titleEdited: true } },
  ],
  [
    'one thought, while another window changes a second and adds a third',
    card,
    { thoughts: [thought('a', '  White\n    tea '), thought('b', 'Green')] },
    { thoughts: [thought('a', 'Black'), thought('b', 'Jasmine'), thought('d', 'New')] },
    {
      thoughts: [
        { ...thought('a', 'White\n  tea'), updatedAt: NOW },
        thought('b', 'Jasmine'),
        thought('d', 'New'),
      ],
    },
  ],
  [
    'a thought that another window deletes, which comes back',
    card,
    { thoughts: [thought('a', 'White'), thought('b', 'Green')] },
    { thoughts: [] },
    { thoughts: [{ ...thought('a', 'White'), updatedAt: NOW }] },
  ],
  [
    'thoughts to nothing: one with a picture stays',
    card,
    { thoughts: [thought('a', ' '), thought('b', 'Green'), thought('c', '')] },
    {},
    { thoughts: [thought('b', 'Green'), { ...pictured, content: '', updatedAt: NOW }] },
  ],
  [
    "an image's name, source and note",
    photo,
    { title: 'Cup', sourceUrl: ' https://b.test ', note: ' ' },
    {},
    {
      filename: 'Cup',
      filenameModified: true,
      sourceUrl: 'https://b.test',
      note: undefined,
      noteUpdatedAt: NOW,
    },
  ],
  [
    'an image to no name, which keeps its own',
    photo,
    { title: '' },
    { filename: 'a' },
    { filename: 'a' },
  ],
])('the form changes %s', (_rule, opened, written, meanwhile, expected) => {
  // Opened from the earlier card, not the stored one. Passed along with the written form, it shows
  // which fields the user changed.
  const form = openCardForm(opened);
  // The spread is shallow, so a row's `metadata` or `thoughts` replaces the whole value: with only
  // a title given, the icon is gone from the stored card too.
  const stored = { ...opened, ...meanwhile };
  // Fields that a row doesn't name must come out as stored. `note: undefined` overrides the stored
  // note, and `toEqual` treats it like a missing field. The new stamp is expected even where an
  // emptied image name leaves the name as it was.
  expect(applyCardForm(stored, form, { ...form, ...written }, NOW)).toEqual({
    ...stored,
    ...expected,
    updatedAt: NOW,
  });
});

/**
 * The time and the id are handed in, so a new thought can be compared exactly. The id serves only
 * a thought that had none: 'gone' comes back under its own.
 */
const stamps = { now: NOW, newId: 'new' };
// Each row gives the card, the id of the thought or null for a new one, the typed text, and the
// expected fields or null. Text is trimmed first, so ' Red ' is stored as 'Red' and a lone space
// counts as empty.
test.each<[string, BoardItem, string | null, string, Partial<BoardItem> | null]>([
  [
    'is added',
    { ...card, thoughts: undefined },
    null,
    ' Red ',
    { thoughts: [{ id: 'new', content: 'Red', createdAt: NOW, updatedAt: NOW }] },
  ],
  [
    'is deleted when its text is emptied',
    card,
    'a',
    ' ',
    { thoughts: [thought('b', 'Green'), pictured] },
  ],
  [
    'with a picture stays when its text is emptied',
    { ...card, thoughts: [pictured] },
    'c',
    '',
    { thoughts: [{ ...pictured, content: '', updatedAt: NOW }] },
  ],
  [
    'that another window deleted comes back with what was typed',
    { ...card, thoughts: [] },
    'gone',
    'Red',
    { thoughts: [{ id: 'gone', content: 'Red', createdAt: NOW, updatedAt: NOW }] },
  ],
  ['that another window deleted stays deleted if nothing was typed', card, 'gone', ' ', null],
  [
    "that is stored as the card's note is changed there",
    photo,
    BOARD_ORIGINAL_NOTE,
    'Yours',
    { note: 'Yours' },
  ],
  [
    "that would be the card's note is not created without a text",
    card,
    BOARD_ORIGINAL_NOTE,
    ' ',
    null,
  ],
])('a thought %s', (_rule, item, id, text, expected) => {
  const changed = applyThought(item, id, text, undefined, stamps);
  // `toMatchObject` ignores card fields that a row doesn't name, but arrays must have the same
  // length, so a thought that should be deleted can't linger unnoticed. Null means that there is
  // nothing to store, and is checked separately because no stamp is expected then.
  if (expected) expect(changed).toMatchObject({ ...expected, updatedAt: NOW });
  else expect(changed).toBeNull();
});
