import type { BoardItem } from '../../records/card/boardItem';
import type { SyncedStorageKey } from '../../storage/syncKeys';
import { DELETED_IDS_KEY } from '../../storage/tombstones';
import { BOARD_KEY, BOARD_RECOVERY_KEY } from '../../utils/boardSync';
import type { TextNotes } from './noteTexts';
import { knowsLinkTitle } from './restoreLinkTitles';
import { DELETED, diffHashes, diffItemHashes } from './syncHashes';
import type {
  BoardDetails,
  SyncDeltaManifest,
  SyncHashManifest,
  SyncPullRequest,
} from './wireRecords';

export const EVERYTHING: SyncPullRequest = {
  hashes: null,
  repair_ids: [],
  force_board: false,
  local_ids: [],
  item_ids: {},
};

/**
 * Leaves out the hashes of lists that changed here, so that the cloud sends all of them for the merge. Cards are
 * asked for one by one.
 */
export function pruneHashes(
  hashes: SyncHashManifest,
  changedKeys: readonly SyncedStorageKey[],
): SyncHashManifest {
  const dropped = new Set<string>(changedKeys.filter((key) => key !== BOARD_KEY));
  if (dropped.has(DELETED_IDS_KEY)) dropped.add('__deleted_buckets_v1');
  return Object.fromEntries(Object.entries(hashes).filter(([name]) => !dropped.has(name)));
}

/** The records, or marks of deletions by their list and id, that were asked for one by one. */
export function listAskedIds(
  key: SyncedStorageKey,
  { local_ids: cards, item_ids: items }: SyncPullRequest,
): string[] {
  if (isOfBoard(key)) return [...cards];
  if (key !== DELETED_IDS_KEY) return [...(items[key] ?? [])];
  return Object.entries(items).flatMap(([name, ids]) =>
    name.startsWith(DELETED) ? ids.map((id) => `${name.slice(DELETED.length)} ${id}`) : [],
  );
}

/** Whether a list was asked for as if nothing of it were known here. */
export function asksForAll(key: SyncedStorageKey, request: SyncPullRequest): boolean {
  const { hashes, force_board: isBoardForced } = request;
  if (!hashes || (isBoardForced && isOfBoard(key))) return true;
  return !hashes[key] && !(listAskedIds(key, request).length && hashes.__items_v2?.[key]);
}

const isOfBoard = (key: SyncedStorageKey) => key === BOARD_KEY || key === BOARD_RECOVERY_KEY;

/** Finds a card whose title the cloud lacks and this device knows. Each pull repairs only one. */
export function findRepairIds(
  { __board_missing_titles_v1: missing = [] }: SyncHashManifest,
  cards: readonly BoardItem[],
  cache: unknown,
): string[] {
  const wanted = new Set(missing.map(String));
  const card = cards.find((card) => wanted.has(String(card.id)) && knowsLinkTitle(card, cache));
  return card ? [String(card.id)] : [];
}

/** The tasks and marks of deletions that changed here, of all lists that are not needed as a whole. */
export function findLocalItemIds(
  { localItems }: TextNotes,
  { localItems: stored, pendingKeys }: SyncDeltaManifest,
): Record<string, string[]> {
  if (!stored) return {};
  const changed = Object.entries(diffItemHashes(localItems ?? {}, stored)).filter(([name]) => {
    const list = name.startsWith(DELETED) ? DELETED_IDS_KEY : name;
    return !pendingKeys.some((key) => key === list);
  });
  return Object.fromEntries(changed);
}

/** The cards that changed here. Null where they stand in another order: then all of them are needed. */
export function findLocalBoardIds(current: BoardDetails, stored: BoardDetails): string[] | null {
  const [now, before] = [
    current.order.filter((id) => Object.hasOwn(stored.items, id)),
    stored.order.filter((id) => Object.hasOwn(current.items, id)),
  ];
  if (now.some((id, index) => id !== before[index])) return null;
  const changed = new Set([
    ...diffHashes(current.items, stored.items),
    ...diffHashes(current.recoveryItems, stored.recoveryItems),
  ]);
  const ids = [
    ...current.order,
    ...stored.order,
    ...Object.keys(current.recoveryItems),
    ...Object.keys(stored.recoveryItems),
  ];
  return [...new Set(ids)].filter((id) => changed.has(id));
}
