const STORE = 'checkpoints';

export type SyncCheckpointStore = {
  get: (key: string) => Promise<unknown>;
  set: (key: string, value: unknown) => Promise<unknown>;
  delete: (key: string) => Promise<unknown>;
};

/** Keeps what a window has received so far, also when it closes. */
export function createSyncCheckpointStore(
  factory: IDBFactory | undefined = globalThis.indexedDB,
): SyncCheckpointStore {
  let connection: Promise<IDBDatabase> | undefined;

  return {
    get: (key) => run('readonly', (store) => store.get(key)),
    set: (key, value) => run('readwrite', (store) => store.put(value, key)),
    delete: (key) => run('readwrite', (store) => store.delete(key)),
  };

  async function run(mode: IDBTransactionMode, ask: (store: IDBObjectStore) => IDBRequest) {
    connection ??= open();
    const transaction = (await connection).transaction(STORE, mode);
    const request = ask(transaction.objectStore(STORE));
    return new Promise<unknown>((resolve, reject) => {
      transaction.oncomplete = () => resolve(request.result);
      // Each failure ends in an abort, and only then the transaction knows its error.
      transaction.onabort = () =>
        reject(transaction.error ?? new Error('sync_checkpoint_write_failed'));
    });
  }

  function open() {
    const opening = new Promise<IDBDatabase>((resolve, reject) => {
      if (!factory) throw new Error('sync_checkpoint_unavailable');
      const request = factory.open('tavrin-sync-downloads', 1);
      request.onupgradeneeded = () => request.result.createObjectStore(STORE);
      request.onerror = () => reject(request.error);
      request.onblocked = () => reject(new Error('sync_checkpoint_blocked'));
      request.onsuccess = () => {
        const database = request.result;
        database.onclose = forget;
        // A newer version of the page, or a user who clears all data, waits for this.
        database.onversionchange = () => {
          database.close();
          forget();
        };
        resolve(database);
      };
    });
    opening.catch(forget);
    return opening;
  }

  function forget() {
    connection = undefined;
  }
}
