/*
 * Builds new text cards from untyped input, turning pasted bullets into Markdown before the outer
 * blanks are trimmed.
 */
import type { BoardItem, BoardItemId } from './boardItem';
import { normalizeBulletText } from './bulletText';
import { trimText } from './trimText';

type CardOptions = Pick<BoardItem, 'createdAt' | 'metadata' | 'partition'> & {
  id: BoardItemId;
  now?: string;
};

/** Creates a text card. Null for a text without letters, or without an id. */
export function createTextCard(
  text: unknown,
  { id, now = new Date().toISOString(), createdAt = now, metadata, partition }: CardOptions,
): BoardItem | null {
  // The id is compared with null and the empty text because 0 is a valid id that a plain truth
  // test would refuse.
  if (typeof text !== 'string' || !text.trim() || id == null || id === '') return null;
  return {
    id,
    type: 'text',
    content: trimText(normalizeBulletText(text)),
    createdAt,
    updatedAt: now,
    pinned: false,
    ...(metadata !== undefined && { metadata }),
    ...(partition !== undefined && { partition }),
  };
}
