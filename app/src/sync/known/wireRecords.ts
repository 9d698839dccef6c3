import type { SyncedStorageKey } from '../../storage/syncKeys';
import type { SyncedValues } from '../merge/buildMergePlan';

type Named<Value> = Record<string, Value>;
type Edits = { set?: Named<unknown>; remove?: readonly string[] };

/** Hashes by which the cloud knows what a device has. The device only keeps them and sends them back. */
export type SyncHashManifest = Named<unknown> & {
  __items_v2?: Named<Named<unknown>>;
  /** Cards that have no title in the cloud. */
  __board_missing_titles_v1?: readonly string[];
  __deleted_buckets_v1?: unknown;
};

export type SyncPullRequest = {
  /** Null asks for everything, and then all other fields are empty. */
  hashes: SyncHashManifest | null;
  repair_ids: readonly string[];
  force_board: boolean;
  local_ids: readonly string[];
  item_ids: Named<readonly string[]>;
  transport?: 'compact-v1';
  thought_refs?: true;
  /** Long texts that this device has, by their hashes. */
  known_strings?: readonly string[];
};

export type SyncPullPage =
  | {
      chunk: string;
      offset: number;
      next: number;
      transfer: string;
      checksum: string;
      complete: boolean;
    }
  | { result: SyncPullResult; complete: true }
  | { code: string; message: string };

/** A long text that was not sent: where it belongs, and its hash. */
export type SyncStringRef =
  | readonly [key: string, item: number, field: string, hash: string]
  | readonly [
      key: string,
      item: number,
      list: 'thoughts',
      hash: string,
      thought: number,
      field: 'content',
    ];

export type SyncPullResult = {
  exists: boolean;
  /** Whether the data is all that the cloud has, and not only what has changed. */
  full?: boolean;
  data?: SyncedValues;
  /** The lists of which only some records were sent. In all others, what is missing is gone there. */
  partial?: readonly SyncedStorageKey[];
  updated_at?: string;
  hashes?: SyncHashManifest;
  hashes_partial?: boolean;
  hash_deltas?: Named<Edits>;
  item_indexes?: Named<Edits>;
  indexes_full?: boolean;
  removed_indexes?: readonly string[];
  string_refs?: readonly SyncStringRef[];
  _checkpoint?: string;
};

/** Null takes a key out of the cloud. */
export type SyncPatch = SyncedValues;

export type PatchRequest = {
  p_patch: SyncPatch;
  /** The version that the patch builds on. */
  p_last_pulled_at: string;
  /** The lists of which only the changes come, with the ids of the records that went. */
  p_gone: Named<readonly string[]>;
};

export type BoardDetails = {
  signature: string;
  items: Named<string>;
  order: readonly string[];
  recoveryItems: Named<string>;
};

/** The hashes of tasks and of marks of deletions, by their list and their id. */
export type ItemHashMap = Named<Named<string>>;

/** What a device knew after its last pull, so that the next one asks only for what is new. */
export type SyncDeltaManifest = {
  userId: string;
  updatedAt: string;
  hashes: SyncHashManifest;
  boardDetails: BoardDetails | null;
  boardSignature: string | null;
  localHashes: Named<string> | null;
  localItems: ItemHashMap | null;
  pendingKeys: readonly SyncedStorageKey[];
};
