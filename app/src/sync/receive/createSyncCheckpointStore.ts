/*
 * Offers one IndexedDB object store as a small asynchronous map. Keys are passed beside the
 * values, so a value needs no id of its own but must be cloneable, and a missing key reads as
 * undefined.
 */
import { createDatabase } from '../../storage/createDatabase';

const STORE = 'checkpoints';

export type SyncCheckpointStore = {
  get: (key: string) => Promise<unknown>;
  set: (key: string, value: unknown) => Promise<unknown>;
  delete: (key: string) => Promise<unknown>;
};

/** Keeps what has arrived of a download, also when the window closes. */
export function createSyncCheckpointStore(factory?: IDBFactory): SyncCheckpointStore {
  const run = createDatabase(
    { name: 'tavrin-sync-downloads', stores: [STORE], failure: 'sync_checkpoint' },
    factory,
  );
  return {
    get: (key) => run(STORE, 'readonly', (store) => store.get(key)),
    set: (key, value) => run(STORE, 'readwrite', (store) => store.put(value, key)),
    delete: (key) => run(STORE, 'readwrite', (store) => store.delete(key)),
  };
}
