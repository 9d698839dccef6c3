/*
 * Fetches the signed-in user's images and hands them out as object URLs. An image is looked for in
 * memory, then in the cache on the device, and last at the backend. Every operation first checks
 * the session and, if there is a path, that it belongs to the user. Requests go through `ask`,
 * which sends nothing while a remembered refusal for too many downloads applies. `held` and
 * `loading` belong to one client, whereas locks and the default cache connect all windows.
 */
import { PRIVATE_MEDIA_PATH } from '../../../supabase/functions/_shared/imagePath';
import { readEgressCooldown, rememberEgressCooldown } from '../../storage/egressCooldown';
import type { QuietStorage } from '../../storage/quietStorage';
import { parseOr } from '../../storage/storedText';
import { createMediaCache, type MediaCacheStorage } from './createMediaCache';
import { getMediaCacheStorage } from './getMediaCacheStorage';

export const LARGEST_IMAGE_BYTES = 2 * 2 ** 20;
export const MEDIA_OBJECT_URL_LIMIT = 50;

type Session = { access_token: string; user: { id: string } };

type PrivateMediaOptions = {
  getSession: () => Promise<{ data: { session: Session | null }; error: unknown }>;
  /** The address of the backend's function that sends users their own images. */
  endpoint: string;
  apiKey: string;
  fetchImpl?: typeof fetch;
  cacheStorage?: MediaCacheStorage;
  locks?: Pick<LockManager, 'request'>;
  createUrl?: (image: Blob) => string;
  revokeUrl?: (url: string) => void;
  storage?: QuietStorage;
};

type ShownImage = { signedUrl: string; error: null };
type Question = { path?: string; method?: 'GET' | 'POST' | 'DELETE'; operation?: 'usage' };

/** Gives users access to their own private images. All functions may throw. */
export function createPrivateMediaClient({
  getSession,
  endpoint,
  apiKey,
  fetchImpl = (...request) => fetch(...request),
  cacheStorage = getMediaCacheStorage(),
  locks = globalThis.navigator?.locks,
  createUrl = (image) => URL.createObjectURL(image),
  revokeUrl = (url) => URL.revokeObjectURL(url),
  storage,
}: PrivateMediaOptions) {
  const cache = createMediaCache(cacheStorage, locks);
  /** Images in memory. The one that was used last is at the end. */
  const held = new Map<string, { url: string; image: Blob }>();
  // Images being loaded, by path, so that calls at the same time share one promise.
  const loading = new Map<string, Promise<ShownImage>>();

  return {
    async image(path: string): Promise<ShownImage> {
      // This check also comes before images in memory are used. After a change of user, those of
      // the previous one are refused.
      const session = await authorize(path);
      const known = held.get(path);
      if (known) {
        hold(path, known);
        // This is not awaited, so the known address is returned at once. It cannot cause an
        // unhandled rejection, as the cache catches the errors of its changes.
        cache.remember(path, known.image);
        return { signedUrl: known.url, error: null };
      }
      const running = loading.get(path);
      if (running) return running;
      const load = () => loadImage(session, path);
      // A second window waits for this download, and then finds the image in the cache.
      const next = locks ? locks.request(`tavrin-private-media:${path}`, load) : load();
      loading.set(path, next);
      // The entry is removed after a failure too. Otherwise the rejected promise would answer
      // every later call for this path.
      return next.finally(() => loading.delete(path));
    },

    /** Returns an address that works for a limited time, for other people too. */
    async ticket(path: string): Promise<{ url: string; expiresAt: number }> {
      return readJson(await ask(await authorize(path), { path, method: 'POST' }));
    },

    async usage(): Promise<{ currentUsage: number }> {
      return readJson(await ask(await authorize(), { operation: 'usage' }));
    },

    async remove(path: string) {
      // The backend comes first: if it refuses, `ask` throws and the copies on this device stay.
      await ask(await authorize(path), { path, method: 'DELETE' });
      drop(path);
      await cache.remove(path);
      return { data: { deleted: true }, error: null };
    },
  };

  async function authorize(path?: string): Promise<Session> {
    const { data, error } = await getSession();
    const { session } = data;
    if (error || !session?.user.id) throw new Error('not_authenticated');
    // The pattern checks the form of the path, and the start its owner. The slash makes sure that
    // the whole first folder is the id.
    const isOwn = (image: string) =>
      PRIVATE_MEDIA_PATH.test(image) && image.startsWith(`${session.user.id}/`);
    if (path !== undefined && !isOwn(path)) throw new Error('image_not_found');
    return session;
  }

  async function loadImage(session: Session, path: string): Promise<ShownImage> {
    const kept = await (await cache.read(path))?.blob();
    // A kept image that is empty, too large or of another type is ignored and downloaded instead.
    const image = kept && isImage(kept) ? kept : await ask(session, { path });
    if (!isImage(image)) throw new Error('invalid_image');
    // Loading takes time, in which another user may have signed in. The session is therefore read
    // again before the image is stored or shown.
    const { user } = await authorize();
    if (user.id !== session.user.id) throw new Error('account_changed');
    // Awaited while the lock is still held, so that a waiting window can find the image in the
    // cache.
    await cache.remember(path, image);
    const url = createUrl(image);
    hold(path, { url, image });
    return { signedUrl: url, error: null };
  }

  function hold(path: string, entry: { url: string; image: Blob }) {
    // A `Map` leaves an existing key in its old place. Deleting it first moves it to the end.
    held.delete(path);
    held.set(path, entry);
    const [oldest] = held.keys();
    // Each call adds at most one entry, so dropping one is enough: 51 become 50.
    if (held.size > MEDIA_OBJECT_URL_LIMIT && oldest) drop(oldest);
  }

  function drop(path: string) {
    const entry = held.get(path);
    held.delete(path);
    // The browser keeps the image in memory until its address is revoked. After that, the address
    // no longer loads.
    if (entry) revokeUrl(entry.url);
  }

  async function ask(session: Session, { path, method, operation }: Question): Promise<Blob> {
    const scope = session.user.id;
    const cooldown = readEgressCooldown(scope, storage);
    if (cooldown) throw cooldown;
    // Missing values are left out, as they would otherwise be sent as the text `undefined`. A
    // question about usage becomes `?operation=usage`.
    const query = new URLSearchParams({ ...(path && { path }), ...(operation && { operation }) });
    const answer = await fetchImpl(`${endpoint}?${query}`, {
      method,
      headers: { authorization: `Bearer ${session.access_token}`, apikey: apiKey },
      cache: 'no-store',
      signal: AbortSignal.timeout(20_000),
    });
    // The body is read before the status is checked, because a refusal takes its message from it.
    const body = await answer.blob();
    if (answer.ok) return body;
    const refusal = await readRefusal(answer, body);
    rememberEgressCooldown(scope, refusal, storage);
    throw refusal;
  }
}

/**
 * The list decides by the type the answer declares: a page of type `text/html` is not taken for an
 * image, even if its status is 200.
 */
const IMAGE_TYPE = /^image\/(?:png|jpeg|webp|gif|bmp|avif|hei[cf])$/;

const isImage = ({ size, type }: Blob) =>
  size > 0 && size <= LARGEST_IMAGE_BYTES && IMAGE_TYPE.test(type);

const readJson = async (body: Blob) => JSON.parse(await body.text());

async function readRefusal({ status, headers }: Response, body: Blob) {
  const said = parseOr<{ error?: unknown; retryAfter?: unknown } | null>(await body.text(), null);
  // An answer without a message of its own still gives a readable error, such as `HTTP 502`. The
  // waiting time comes from the header, else from the body, else it is 60.
  return Object.assign(new Error(String(said?.error || `HTTP ${status}`)), {
    status,
    code: status === 429 ? 'EGRESS_LIMIT' : 'MEDIA_REJECTED',
    retryAfter: Number(headers.get('retry-after') ?? said?.retryAfter ?? 60),
  });
}
