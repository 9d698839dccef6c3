/*
 * Fetches update documents and payloads without trusting the server about length or content.
 * Documents are small and stay in memory, while a payload goes to a file whose length is the only
 * record of progress. Each try measures that file, asks for the missing bytes, then reads the
 * whole file back and checks size and digest before it returns anything. Tries for the same file
 * must not overlap, since each appends at the offset it measured.
 */
import { lstat, mkdir, open, readFile, rm } from 'node:fs/promises';
import { dirname } from 'node:path';
import { digest } from './delta-protocol';

export type Fetcher = typeof fetch;

const METADATA_TIMEOUT_MS = 30_000;
/**
 * The time covers the whole transfer, not just the wait for the first byte. What arrived before it
 * ran out stays in the file.
 */
const PAYLOAD_TIMEOUT_MS = 120_000;

/**
 * Answers the whole address of something that a document names. Throws unless it lies in the folder
 * with this build's updates.
 */
export function allowedURL(value: string, base: string): string {
  // The base has to end in a slash. Otherwise `/mac` would also admit `/machine/patch.json`.
  const folder = new URL(base);
  const url = URL.canParse(value, base) ? new URL(value, base) : null;
  const isAllowed =
    url?.origin === folder.origin &&
    url.pathname.startsWith(folder.pathname) &&
    // An address may end in a bare ? or #, which its parsed parts don't show.
    !/[?#]/.test(url.href) &&
    !url.username &&
    !url.password;
  if (!isAllowed) throw new Error('Untrusted update URL');
  return url.href;
}

export async function readSmall(
  url: string,
  limit: number,
  fetcher: Fetcher = fetch,
): Promise<Uint8Array> {
  const { ok, headers, body } = await fetcher(url, {
    redirect: 'error',
    credentials: 'omit',
    cache: 'no-store',
    signal: AbortSignal.timeout(METADATA_TIMEOUT_MS),
  });
  // A missing length becomes `Number(null)`, which is 0, and passes. The count below then enforces
  // the limit.
  if (!ok || Number(headers.get('content-length')) > limit) {
    await body?.cancel();
    throw new Error('Update metadata unavailable or oversized');
  }
  const pieces: Uint8Array[] = [];
  let length = 0;
  for await (const piece of body ?? []) {
    length += piece.length;
    if (length > limit) throw new Error('Update metadata too large');
    pieces.push(piece);
  }
  return Buffer.concat(pieces);
}

export type Download = {
  url: string;
  /** The file that keeps what has been downloaded, so that the next try continues there. */
  file: string;
  size: number;
  /**
   * In lowercase hex, as `digest` writes it, because the two are compared as strings.
   */
  sha256: string;
  fetcher?: Fetcher;
  timeoutMs?: number;
  /**
   * Counts bytes from earlier tries too: resuming 15 bytes at 5, a first piece of 4 reports 9/15.
   */
  progress?: (fraction: number) => void;
};

export async function downloadDelta(download: Download): Promise<Uint8Array> {
  const { file, size, sha256 } = download;
  await mkdir(dirname(file), { recursive: true, mode: 0o700 });
  let offset = await measureFile(file);
  // A file longer than the payload can't be its beginning, so the download starts over.
  if (offset > size) {
    await rm(file);
    offset = 0;
  }
  if (offset < size) await downloadRest(download, offset);

  const bytes = await readFile(file);
  // A stream may end early without an error. The file stays, so that the next call can go on from
  // there.
  if (bytes.length !== size) throw new Error('Delta interrupted; retry to resume');
  // This file has its full length, so if it stayed, each later call would skip the download and
  // fail here again.
  if (digest(bytes) !== sha256) {
    await rm(file);
    throw new Error('Delta checksum mismatch');
  }
  return bytes;
}

async function measureFile(file: string): Promise<number> {
  // `lstat` describes a link itself, not its target. A missing file counts as 0 bytes, and other
  // errors reach the caller.
  const found = await lstat(file).catch((error: NodeJS.ErrnoException) => {
    if (error.code !== 'ENOENT') throw error;
  });
  // Writing through a link could change any other file.
  if (found && !found.isFile()) throw new Error('Invalid update cache');
  return found?.size ?? 0;
}

async function downloadRest(
  { url, file, size, fetcher = fetch, timeoutMs = PAYLOAD_TIMEOUT_MS, progress }: Download,
  offset: number,
) {
  // `identity` asks for the bytes uncompressed, since offsets and lengths refer to the file as
  // stored. At offset 0 no range is requested.
  const { status, headers, body } = await fetcher(url, {
    headers: { 'Accept-Encoding': 'identity', ...(offset && { Range: `bytes=${offset}-` }) },
    redirect: 'error',
    credentials: 'omit',
    signal: AbortSignal.timeout(timeoutMs),
  });
  const length = headers.get('content-length');
  // With 5 of 15 bytes on the disk, only a 206 with `bytes 5-14/15` will do. A 200 would begin at
  // byte 0 again, and appending it would spoil the file.
  const isRest = offset
    ? status === 206 && headers.get('content-range') === `bytes ${offset}-${size - 1}/${size}`
    : status === 200;
  if (!isRest || (length !== null && Number(length) !== size - offset)) {
    await body?.cancel();
    throw new Error('Delta resume refused; full download is disabled');
  }
  const handle = await open(file, offset ? 'a' : 'w', 0o600);
  try {
    for await (const piece of body ?? []) {
      // Checked before writing, so a refused piece leaves the earlier bytes usable.
      if (offset + piece.length > size) throw new Error('Delta exceeds announced size');
      await handle.writeFile(piece);
      offset += piece.length;
      progress?.(offset / size);
    }
    await handle.sync();
  } finally {
    await handle.close();
  }
}
