/*
 * Runs the image cache on real browser storage and checks which images survive its limits, a
 * damaged index and missing storage. The same steps run once with locks and once without, where
 * changes are only lined up within the page.
 */
import { expect, test } from 'vitest';
import {
  createMediaCache,
  MEDIA_CACHE_MAX_BYTES,
  MEDIA_CACHE_MAX_ENTRIES,
} from './createMediaCache';
import { createDatabaseCaches } from './getMediaCacheStorage';

const LARGE = 2 ** 21;
const image = (size = 3) => new Blob([new Uint8Array(size)], { type: 'image/webp' });

test.each([
  ['caches of the browser', caches, navigator.locks],
  ['a database, on pages from files', createDatabaseCaches(), undefined],
])('the images that were shown last are kept in %s', async (_place, storage, locks) => {
  const cache = createMediaCache(storage, locks);
  const isKept = async (path: string) => Boolean(await cache.read(path));

  // All at the same time, as when a board is opened.
  const paths = Array.from({ length: MEDIA_CACHE_MAX_ENTRIES }, (_, place) => `me/${place}.webp`);
  await Promise.all(paths.map((path) => cache.remember(path, image())));
  // Remembering image 0 again makes it the newest. The next image is number 101, so image 1 has to
  // go, being the one unused for longest.
  await cache.remember('me/0.webp', image());
  await cache.remember('me/new.webp', image());
  expect([await isKept('me/0.webp'), await isKept('me/1.webp')]).toEqual([true, false]);
  const kept = await (await cache.read('me/new.webp'))?.blob();
  expect([kept?.size, kept?.type]).toEqual([3, 'image/webp']);

  // Large images replace all older ones.
  for (let place = 0; place <= MEDIA_CACHE_MAX_BYTES / LARGE; place++) {
    await cache.remember(`me/big${place}`, image(LARGE));
  }
  expect([await isKept('me/new.webp'), await isKept('me/big0')]).toEqual([false, false]);
  expect(await isKept('me/big1')).toBe(true);

  await cache.remove('me/big1');
  expect(await isKept('me/big1')).toBe(false);
});

test('a damaged index loses no image, and everything works without caches', async () => {
  const cache = createMediaCache(caches, undefined);
  await cache.remember('me/a.webp', image());
  const access = await caches.open('tavrin-private-media-access-v1');
  // This JSON is cut off, so the next change starts with an empty index and has to find `a.webp`
  // among the stored images.
  for (const { url } of await access.keys()) await access.put(url, new Response('{"clock":'));
  await cache.remember('me/b.webp', image());
  expect(await cache.read('me/a.webp')).toBeDefined();

  const none = createMediaCache(undefined, undefined);
  await none.remember('me/a.webp', image());
  expect(await none.read('me/a.webp')).toBeUndefined();
});
