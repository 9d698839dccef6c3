import type { BoardItem, BoardItemId } from './boardItem';
import { normalizeBulletText } from './bulletText';

type CardOptions = Pick<BoardItem, 'createdAt' | 'metadata' | 'partition'> & {
  id: BoardItemId;
  now?: string;
};

/** Creates a text card. Null for a text without letters, or without an id. */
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

/**
 * If the first line is indented, as in a piece of a list or a program, all lines are moved to the left
 * together.
 */
function readContent(text: string): string {
  const content = normalizeBulletText(text.replace(/^\s*\n/, ''));
  const [indent] = content.match(/^[ \t]*/) ?? [''];
  return content.replaceAll(`\n${indent}`, '\n').trim();
}
