/*
 * Checks storing, reading, sharing, counting and deleting images, through the storage client and
 * the media-download function. One backend serves all tests, and mia and eve stay signed in
 * throughout, so what a test leaves in their accounts is there for the next. The first test
 * expects exact usage figures for mia, so it has to run before another stores images for her.
 */
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { startBackend } from '../../dev/backend/startBackend';

type Backend = Awaited<ReturnType<typeof startBackend>>;
type Device = Awaited<ReturnType<Backend['signIn']>>;

const BUCKET = 'user-uploads-metered';
const MIB = 2 ** 20;

let backend: Backend;
let mia: { device: Device; id: string };
let eve: typeof mia;
beforeAll(async () => {
  backend = await startBackend();
  [mia, eve] = [await open('mia@x.example'), await open('eve@x.example')];
});
afterAll(() => backend.close());

async function open(email: string) {
  const device = await backend.signIn(email);
  return { device, id: (await device.auth.getUser()).data.user?.id ?? '' };
}

/**
 * Three bytes of 7 by default, which the first test finds again as [7, 7, 7] and as a usage of 3.
 */
const image = (size = 3, type = 'image/png') => new Blob([new Uint8Array(size).fill(7)], { type });
const nameImage = (id: string) => `${id}/${crypto.randomUUID()}.png`;
const upload = (device: Device, path: string, file = image()) =>
  device.storage.from(BUCKET).upload(path, file, { cacheControl: '3600' });

/** Calls the function as the pages do. */
async function ask(device: Device, query: Record<string, string>, method = 'GET') {
  // A device without a session has no token, so the header reads "Bearer undefined", for which a
  // test below expects 401.
  const token = (await device.auth.getSession()).data.session?.access_token;
  const address = `http://backend.example/functions/v1/media-download?${new URLSearchParams(query)}`;
  const headers = { authorization: `Bearer ${token}`, apikey: 'stand-in' };
  return backend.handler(new Request(address, { method, headers }));
}

test('a user stores a private image, sees it, hands out an address for a while and deletes it', async () => {
  const path = nameImage(mia.id);
  expect((await upload(mia.device, path)).data?.path).toBe(path);
  expect((await upload(mia.device, path)).error).not.toBeNull();

  const shown = await ask(mia.device, { path });
  expect(shown.headers.get('content-type')).toBe('image/png');
  expect([...new Uint8Array(await shown.arrayBuffer())]).toEqual([7, 7, 7]);
  expect(await (await ask(mia.device, { operation: 'usage' })).json()).toEqual({ currentUsage: 3 });

  const { url, expiresAt } = await (await ask(mia.device, { path }, 'POST')).json();
  const visit = async () => (await backend.handler(new Request(url))).status;
  // The address lasts 300,000 ms, five minutes. The exact match needs a clock that stands still
  // between the answer and this line.
  expect(expiresAt).toBe(Date.now() + 300_000);
  expect(await visit()).toBe(200);
  // At the very moment of expiry the address must have stopped working, so the end isn't part of
  // the period.
  vi.setSystemTime(expiresAt);
  expect(await visit()).not.toBe(200);

  expect((await ask(mia.device, { path }, 'DELETE')).status).toBe(200);
  expect((await ask(mia.device, { path })).status).toBe(404);
  expect(await (await ask(mia.device, { operation: 'usage' })).json()).toEqual({ currentUsage: 0 });
});

test('no path leads to an image of another user', async () => {
  const path = nameImage(mia.id);
  await upload(mia.device, path);
  // Variants that could lead to mia's file if dots, an encoded slash, capitals or a leading slash
  // were normalised. They get the same 404 as a deleted image, so the answer doesn't reveal that
  // one exists.
  const paths = [
    path,
    `${eve.id}/../${path}`,
    `${eve.id}/..%2f${path}`,
    path.toUpperCase(),
    `/${path}`,
    '',
  ];
  for (const method of ['GET', 'POST', 'DELETE']) {
    for (const tried of paths) {
      expect((await ask(eve.device, { path: tried }, method)).status).toBe(404);
    }
    expect((await ask(backend.connect(), { path }, method)).status).toBe(401);
  }
  const files = eve.device.storage.from(BUCKET);
  expect((await files.download(path)).error).not.toBeNull();
  // The removal is answered with an empty list instead of an error, so the last line of the test
  // checks that the image is still there.
  expect((await files.remove([path])).data).toEqual([]);
  expect((await upload(eve.device, nameImage(mia.id))).error).not.toBeNull();
  expect((await ask(mia.device, { path })).status).toBe(200);
});

test.each<[string, Blob, ((path: string) => string)?]>([
  ['of more than 2 MiB', image(2 * MIB + 1)],
  ['that is none', image(3, 'text/html')],
  ['under a name that no page asks for', image(), (path) => path.replace(/png$/, 'html')],
  ['in a folder that nobody counts', image(), (path) => path.replace(mia.id, mia.id.toUpperCase())],
])('no file %s is taken', async (_what, file, rename = (path) => path) => {
  const path = rename(nameImage(mia.id));
  expect((await upload(mia.device, path, file)).error).not.toBeNull();
});

test('an account holds 50 MiB of images and not a byte more', async () => {
  const { device, id } = await open('full@x.example');
  // 25 images of 2 MiB make exactly 50 MiB, so the single byte after the loop is the first beyond
  // the limit. The update takes the size out of the metadata, so the total can't depend on it.
  for (let count = 0; count < 25; count++) {
    expect((await upload(device, nameImage(id), image(2 * MIB))).error).toBeNull();
    // The file service does not always know the size.
    await backend.db.query('update storage.objects set metadata = $1 where name like $2', [
      { mimetype: 'image/png' },
      `${id}/%`,
    ]);
  }
  expect((await upload(device, nameImage(id), image(1))).error).not.toBeNull();
  expect((await upload(eve.device, nameImage(eve.id), image(1))).error).toBeNull();
});
