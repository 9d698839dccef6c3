/*
 * Maps storage keys to functions that check a stored value. A sound value comes back as the same
 * object, a damaged one as a repaired copy, and an unusable one as undefined, for which
 * `readStored` then uses the default. Damage stays local: a bad field or member is dropped while
 * its neighbours are kept.
 */
import { BOARD_KEY, BOARD_RECOVERY_KEY } from '../../utils/boardSync';
import { isRecord } from '../../utils/isRecord';
import type { TrashEntry } from '../card/boardItem';
import { normalizeTabList } from '../card/boardTabs';
import { readCards, readClock } from '../card/readCard';
import {
  aFlag,
  aNumber,
  anId,
  aRecord,
  aText,
  aTime,
  mapOf,
  orNull,
  readFields,
} from './readFields';
import { readList } from './readList';

/** The readers for the board, its changes, and all deletions. */
export const DATA_READERS: Record<string, (stored: unknown) => unknown> = {
  [BOARD_KEY]: readCards,
  [BOARD_RECOVERY_KEY]: readCards,
  'nefo-pasteboard-tabs': readTabList,
  'nefo-pasteboard-archived-tabs': readTabList,
  'nefo-trash-bin': (stored) => readList(stored, readTrashed),
  'nefo-deleted-ids': mapOf(mapOf(aText)),
  'nefo-data-migrations': aRecord,
  'nefo-sync-meta': mapOf(aTime),
  'nefo-floating-video': orNull(readFloatingVideo),
  'nefo-floating-video-position': readPosition,
  'nefo-floating-music-position': readPosition,
};

/** Returns undefined if one of these fields is missing, since the video couldn't be played. */
function readFloatingVideo(stored: unknown) {
  const { type, id, itemId } = isRecord(stored) ? stored : {};
  // An empty id, or one with a slash or a space, fails the pattern and discards the whole record.
  const isVideo = aText(type) && typeof id === 'string' && /^[\w-]+$/.test(id);
  return isVideo && anId(itemId) !== undefined ? stored : undefined;
}

function readPosition(stored: unknown) {
  // Null stays, but a coordinate of another type is dropped alone: `{ x: 5, y: 'a' }` becomes `{
  // x: 5 }`.
  const place = orNull(aNumber());
  return isRecord(stored) ? readFields(stored, { x: place, y: place }) : undefined;
}

function readTrashed(stored: unknown): TrashEntry | undefined {
  if (!isRecord(stored)) return;
  const isCard = stored.sourceKey === BOARD_KEY;
  return readFields<TrashEntry>(stored, {
    // `readCards` takes a list, so the card is wrapped and unwrapped. If it is unreadable, `[0]`
    // is undefined and only `content` is dropped, not the trash entry.
    content: (record) => (isCard ? readCards([record])[0] : record),
    sourceKey: aText,
    deletedAt: aText,
  });
}

const readTabs = (stored: unknown) =>
  Array.isArray(stored) ? normalizeTabList(stored) : undefined;

/** Older versions stored a list without times, or one that was turned into a record. */
function readTabList(stored: unknown) {
  if (!isRecord(stored)) return readTabs(stored);
  return readFields(stored, {
    tabs: readTabs,
    updatedAt: aTime,
    _members: mapOf((member) =>
      isRecord(member) && readClock(member)
        ? readFields(member, { present: aFlag, order: aNumber() })
        : undefined,
    ),
  });
}
