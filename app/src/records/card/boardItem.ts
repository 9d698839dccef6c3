import type { BoardSyncMetadata } from '../../utils/boardSync';
import { parseStoredDate } from '../../utils/dateUtils';
import { perObject } from '../perObject';

/** Outside writers use texts, so ids are compared as text. */
export type BoardItemId = number | string;

export type ThoughtImage = { id?: string; src: string; name?: string };

/** A dated comment on a card. */
export type BoardThought = {
  id: string;
  content: string;
  images?: ThoughtImage[];
  createdAt?: string | number;
  updatedAt?: string | number;
};

/**
 * A card. Links, videos, music, posts and checklists are text cards: their content tells them apart.
 * Fields that this version does not know are carried along and merged like any other.
 */
export type BoardItem = {
  id: BoardItemId;
  type: 'text' | 'image';
  /** Markdown, or the image's source: a storage path, a data URL or an address. */
  content: string;
  /** What the link preview found out. */
  metadata?: { title?: string; titleEdited?: boolean; [field: string]: unknown } | null;
  /** Set by outside writers. */
  title?: string;
  filename?: string;
  filenameModified?: boolean;
  sourceUrl?: string;
  sourceModifiedAt?: string;
  /** The content is a path in cloud file storage. */
  isUpload?: boolean;
  /** An image on its way in; such a card is in memory only. */
  isImagePending?: boolean;
  imageLoadingStage?: 'compressing' | 'uploading' | 'processing';
  /** Older cards had one note; it is shown as the first thought. */
  note?: string;
  noteCreatedAt?: string | number;
  noteUpdatedAt?: string | number;
  thoughts?: BoardThought[];
  pinned?: boolean;
  /** The card's tab. Older cards carry it in `tab`, which counts only without an own `partition`. */
  partition?: string | null;
  tab?: string | null;
  archivedAt?: string | null;
  createdAt?: string | number;
  updatedAt?: string | number;
  _boardSync?: BoardSyncMetadata;
};

/** Ids are compared as text; of equal ones the last card counts. */
export const cardsById = perObject(
  (cards: readonly BoardItem[]): ReadonlyMap<string, BoardItem> =>
    new Map(cards.map((card) => [String(card.id), card])),
);

/** A deleted record as it was stored, with the key that it came from. */
export type TrashEntry<Content = unknown> = {
  content: Content;
  sourceKey: string;
  deletedAt: string;
};

/** The id under which a card's older note is shown and edited like a thought. */
export const BOARD_ORIGINAL_NOTE = 'board-original-note';

/** The card's thoughts from old to new, after its older note. */
export function getItemThoughts(item: BoardItem): BoardThought[] {
  const { note, noteCreatedAt, noteUpdatedAt, createdAt } = item;
  const dated = (thought: BoardThought) => {
    const validAt = validDateOr(thought.createdAt, createdAt);
    return validAt === thought.createdAt ? thought : { ...thought, createdAt: validAt };
  };
  const thoughts = (Array.isArray(item.thoughts) ? item.thoughts : [])
    .filter((thought) => typeof thought?.content === 'string')
    .map(dated)
    .sort((left, right) => timeOf(left) - timeOf(right));
  if (typeof note !== 'string' || !note.trim()) return thoughts;
  const original = { id: BOARD_ORIGINAL_NOTE, content: note, createdAt: noteCreatedAt };
  return [{ ...dated(original), updatedAt: noteUpdatedAt }, ...thoughts];
}

export const validDateOr = <Value, Fallback>(value: Value, fallback: Fallback) =>
  parseStoredDate(value) ? value : fallback;

function timeOf({ createdAt }: BoardThought): number {
  return parseStoredDate(createdAt)?.getTime() ?? 0;
}
