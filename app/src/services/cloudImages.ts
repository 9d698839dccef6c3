import { createUuid } from '../utils/createUuid';
import { cloudClient, fetchFromBackend } from './cloudClient';
import { createMediaCache } from './private-media/createMediaCache';
import {
  createPrivateMediaClient,
  LARGEST_IMAGE_BYTES,
} from './private-media/createPrivateMediaClient';
import { getMediaCacheStorage } from './private-media/getMediaCacheStorage';
import { settings } from './settings';
import { readSession } from './storedSession';

/** The functions for the pictures in the account's file storage return this instead of throwing it. */
type Problem = string | { message: string };
type Failure = { error: Problem };

const BUCKET = 'user-uploads-metered';
const QUOTA_BYTES = 50 * 2 ** 20;
/** The largest picture takes half of this time on a slow connection. */
const UPLOAD_MS = 60_000;

const media = createPrivateMediaClient({
  getSession,
  endpoint: `${settings.backendUrl}/functions/v1/media-download`,
  apiKey: settings.backendKey ?? '',
  fetchImpl: fetchFromBackend,
});
const cache = createMediaCache(getMediaCacheStorage(), navigator.locks);

/** Uploads a picture. An image card stores the returned `path` as its content. */
export async function uploadImage(
  file: (Blob & { name?: string }) | null | undefined,
  userId: string | null | undefined,
  name = '',
): Promise<{ path: string; error: null } | Failure> {
  if (!file || !userId) return { error: 'Missing file or userId' };
  if (file.size > LARGEST_IMAGE_BYTES) {
    return { error: new Error('Image exceeds the 2 MiB upload limit') };
  }
  const newPath = `${userId}/${createUuid()}.${getExtension(file.name || name, file.type)}`;
  try {
    const { data, error } = await upload(newPath, file);
    if (error) {
      console.error('Error uploading image:', error);
      return { error };
    }
    // Cached right away, so that the picture need not be downloaded to be shown.
    await cache.remember(data.path, file);
    return { path: data.path, error: null };
  } catch (error) {
    console.error('Unexpected error uploading image:', error);
    return { error: error as Problem };
  }
}

export async function checkStorageQuota(
  userId: string,
  additionalBytes = 0,
  limit = QUOTA_BYTES,
): Promise<
  { isExceeded: boolean; currentUsage: number; remaining: number; error: null } | Failure
> {
  try {
    const { data } = await getSession();
    if (!userId || data.session?.user.id !== userId) throw new Error('not_authenticated');
    const { currentUsage } = await media.usage();
    return {
      isExceeded: currentUsage + additionalBytes > limit,
      currentUsage,
      remaining: Math.max(0, limit - currentUsage),
      error: null,
    };
  } catch (error) {
    return { error: error as Problem };
  }
}

/** An address for a private picture, which works only in this window. */
export async function getSignedImageUrl(
  path: string,
): Promise<{ signedUrl: string; error: null } | { signedUrl: null; error: Problem }> {
  return media.image(path).catch((error) => ({ signedUrl: null, error }));
}

export async function deleteImage(
  path: string,
): Promise<{ data: { deleted: boolean }; error: null } | Failure> {
  return media.remove(path).catch((error) => ({ error }));
}

async function getSession() {
  if (navigator.onLine) return cloudClient.auth.getSession();
  // Offline, an expired session can't be renewed. Cached pictures need no valid one.
  return { data: { session: readSession() }, error: null };
}

async function upload(newPath: string, file: Blob) {
  const options = { cacheControl: '3600', upsert: false };
  const sending = cloudClient.storage.from(BUCKET).upload(newPath, file, options);
  const answer = await Promise.race([sending, wait(UPLOAD_MS)]);
  if (answer) return answer;
  // If the upload still succeeds later, its file is deleted, as no card would refer to it.
  sending.then(({ data }) => data && deleteImage(data.path), console.warn);
  throw new Error('upload_timeout');
}

const wait = (time: number) => new Promise<void>((resolve) => setTimeout(resolve, time));

/** Only files with one of these endings can be shown again later. */
const EXTENSIONS = ['png', 'webp', 'gif', 'bmp', 'avif', 'heic', 'heif'];

function getExtension(name: string, type: string): string {
  const [, ending = ''] = name.toLowerCase().match(/\.([^.]*)$/) ?? [];
  return ['jpg', 'jpeg', ...EXTENSIONS].includes(ending) ? ending : imageExtensionForType(type);
}

export function imageExtensionForType(type: string): string {
  const name = type.toLowerCase();
  if (/jpe?g/.test(name)) return 'jpg';
  return EXTENSIONS.find((extension) => name.includes(extension)) ?? 'jpg';
}
