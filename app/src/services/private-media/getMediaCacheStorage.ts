import { createDatabase } from '../../storage/createDatabase';
import { ACCESS, IMAGES, type MediaCacheStorage, type MediaRequest } from './createMediaCache';

let substitute: MediaCacheStorage | undefined;

/** The browser's caches or, for pages from files, which have none, a database that works the same. */
export function getMediaCacheStorage(): MediaCacheStorage | undefined {
  if (location.protocol !== 'file:' || !globalThis.indexedDB) return globalThis.caches;
  substitute ??= createDatabaseCaches();
  return substitute;
}

type StoredAnswer = { body: ArrayBuffer; headers: [string, string][] };

export function createDatabaseCaches(): MediaCacheStorage {
  const names = [IMAGES, ACCESS];
  const run = createDatabase({
    name: 'tavrin-private-media',
    stores: names,
    failure: 'private_media',
  });

  return {
    async open(name) {
      if (!names.includes(name)) throw new Error('Unknown private media cache');
      return {
        // Builds a new `Response` from the stored bytes at each call, since a response's body can
        // be read only once. A URL without an entry gives undefined.
        async match(request) {
          const ask = (store: IDBObjectStore) => store.get(getUrl(request));
          const stored: StoredAnswer | undefined = await run(name, 'readonly', ask);
          return stored && new Response(stored.body, { headers: stored.headers });
        },
        async put(request, answer) {
          // A `Response` can't be stored in IndexedDB, so its bytes and header pairs are. The body
          // is read before `run`, because a transaction ends by itself while it waits for anything
          // but its own requests.
          const stored: StoredAnswer = {
            body: await answer.arrayBuffer(),
            headers: [...answer.headers],
          };
          await run(name, 'readwrite', (store) => store.put(stored, getUrl(request)));
        },
        async keys() {
          const urls = await run(name, 'readonly', (store) => store.getAllKeys());
          return urls.map((url) => ({ url: String(url) }));
        },
        delete: (request) => run(name, 'readwrite', (store) => store.delete(getUrl(request))),
      };
    },
  };
}

const getUrl = (request: MediaRequest) => (typeof request === 'string' ? request : request.url);
