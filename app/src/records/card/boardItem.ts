import type { BoardSyncMetadata } from '../../utils/boardSync';
import { parseStoredDate } from '../../utils/dateUtils';
import { perObject } from '../perObject';

/** The application uses numbers, and programs outside use texts. So ids are compared as texts. */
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
 * A card. Links, videos, music, posts and checklists are text cards, too: what a card shows follows
 * from its content. Unknown fields, for example of a newer version, are kept and merged like any other.
 */
export type BoardItem = {
  id: BoardItemId;
  type: 'text' | 'image';
  /** Markdown, or the image's source: a path in cloud storage, a data URL or a web address. */
  content: string;
  /** What is known of the page behind the card's link. */
  metadata?: { title?: string; titleEdited?: boolean; [field: string]: unknown } | null;
  /** Set only by programs outside. */
  title?: string;
  filename?: string;
  filenameModified?: boolean;
  sourceUrl?: string;
  sourceModifiedAt?: string;
  /** Whether the content is a path in cloud storage. */
  isUpload?: boolean;
  /** Whether the image is still being uploaded. Such a card is only in memory. */
  isImagePending?: boolean;
  imageLoadingStage?: 'compressing' | 'uploading' | 'processing';
  /** Older cards have a single note, which is shown as the first thought. */
  note?: string;
  noteCreatedAt?: string | number;
  noteUpdatedAt?: string | number;
  thoughts?: BoardThought[];
  pinned?: boolean;
  /**
   * The card's tab. Older cards have it in `tab`, which is read only if there is no field `partition`.
   */
  partition?: string | null;
  tab?: string | null;
  archivedAt?: string | null;
  createdAt?: string | number;
  updatedAt?: string | number;
  _boardSync?: BoardSyncMetadata;
};

/** The cards by their ids as texts. If several have the same id, the last one counts. */
export const cardsById = perObject(
  (cards: readonly BoardItem[]): ReadonlyMap<string, BoardItem> =>
    new Map(cards.map((card) => [String(card.id), card])),
);

/** A deleted record as it was stored, and the key under which it was stored. */
export type TrashEntry<Content = unknown> = {
  content: Content;
  sourceKey: string;
  deletedAt: string;
};

/** The id of a card's older note when it is shown and edited as a thought. */
export const BOARD_ORIGINAL_NOTE = 'board-original-note';

/** The thoughts of a card from old to new, beginning with its older note. */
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
