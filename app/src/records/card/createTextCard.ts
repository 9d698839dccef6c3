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
    content: readContent(text),
    createdAt,
    updatedAt: now,
    pinned: false,
    ...(metadata !== undefined && { metadata }),
    ...(partition !== undefined && { partition }),
  };
}

/** A list that was copied out of another one stands where the text begins, with all of its items. */
function readContent(text: string): string {
  const content = normalizeBulletText(text.replace(/^\s*\n/, ''));
  const [indent] = content.match(/^ +(?=(?:-|\d+[.)]) )/) ?? [''];
  return content.replaceAll(`\n${indent}`, '\n').trim();
}
