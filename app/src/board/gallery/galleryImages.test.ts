/*
 * Checks on one small board that collectGalleryImages keeps the order of the board, skips pictures
 * without an address and fills in what a thought's picture lacks.
 */
import { expect, test } from 'vitest';
import { collectGalleryImages } from './galleryImages';

test('the gallery shows image cards and the pictures in thoughts in the order of the board', () => {
  const images = [{ src: 'a.png', id: 'a', name: 'Cup' }, { src: '' }, { src: 'c.png' }];
  const pictures = collectGalleryImages([
    {
      id: 1,
      type: 'text',
      content: 'Tea',
      createdAt: '2026-09-01',
      partition: 'Cups',
      thoughts: [{ id: 't', content: '', images }],
    },
    { id: 2, type: 'image', content: 'b.png' },
  ]);
  // The third picture's id ends in 2, its place in the full list, because the skipped one still
  // counts.
  expect(pictures).toEqual([
    {
      id: 'thought-image:1:t:a',
      type: 'image',
      content: 'a.png',
      filename: 'Cup',
      createdAt: '2026-09-01',
      partition: 'Cups',
    },
    {
      id: 'thought-image:1:t:2',
      type: 'image',
      content: 'c.png',
      filename: 'image',
      createdAt: '2026-09-01',
      partition: 'Cups',
    },
    { id: 2, type: 'image', content: 'b.png' },
  ]);
});
