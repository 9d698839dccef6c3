type DatabaseOptions = {
  name: string;
  stores: readonly string[];
  /** The messages of its errors begin with this. */
  failure: string;
  /** With `strict`, what was written outlasts also a power cut. */
  durability?: IDBTransactionDurability;
};

/**
 * Reads and writes a database of the browser (IndexedDB). If its connection was closed, the next call opens it again.
 */
export function createDatabase(
  { name, stores, failure, durability }: DatabaseOptions,
  factory: IDBFactory | undefined = globalThis.indexedDB,
) {
  let connection: Promise<IDBDatabase> | undefined;

  return async function run<Result>(
    store: string,
    mode: IDBTransactionMode,
    ask: (store: IDBObjectStore) => IDBRequest<Result>,
  ): Promise<Result> {
    connection ??= open();
    const transaction = (await connection).transaction(store, mode, { durability });
    const request = ask(transaction.objectStore(store));
    return new Promise((resolve, reject) => {
      transaction.oncomplete = () => resolve(request.result);
      // Every failure aborts the transaction, and its `error` is set only then.
      transaction.onabort = () => reject(transaction.error ?? new Error(`${failure}_write_failed`));
    });
  };

  function open() {
    const opening = new Promise<IDBDatabase>((resolve, reject) => {
      if (!factory) throw new Error(`${failure}_unavailable`);
      const request = factory.open(name, 1);
      request.onupgradeneeded = () => {
        for (const store of stores) request.result.createObjectStore(store);
      };
      request.onerror = () => reject(request.error);
      request.onblocked = () => reject(new Error(`${failure}_blocked`));
      request.onsuccess = () => {
        const database = request.result;
        database.onclose = forget;
        // A newer version of the page can't open the database, and the user can't clear it, before it is closed here.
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
