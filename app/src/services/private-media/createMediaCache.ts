/*
 * Stores images in one cache area and, in a second one, an index with the size and last use of
 * each. A change runs alone: it loads the index, alters images and entries, and writes the index
 * back. Remembering an image also matches the index with the images that are really there, then
 * deletes the least recently used until both limits hold. Reading leaves that order as it is.
 * Errors of the storage are not passed on to callers.
 */
import { parseOr } from '../../storage/storedText';
import { isRecord } from '../../utils/isRecord';

export const MEDIA_CACHE_MAX_BYTES = 25 * 2 ** 20;
export const MEDIA_CACHE_MAX_ENTRIES = 100;

/** The part of the browser's cache interface that is used here. Some pages need a replacement. */
export type MediaCacheStorage = { open: (name: string) => Promise<MediaCacheArea> };
export type MediaCacheArea = {
  match: (request: MediaRequest) => Promise<Response | undefined>;
  put: (request: MediaRequest, answer: Response) => Promise<unknown>;
  keys: () => Promise<readonly { url: string }[]>;
  delete: (request: MediaRequest) => Promise<unknown>;
};

export type MediaRequest = string | Request;

export const IMAGES = 'tavrin-private-media-v1';
export const ACCESS = 'tavrin-private-media-access-v1';

/** Keeps the last shown images on this device. If it fails, images are downloaded again. */
export function createMediaCache(
  cacheStorage: MediaCacheStorage | undefined,
  locks: Pick<LockManager, 'request'> | undefined,
) {
  return {
    async read(path: string): Promise<Response | undefined> {
      try {
        const images = await cacheStorage?.open(IMAGES);
        // The `await` matters: without it, a rejected lookup would get past the `catch` and reach
        // the caller.
        return await images?.match(getAddress(path));
      } catch {
        return;
      }
    },

    remember: (path: string, image: Blob) =>
      change(async (images, index) => {
        const address = getAddress(path);
        // A known address is not written again, so a path has to stand for the same image for
        // good.
        if (!(await images.match(address))) {
          const headers = { 'content-type': image.type, 'content-length': String(image.size) };
          await images.put(address, new Response(image, { headers }));
        }
        // Uses are counted instead of timed, so the device's clock has no influence. After a clock
        // of 7, this image gets 8 and is the newest.
        index.clock += 1;
        index.entries.set(address, { used: index.clock, size: image.size });
        // This has to come before `makeRoom`, which counts and deletes only what the index lists.
        await matchEntries(images, index);
        await makeRoom(images, index);
      }),

    remove: (path: string) =>
      change(async (images, { entries }) => {
        await images.delete(getAddress(path));
        entries.delete(getAddress(path));
      }),
  };

  /** Runs one change at a time across all windows, so that index and images match. */
  async function change(apply: (images: MediaCacheArea, index: Index) => Promise<void>) {
    if (!cacheStorage) return;
    const run = async () => {
      const [images, access] = await Promise.all([
        cacheStorage.open(IMAGES),
        cacheStorage.open(ACCESS),
      ]);
      const index = await readIndex(access);
      await apply(images, index);
      const { clock, entries } = index;
      // The index is written last. If a step before it fails, the stored one stays as it was, and
      // the next `remember` matches it with the images.
      await access.put(INDEX, Response.json({ clock, entries: Object.fromEntries(entries) }));
    };
    // Nothing is awaited between reading and setting the last change, so calls made together line
    // up one behind the other.
    const last = lastChanges.get(cacheStorage) ?? Promise.resolve();
    const next = locks ? locks.request('tavrin-private-media-cache:v1', run) : last.then(run);
    // A failed change ends here, so the next one in the line still runs.
    const settled = next.catch(() => {});
    lastChanges.set(cacheStorage, settled);
    await settled;
  }
}

type Index = { clock: number; entries: Map<string, { used: number; size: number }> };

const BASE = 'https://tavrin-private-media.invalid/';
/**
 * The index lies in the `ACCESS` area, so it never turns up in the list of images.
 */
const INDEX = `${BASE}access-index`;
const getAddress = (path: string) => BASE + path;

/** The last change in this page by cache, for pages without locks. */
const lastChanges = new WeakMap<MediaCacheStorage, Promise<void>>();

async function readIndex(access: MediaCacheArea): Promise<Index> {
  const answer = await access.match(INDEX).catch(() => undefined);
  const stored = parseOr<unknown>((await answer?.text()) ?? null, null);
  const { clock, entries } = isRecord(stored) ? stored : {};
  // An index that is missing or has the wrong form counts as empty. `matchEntries` then enters the
  // stored images again.
  if (!Number.isSafeInteger(clock) || !isRecord(entries)) return { clock: 0, entries: new Map() };
  return { clock: clock as number, entries: new Map(Object.entries(entries)) as Index['entries'] };
}

/** Adds or removes entries of the index if the browser or another version has changed the images. */
async function matchEntries(images: MediaCacheArea, { entries }: Index) {
  const addresses = new Set((await images.keys()).map(({ url }) => url));
  for (const address of entries.keys()) if (!addresses.has(address)) entries.delete(address);
  for (const address of addresses) {
    if (entries.has(address)) continue;
    const image = await (await images.match(address))?.blob();
    // The clock gives 1 for the first use, so 0 is older than any recorded use: images of unknown
    // age are deleted first.
    entries.set(address, { used: 0, size: image?.size ?? 0 });
  }
}

async function makeRoom(images: MediaCacheArea, { entries }: Index) {
  const oldest = [...entries].sort(([, a], [, b]) => a.used - b.used);
  let size = oldest.reduce((sum, [, entry]) => sum + entry.size, 0);
  for (const [address, entry] of oldest) {
    // Both limits have to hold. With 101 images of 3 bytes the size is fine but the number is not,
    // so one is deleted and the next round returns.
    if (size <= MEDIA_CACHE_MAX_BYTES && entries.size <= MEDIA_CACHE_MAX_ENTRIES) return;
    await images.delete(address);
    entries.delete(address);
    size -= entry.size;
  }
}
