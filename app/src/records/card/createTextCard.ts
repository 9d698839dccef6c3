import type { BoardItem, BoardItemId } from './boardItem';
import { normalizeBulletText } from './bulletText';

type CardOptions = Pick<BoardItem, 'createdAt' | 'metadata' | 'partition'> & {
  id: BoardItemId;
  now?: string;
};

/** Null for a text without words and for a card without an id. */
export function createTextCard(
  text: unknown,
  { id, now = new Date().toISOString(), createdAt = now, metadata, partition }: CardOptions,
): BoardItem | null {
  if (typeof text !== 'string' || !text.trim() || id == null || id === '') return null;
  return {
    id,
    type: 'text',
    content: normalizeBulletText(text.trim()),
    createdAt,
    updatedAt: now,
    pinned: false,
    ...(metadata !== undefined && { metadata }),
    ...(partition !== undefined && { partition }),
  };
}
