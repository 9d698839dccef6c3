/*
 * Runs the image functions against a backend started within the test process, without a network.
 * `outside.client` holds the signed-in client and is replaced during the tests, while the stubbed
 * `fetch` passes requests straight to the backend's handler. The first test signs in nobody itself
 * but relies on `beforeAll`; later tests that replace the client leave it replaced, so their order
 * matters.
 */
import { resolveObjectURL } from 'node:buffer';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { startBackend } from '../../../dev/backend/startBackend';

/** The browser's objects that the tested modules need. */
const outside = vi.hoisted(() => {
  // Hoisted above the imports, because `cloudImages` reads the settings and `navigator.locks`
  // while it loads.
  vi.stubEnv('VITE_BACKEND_URL', 'http://backend.example');
  vi.stubGlobal('navigator', { onLine: true });
  vi.stubGlobal('location', new URL('https://tavrin.example'));
  return { client: {} };
});
vi.mock(import('./cloudClient'), () => ({
  // Looks up `fetch` at each call, since `beforeAll` replaces it only after this module is loaded.
  fetchFromBackend: (...request) => fetch(...request),
  // A getter, so that a client assigned later to `outside.client` is used without loading the
  // module again.
  get cloudClient() {
    return outside.client as never;
  },
}));
vi.mock(import('./storedSession'), () => ({
  readSession: () => ({ user: { id: userId } }) as never,
}));

import { checkStorageQuota, deleteImage, getSignedImageUrl, uploadImage } from './cloudImages';

const MIB = 2 ** 20;
const image = (size = 3, type = 'image/png') => new Blob([new Uint8Array(size).fill(7)], { type });

let backend: Awaited<ReturnType<typeof startBackend>>;
let userId: string;
beforeAll(async () => {
  backend = await startBackend();
  const device = await backend.signIn('mia@x.example');
  userId = (await device.auth.getUser()).data.user?.id ?? '';
  outside.client = device;
  vi.stubGlobal('fetch', (input: string, init: RequestInit) =>
    backend.handler(new Request(input, init)),
  );
});
afterAll(() => backend.close());

test('a picture can be uploaded, shown and deleted', async () => {
  const { path = '' } = (await uploadImage(image(), userId)) as { path?: string };
  // The picture has no name, so its ending comes from the type image/png. The 36 characters are
  // the UUID.
  expect(path).toMatch(new RegExp(`^${userId}/[\\da-f-]{36}\\.png$`));
  const { signedUrl } = await getSignedImageUrl(path);
  // The address is an object URL, which Node can resolve to the blob behind it: the three bytes
  // that were uploaded.
  expect(await resolveObjectURL(signedUrl ?? '')?.arrayBuffer()).toHaveProperty('byteLength', 3);
  Object.assign(navigator, { onLine: false });
  // Offline, the session comes from `readSession` instead of the client, and the same address must
  // be returned.
  expect(await getSignedImageUrl(path)).toEqual({ signedUrl, error: null });
  Object.assign(navigator, { onLine: true });

  const quota = { isExceeded: false, currentUsage: 3, remaining: 7, error: null };
  // With 3 bytes in use, 7 more make exactly the limit of 10, which is still allowed. 8 more make
  // 11 and exceed it. `remaining` is 7 both times, as it ignores the additional bytes.
  expect(await checkStorageQuota(userId, 7, 10)).toEqual(quota);
  expect(await checkStorageQuota(userId, 8, 10)).toEqual({ ...quota, isExceeded: true });

  expect(await deleteImage(path)).toEqual({ data: { deleted: true }, error: null });
  expect(await getSignedImageUrl(path)).toMatchObject({ error: { message: 'image_not_found' } });
});

// A known ending in the name is kept, in lower case. Otherwise the type decides: "jfif" is not in
// the list, and "a.b/c" yields the ending "b/c", which must not get into the path.
test.each<[string, string, ending: string]>([
  ['Sea.JPEG', 'image/jpeg', 'jpeg'],
  ['photo', 'image/png', 'png'],
  ['photo.jfif', 'image/jpeg', 'jpg'],
  ['a.b/c', 'image/webp', 'webp'],
  ['', 'image/heif', 'heif'],
])('a picture named "%s" of type %s is stored as %s', async (name, type, ending) => {
  const answer = await uploadImage(image(3, type), userId, name);
  expect(answer).toMatchObject({ path: expect.stringMatching(`^[^/]+/[^/.]+\\.${ending}$`) });
});

test('failures are returned and never thrown', async () => {
  vi.spyOn(console, 'error').mockReturnValue();
  expect(await uploadImage(null, userId)).toEqual({ error: 'Missing file or userId' });
  // One byte above the limit is enough to be refused, before anything is sent.
  expect(await uploadImage(image(2 * MIB + 1), userId)).toMatchObject({
    error: { message: 'Image exceeds the 2 MiB upload limit' },
  });
  expect(await uploadImage(image(3, 'text/html'), userId)).toMatchObject({ error: {} });
  const signedOut = { error: { message: 'not_authenticated' } };
  expect(await checkStorageQuota('somebody')).toMatchObject(signedOut);

  // This client is connected but not signed in, so its session is null.
  outside.client = backend.connect();
  const path = `${userId}/${crypto.randomUUID()}.png`;
  for (const ask of [getSignedImageUrl, deleteImage]) {
    expect(await ask(path)).toMatchObject(signedOut);
  }
  expect(await uploadImage(image(), userId)).toMatchObject({ error: {} });
});

test('an upload that takes too long fails, and is deleted from the account if it arrives later', async () => {
  vi.spyOn(console, 'error').mockReturnValue();
  let connect = () => {};
  const connection = new Promise<void>((resolve) => {
    connect = resolve;
  });
  const arrived = vi.fn();
  const device = await backend.signIn('eve@x.example', async (request) => {
    // Holds back storage requests until `connect` is called, while signing in works at once.
    if (request.url.includes('/storage/')) await connection;
    const answer = await backend.handler(request);
    if (request.url.includes('/storage/')) arrived(answer.status);
    return answer;
  });
  outside.client = device;
  const { id = '' } = (await device.auth.getUser()).data.user ?? {};
  vi.useFakeTimers({ toFake: ['setTimeout'] });
  const answer = uploadImage(image(), id);
  // Matches the time limit for uploads, so the wait wins the race against the held request.
  await vi.advanceTimersByTimeAsync(60_000);
  expect(await answer).toMatchObject({ error: { message: 'upload_timeout' } });
  vi.useRealTimers();

  connect();
  // The late upload must have been stored first, or finding no file below would prove nothing.
  await vi.waitFor(() => expect(arrived).toHaveBeenCalledWith(200));
  const isGone = async () => {
    // `^@` is PostgreSQL's "starts with" operator, and the paths of this user's files begin with
    // the user's id.
    const { rows } = await backend.db.query('select from storage.objects where name ^@ $1', [id]);
    return !rows.length;
  };
  await vi.waitUntil(isGone);
});
