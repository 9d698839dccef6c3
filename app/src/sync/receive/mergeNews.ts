import type { BoardItem } from '../../records/card/boardItem';
import { keepUnreadable, toStoredEntries } from '../../records/read/readList';
import { readStored } from '../../records/read/readStored';
import { stringifyList } from '../../records/stringifyList';
import { parseOr } from '../../storage/storedText';
import { SYNCED_STORAGE_KEYS, type SyncedStorageKey } from '../../storage/syncKeys';
import { DELETED_IDS_KEY, getIds, type TombstoneMap } from '../../storage/tombstones';
import { parseTrash, TRASH_KEY } from '../../storage/trash';
import { BOARD_KEY, BOARD_RECOVERY_KEY } from '../../utils/boardSync';
import { isRecord } from '../../utils/isRecord';
import { letPageWork } from '../../utils/letPageWork';
import { toTime } from '../../utils/toTime';
import { findUnsentKeys } from '../known/findUnsentKeys';
import {
  findChangedKeys,
  readSyncedRawValues,
  type SyncedTexts,
  textOf,
} from '../known/readSynced';
import { restoreLinkTitles } from '../known/restoreLinkTitles';
import type { SyncContext } from '../known/syncTypes';
import { noteSent } from '../known/unsentChanges';
import { type SyncedValues, type SyncMeta, tellsOf } from '../merge/buildMergePlan';
import { buildTrashAfterSync } from '../merge/buildTrashAfterSync';
import { isSameValue } from '../merge/canonicalJson';
import { mergeSyncedValues } from '../merge/mergeSyncedValues';
import { mergeTombstones } from '../merge/mergeTombstones';
import { readLists } from '../merge/readLists';
import { CUSTOM_MERGED_SYNC_KEYS, SCALAR_SYNC_KEYS } from '../merge/syncKeyLists';
import { TASK_LIST_SYNC_KEYS } from '../merge/taskListKeys';
import type { PullStart } from './beginPull';
import { LINKS_KEY, type News } from './downloadNews';
import { readTexts, storeTogether, type Texts } from './storeTogether';

const META_KEY = 'nefo-sync-meta';

/** Records move from list to list within each of these. All else is small. */
const LISTS: readonly (readonly SyncedStorageKey[])[] = [
  TASK_LIST_SYNC_KEYS,
  [BOARD_KEY, BOARD_RECOVERY_KEY],
];
const OTHERS = SYNCED_STORAGE_KEYS.filter((key) => !LISTS.some((keys) => keys.includes(key)));

const ARCHIVE_KEY = 'nefo-archived-tasks';
const LONG_ARCHIVE = 1_000_000;
/**
 * Without its owner, another account could take the archive for its own. With another difficulty, the page would
 * celebrate a level that the user doesn't have.
 */
const WITH_ARCHIVE = [ARCHIVE_KEY, 'nefo-sync-owner', 'nefo-xp-multiplier'];

/** After so many merges that a change has made outdated, one runs without a pause, and the page waits for it. */
const PATIENCE = 5;

/**
 * Merges piece by piece, so that the page goes on meanwhile, and stores the result in one go, or in two where
 * a long archive is new. Where anything was changed in between, it merges anew. Answers what is stored then.
 */
export async function mergeNews(
  context: SyncContext,
  start: PullStart,
  news: News,
  assertCurrent: () => Promise<void>,
): Promise<{ texts: SyncedTexts; hasChanges: boolean }> {
  const { storage, userId } = context.host;
  for (let attempt = 1; ; attempt++) {
    const pause = attempt > PATIENCE ? async () => {} : letPageWork;
    const texts = readSyncedRawValues(storage);
    const trash = storage.getItem(TRASH_KEY);
    const local = start.parseTexts(texts);
    await pause();
    const remote = await shareRecords(local, news.data, pause);

    const removedKeys = findRemovedKeys(context, start, texts, Object(local[META_KEY]));
    const ours = { ...local, [META_KEY]: keepRemoved(removedKeys, local, remote) };
    const merged = await merge(ours, remote, news.isPartial, pause);
    if (merged[BOARD_KEY]) {
      const links = parseOr<unknown>(storage.getItem(LINKS_KEY), {});
      merged[BOARD_KEY] = nameCards(merged[BOARD_KEY], local, remote, links);
    }
    const unsentKeys = findUnsentKeys(
      merged,
      local,
      { ...news, data: remote },
      start,
      findChangedKeys(start.texts, texts),
    );
    merged[META_KEY] = keepTimes(merged, remote, unsentKeys);
    await pause();

    const changed = await writeChanged(merged, local, pause);
    const hasChanges = [...changed.keys()].some((key) => key !== META_KEY);
    if (merged[BOARD_RECOVERY_KEY]) changed.set(TRASH_KEY, writeTrash(trash, merged));
    changed.set('nefo-sync-owner', userId);
    // With this note, the cloud accepts this device's next changes, since they contain those of this version.
    changed.set('nefo-sync-remote-updated-at', news.version);

    let known = texts;
    const isUnchanged = () =>
      !findChangedKeys(known, readSyncedRawValues(storage)).length &&
      storage.getItem(TRASH_KEY) === trash;
    await assertCurrent();
    const former = readTexts(storage, changed);
    if (isUnchanged() && storeNewArchive(context, changed)) {
      known = readSyncedRawValues(storage);
      await pause();
      await assertCurrent();
    }
    if (!isUnchanged()) continue;
    storeTogether(context, changed, former);
    const sentKeys = SYNCED_STORAGE_KEYS.filter((key) => !unsentKeys.includes(key));
    noteSent(storage, sentKeys, {});
    context.forgetKeys(sentKeys);
    context.markForUpload(unsentKeys);
    const stored = SYNCED_STORAGE_KEYS.map((key) =>
      changed.has(key) ? (changed.get(key) ?? null) : textOf(texts, key),
    );
    context.cloudCopy.noteNews(news, start, stored, unsentKeys);
    return { texts: stored, hasChanges };
  }
}

/**
 * The archive is the longest list, and a browser needs some 10 ms to store a million characters. So the first
 * download stores it by itself, before all else, and the page can work in between. Nothing can get lost by that, also
 * if the page closes then, as this device had no archive. Answers whether it has stored one.
 */
function storeNewArchive(context: SyncContext, changed: Texts): boolean {
  const isLong = (changed.get(ARCHIVE_KEY)?.length ?? 0) >= LONG_ARCHIVE;
  if (!isLong || context.host.storage.getItem(ARCHIVE_KEY) !== null) return false;
  try {
    storeTogether(context, new Map([...changed].filter(([key]) => WITH_ARCHIVE.includes(key))));
    return true;
  } catch {
    // There may be room once other lists have shrunk.
    return false;
  }
}

/** What the user has deleted here must not come back, whatever the clocks of other devices say. */
function findRemovedKeys(
  { dirtyKeysRef }: SyncContext,
  { last }: PullStart,
  texts: SyncedTexts,
  times: SyncMeta,
): SyncedStorageKey[] {
  return [...CUSTOM_MERGED_SYNC_KEYS, ...SCALAR_SYNC_KEYS].filter(
    (key) =>
      key !== DELETED_IDS_KEY &&
      textOf(texts, key) === null &&
      // A value that got lost has no time of a change.
      times[key] !== 0 &&
      (dirtyKeysRef.current.has(key) || last?.changedKeys.includes(key)),
  );
}

/** Gives values that are the same as in the cloud the cloud's time, or they would look like later choices. */
function keepTimes(
  merged: SyncedValues,
  remote: SyncedValues,
  unsentKeys: readonly SyncedStorageKey[],
): unknown {
  const theirs = Object(remote[META_KEY]);
  const times = Object.entries(Object(merged[META_KEY])).map(([key, time]) => {
    const isUnsent = unsentKeys.some((unsent) => unsent === key);
    return [key, isUnsent || typeof theirs[key] !== 'number' ? time : theirs[key]];
  });
  return Object.fromEntries(times);
}

/** The times of this device's changes, with those removals as the last of all. */
function keepRemoved(
  removedKeys: readonly SyncedStorageKey[],
  local: SyncedValues,
  remote: SyncedValues,
): unknown {
  const [ours, theirs] = [local, remote].map(({ [META_KEY]: times }) =>
    isRecord(times) ? times : {},
  );
  const times = removedKeys.map((key) => {
    const value = remote[key];
    const changedAt = isRecord(value) ? toTime(value.updatedAt) : 0;
    return [key, Math.max(toTime(ours?.[key]), toTime(theirs?.[key]) + 1, changedAt + 1)] as const;
  });
  return { ...ours, ...Object.fromEntries(times) };
}

/**
 * Reads all lists of the cloud, which the merge then needn't do again. Most records are the same on both sides:
 * once they are the very same objects, all that follows is quick.
 */
async function shareRecords(local: SyncedValues, remote: SyncedValues, pause: Pause) {
  const shared: Values = { ...remote };
  for (const key of LISTS.flat()) {
    const [ours, theirs] = [local[key], remote[key]];
    if (!Array.isArray(theirs)) continue;
    const [, read] = readLists(key, ours, theirs);
    if (Array.isArray(ours) && ours.length) shared[key] = toStoredEntries(read);
    await pause();
  }
  return shared;
}

type Values = { -readonly [Key in SyncedStorageKey]?: unknown };
type Pause = () => Promise<void>;

async function merge(
  local: SyncedValues,
  remote: SyncedValues,
  isPartial: boolean,
  pause: Pause,
): Promise<Values> {
  const merged: Values = {};
  for (const keys of [...LISTS, OTHERS]) {
    if (isPartial && keys !== OTHERS && !keys.some((key) => tellsOf(remote, key))) continue;
    const pick = (values: SyncedValues): SyncedValues =>
      Object.fromEntries(
        [...keys, DELETED_IDS_KEY, META_KEY].flatMap((key) =>
          key in values ? [[key, values[key as SyncedStorageKey]]] : [],
        ),
      );
    const { [DELETED_IDS_KEY]: known } = merged;
    Object.assign(merged, mergeSyncedValues(pick(local), pick(remote), isPartial));
    if (known) {
      const marks = merged[DELETED_IDS_KEY] as TombstoneMap;
      merged[DELETED_IDS_KEY] = mergeTombstones(known as TombstoneMap, marks);
    }
    await pause();
  }
  return merged;
}

function nameCards(merged: unknown, local: SyncedValues, remote: SyncedValues, links: unknown) {
  const [cards = [], ours = [], theirs = []] = [merged, local[BOARD_KEY], remote[BOARD_KEY]].map(
    (list) => readStored<readonly BoardItem[]>(BOARD_KEY, list ?? [], []),
  );
  return keepUnreadable(merged, restoreLinkTitles(cards, ours, theirs, links));
}

/** The texts of all values that are not as they were. */
async function writeChanged(merged: Values, local: SyncedValues, pause: Pause) {
  const texts = new Map<SyncedStorageKey, string | null>();
  for (const key of SYNCED_STORAGE_KEYS) {
    if (!(key in merged)) continue;
    const value = merged[key] ?? null;
    const stored = Array.isArray(value) ? toStoredEntries(value) : value;
    if (isSameValue(stored, local[key] ?? (Array.isArray(value) ? [] : null))) continue;
    texts.set(key, value === null ? null : stringifyList(value));
    await pause();
  }
  // Should the page crash in between, a record that moves is in its new list before it goes from the old one.
  const loses = (key: SyncedStorageKey) => {
    const kept = new Set(getIds(merged[key]));
    return Number(getIds(local[key]).some((id) => !kept.has(id)));
  };
  return new Map<string, string | null>(
    [...texts].sort(([one], [other]) => loses(one) - loses(other)),
  );
}

export function writeTrash(text: string | null, merged: SyncedValues): string | null {
  const trash = parseTrash(text);
  const [recovery = [], board = []] = [BOARD_RECOVERY_KEY, BOARD_KEY].map((key) =>
    readStored<readonly BoardItem[]>(key, merged[key as SyncedStorageKey] ?? [], []),
  );
  const tombstones = (merged[DELETED_IDS_KEY] ?? {}) as TombstoneMap;
  const next = buildTrashAfterSync(trash, recovery, tombstones, board);
  return next.length || text !== null ? stringifyList(keepUnreadable(trash, next)) : null;
}
