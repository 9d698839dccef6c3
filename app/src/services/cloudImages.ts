/**
 * The pictures that an account keeps in its own file storage. Nothing here ever throws. There are
 * no accounts yet, so each operation answers what it will answer to somebody who is signed out.
 */
const SIGNED_OUT = 'not_authenticated';

type Failure = { error: string };

/** `path` is what an image card then holds as its content. */
export async function uploadImage(
  _file: Blob,
  _userId: string,
  _name = '',
): Promise<{ path: string; error: null } | Failure> {
  return { error: SIGNED_OUT };
}

export async function checkStorageQuota(
  _userId: string,
  _additionalBytes = 0,
): Promise<
  { isExceeded: boolean; currentUsage: number; remaining: number; error: null } | Failure
> {
  return { error: SIGNED_OUT };
}

/** The files are private: each showing needs an address that works for a while. */
export async function getSignedImageUrl(
  _storagePath: string,
): Promise<{ signedUrl: string; error: null } | { signedUrl: null; error: string }> {
  return { signedUrl: null, error: SIGNED_OUT };
}
