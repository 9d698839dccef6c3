/*
 * Checks that undoing an archive action changes only a card that still has the archive time set by
 * that action, and that its tab is reset only if nobody has moved it since.
 */
import { expect, test } from 'vitest';
import type { BoardItem } from '../../records/card/boardItem';
import { revertArchiveBatch } from './revertArchiveBatch';

const card = (archivedAt: string | null, partition?: string): BoardItem => ({
  id: 1,
  type: 'text',
  content: 'Tea',
  archivedAt,
  partition,
});

test.each<[string, BoardItem, BoardItem]>([
  ['a card comes back to its tab', card('noon'), card(null, 'Cups')],
  ['a card that was moved since stays in its new tab', card('noon', 'New'), card(null, 'New')],
  ['a card that was archived again since stays there', card('evening'), card('evening')],
])('%s', (_rule, now, reverted) => {
  // Archiving took the card out of `Cups`, so a card found in `New` only loses its archive time.
  const batch = { items: [card(null, 'Cups')], afterItems: [card('noon')], archiveAt: 'noon' };
  expect(revertArchiveBatch([now], batch, 'later')).toMatchObject([reverted]);
});
