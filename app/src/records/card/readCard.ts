import { isRecord } from '../../utils/isRecord';
import { perObject } from '../perObject';
import { keepIdsApart } from '../read/keepIdsApart';
import {
  aFlag,
  anId,
  aShownText,
  aText,
  aTextOrNull,
  aTime,
  aTimeOrNull,
  listOf,
  mapOf,
  oneOf,
  orNull,
  readFields,
  shownListOf,
} from '../read/readFields';
import { readList } from '../read/readList';
import type { BoardItem, BoardThought } from './boardItem';
import { readLinkMetadata } from './linkMetadata';

/** Reads the cards of a stored board. Imports, syncs and older versions may have left damaged ones. */
export function readCards(stored: unknown): readonly BoardItem[] {
  const keepApart = keepIdsApart<BoardItem>();
  return readList(stored, (entry) => {
    if (!isRecord(entry) || !Object.keys(entry).length) return;
    return keepApart(readCard(entry));
  });
}

/** Each change of the board reads it again, with hundreds of cards that are the same as before. */
const readCard = perObject((stored: Record<string, unknown>): BoardItem => {
  const card = readFields<Partial<BoardItem>>(stored, FIELDS);
  const { id, type, content = '' } = card;
  if (id !== undefined && type && content === card.content) return card as BoardItem;
  return { ...card, id: id ?? `unnamed-${content}`, type: type ?? 'text', content };
});

function readThoughts(stored: unknown) {
  const keepApart = keepIdsApart<BoardThought>();
  const read = (entry: unknown) => {
    const thought = readThought(entry);
    return thought && nameByText(keepApart(thought));
  };
  return shownListOf('content', read)(stored);
}

function readThought(stored: unknown): BoardThought | undefined {
  if (!isRecord(stored)) return;
  const thought = readFields<BoardThought>(stored, THOUGHT_FIELDS);
  return thought.id === undefined ? { ...thought, id: `unnamed-${thought.content}` } : thought;
}

/** The id also names the thought's elements in the page, where it can only be a text. */
const nameByText = (thought: BoardThought): BoardThought =>
  typeof thought.id === 'string' ? thought : { ...thought, id: String(thought.id) };

const THOUGHT_FIELDS = {
  id: anId,
  content: aShownText,
  images: listOf((image) => (isRecord(image) && aText(image.src) ? image : undefined)),
  createdAt: aTimeOrNull,
  updatedAt: aTimeOrNull,
};

const FIELDS = {
  id: anId,
  // A card of an unknown type is read as a text card.
  type: oneOf('text', 'image'),
  content: aShownText,
  metadata: orNull(readLinkMetadata),
  title: aText,
  filename: aText,
  filenameModified: aFlag,
  sourceUrl: aText,
  sourceModifiedAt: aTimeOrNull,
  isUpload: aFlag,
  note: aText,
  noteCreatedAt: aTimeOrNull,
  noteUpdatedAt: aTimeOrNull,
  thoughts: readThoughts,
  pinned: aFlag,
  partition: aTextOrNull,
  tab: aTextOrNull,
  archivedAt: aTimeOrNull,
  createdAt: aTimeOrNull,
  updatedAt: aTimeOrNull,
  _boardSync: readSyncMetadata,
};

/** A card without these times counts as changed at its last update. */
function readSyncMetadata(stored: unknown) {
  if (!isRecord(stored) || typeof aTime(stored.revision) !== 'number') return;
  return readFields(stored, {
    fields: readClocks,
    thoughts: (thoughts: unknown) => mapOf(readThoughtStamps)(thoughts) ?? {},
    restoredAt: (time: unknown) => aTime(time) ?? 0,
    rewrittenAt: aTime,
  });
}

const readThoughtStamps = (stamps: unknown) =>
  isRecord(stamps) && readClock(stamps.life)
    ? readFields(stamps, { fields: readClocks })
    : undefined;

const readClocks = (clocks: unknown) => mapOf(readClock)(clocks) ?? {};

export const readClock = (clock: unknown) =>
  isRecord(clock) && typeof aTime(clock.at) === 'number' && typeof aTime(clock.seq) === 'number'
    ? clock
    : undefined;
