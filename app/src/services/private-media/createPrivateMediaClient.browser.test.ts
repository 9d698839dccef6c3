/*
 * Runs the client with a faked session and backend, but with the browser's own caches and locks.
 * Before each test the caches are emptied, the same user is signed in and the backend answers with
 * a small valid image. A test then changes `userId` or the answer to create its case. Clients from
 * separate calls of `open` share what is stored on the device, but not what they hold in memory.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { createPrivateMediaClient, MEDIA_OBJECT_URL_LIMIT } from './createPrivateMediaClient';

const MIA = 'aaaaaaaa-0000-4000-8000-000000000001';
const EVE = 'eeeeeeee-0000-4000-8000-000000000001';
const MIB = 2 ** 20;

let userId: string | null;
const fetchImpl = vi.fn<typeof fetch>();

beforeEach(async () => {
  for (const name of await caches.keys()) await caches.delete(name);
  userId = MIA;
  // Each call gets a new response, since a body can be read only once.
  fetchImpl.mockReset().mockImplementation(async () => send(image()));
});

/** Opens a window, or the same one again after a reload. */
const open = () =>
  createPrivateMediaClient({
    getSession: async () => {
      // `userId` is read at each call, so a test can change the user while a request is running.
      const session = userId && { access_token: `token of ${userId}`, user: { id: userId } };
      return { data: { session: session || null }, error: null };
    },
    endpoint: 'https://backend.example/media',
    apiKey: 'key',
    fetchImpl,
  });

/**
 * Counting up gives each path its own number, so no test meets an image that another one stored.
 * The first number is padded to `000000000001`.
 */
let count = 0;
const createPath = (owner = MIA, ending = 'png') =>
  `${owner}/00000000-0000-4000-8000-${String(++count).padStart(12, '0')}.${ending}`;
const image = (size = 3, type = 'image/png') => new Blob([new Uint8Array(size)], { type });
const send = (body: Blob, options?: ResponseInit) => new Response(body, options);
const refuse = (status: number, body: object, headers = {}) =>
  Response.json(body, { status, headers });

test('an image is downloaded once for all windows, and can be shown offline', async () => {
  const path = createPath();
  const [here, there] = [open(), open()];
  // The second call shares the running promise of its window. The other window waits for the lock
  // and then finds the stored image.
  const shown = await Promise.all([here.image(path), here.image(path), there.image(path)]);
  expect(shown[1]).toEqual(shown[0]);
  expect(fetchImpl).toHaveBeenCalledExactlyOnceWith(
    `https://backend.example/media?path=${encodeURIComponent(path)}`,
    expect.objectContaining({
      headers: { authorization: `Bearer token of ${MIA}`, apikey: 'key' },
      cache: 'no-store',
    }),
  );

  // Downloads fail from here on, so the new window can only use the stored image.
  fetchImpl.mockRejectedValue(new TypeError('Failed to fetch'));
  const { signedUrl } = await open().image(path);
  const again = await (await fetch(signedUrl)).blob();
  expect([again.size, again.type]).toEqual([3, 'image/png']);
});

// The third path starts with the user's own id, so comparing the start is not enough: the pattern
// for paths has to refuse it.
test.each<[string, string, string | null]>([
  ['image_not_found', createPath(EVE), MIA],
  ['image_not_found', createPath(MIA, 'txt'), MIA],
  ['image_not_found', `${MIA}/../${createPath(EVE)}`, MIA],
  ['not_authenticated', createPath(), null],
])('%s: no request is sent for %s', async (message, path, user) => {
  userId = user;
  for (const operation of ['image', 'ticket', 'remove'] as const) {
    await expect(open()[operation](path)).rejects.toThrow(message);
  }
  expect(fetchImpl).not.toHaveBeenCalled();
});

// The limit itself is still allowed: 2,097,152 bytes are shown, 2,097,153 are not.
test.each<[string, Blob, boolean]>([
  ['of exactly 2 MiB', image(2 * MIB), true],
  ['of one byte more', image(2 * MIB + 1), false],
  ['without content', image(0), false],
  ['of no known type', image(3, 'image/jpg'), false],
  ['that is a page', image(3, 'text/html'), false],
])('an image %s is shown: %s', async (_case, body, isShown) => {
  fetchImpl.mockResolvedValue(send(body));
  const answer = open().image(createPath());
  if (isShown) await expect(answer).resolves.toMatchObject({ error: null });
  else await expect(answer).rejects.toThrow('invalid_image');
});

test('an image that arrives after its user has signed out is not shown', async () => {
  fetchImpl.mockImplementation(async () => {
    // The user changes during the download, after the first check of the session and before the
    // second.
    userId = EVE;
    return send(image());
  });
  await expect(open().image(createPath())).rejects.toThrow('account_changed');
});

test('after a refusal for too many downloads, no request is sent until the given time', async () => {
  fetchImpl.mockResolvedValue(refuse(404, { error: 'image_not_found' }));
  await expect(open().image(createPath())).rejects.toMatchObject({ code: 'MEDIA_REJECTED' });
  fetchImpl.mockResolvedValue(refuse(429, { error: 'Enough' }, { 'retry-after': '90' }));
  const limit = { code: 'EGRESS_LIMIT', message: 'Enough' };
  await expect(open().usage()).rejects.toMatchObject(limit);
  await expect(open().image(createPath())).rejects.toMatchObject({ ...limit, hint: '90' });
  // The 404 stopped only its own request. The 429 is remembered for the user, so the third call
  // fails without a request, although it comes from a new client.
  expect(fetchImpl).toHaveBeenCalledTimes(2);

  vi.setSystemTime(Date.now() + 90_000);
  fetchImpl.mockResolvedValue(Response.json({ currentUsage: 7 }));
  expect(await open().usage()).toEqual({ currentUsage: 7 });
});

test('memory holds the last shown images, without deleted ones', async () => {
  const media = open();
  const paths = Array.from({ length: MEDIA_OBJECT_URL_LIMIT }, () => createPath());
  const urls: string[] = [];
  for (const path of paths) urls.push((await media.image(path)).signedUrl);
  // A revoked address cannot be fetched, so a failure shows that the image has left memory.
  const isHeld = async (place: number) => fetch(urls[place] ?? '').then(Boolean, () => false);
  await media.image(paths[0] ?? '');
  // The first image has just been shown again. This one is number 51, so the second image is
  // dropped.
  await media.image(createPath());
  expect([await isHeld(0), await isHeld(1), await isHeld(2)]).toEqual([true, false, true]);

  await media.remove(paths[2] ?? '');
  expect(await isHeld(2)).toBe(false);
  fetchImpl.mockResolvedValue(refuse(404, { error: 'image_not_found' }));
  // A new client holds nothing in memory. The refusal therefore proves that the stored image was
  // deleted too.
  await expect(open().image(paths[2] ?? '')).rejects.toThrow('image_not_found');
});
