import { isRecord } from '../../utils/isRecord';
import type { SyncHashManifest, SyncPullResult } from '../known/wireRecords';

/** The manifest as it is after a pull. Null where the cloud sent none and none was known. */
export function applyDeltaHashes(
  result: SyncPullResult | null | undefined,
  previous?: SyncHashManifest | null,
): SyncHashManifest | null {
  if (!result) return null;
  const { hashes, hashes_partial, hash_deltas = {}, item_indexes } = result;
  if (!hashes && !previous) return null;
  const isWhole = hashes && !hashes_partial;
  const manifest = { ...(!isWhole && previous), ...hashes };
  applyEdits(manifest, hash_deltas);
  if (!item_indexes) return manifest;

  const { indexes_full, removed_indexes = [] } = result;
  const indexes = { ...(!indexes_full && previous?.__items_v2) };
  for (const key of removed_indexes) delete indexes[key];
  return { ...manifest, __items_v2: applyEdits(indexes, item_indexes) };
}

/** Changes the members of each named record, and answers the same object. */
function applyEdits<Target extends Record<string, unknown>>(
  target: Target,
  edits: NonNullable<SyncPullResult['hash_deltas']>,
): Target {
  const edited = Object.entries(edits).map(([name, { set, remove = [] }]) => {
    const former = Object.hasOwn(target, name) ? target[name] : undefined;
    const members = Object.entries({ ...(isRecord(former) && former), ...set });
    return [name, Object.fromEntries(members.filter(([member]) => !remove.includes(member)))];
  });
  return Object.assign(target, Object.fromEntries(edited));
}
