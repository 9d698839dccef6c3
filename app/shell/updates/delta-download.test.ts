/*
 * Tests the limits on what an update may fetch: which addresses are accepted, how much of a
 * document is read, and how a payload resumes. Scripted answers stand in for the server, while
 * payload files are real ones in temporary folders. That way the tests can also check what a
 * failed try leaves behind for the next one.
 */
import { mkdtempSync, readFileSync, rmSync, symlinkSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, onTestFinished, test, vi } from 'vitest';
import { allowedURL, downloadDelta, readSmall } from './delta-download';
import { digest } from './delta-protocol';

const BASE = 'https://updates.example/mac/';

// Parsing treats `%2e%2e` like `..`, so both leave `/mac/`. The address with `me@` has the right
// origin and path and fails only because of its user name.
test.each([
  ['patch.json', `${BASE}patch.json`],
  [`${BASE}new/patch.json`, `${BASE}new/patch.json`],
  ['../patch.json', null],
  ['%2e%2e/patch.json', null],
  ['//other.example/mac/patch.json', null],
  ['http://updates.example/mac/patch.json', null],
  ['https://me@updates.example/mac/patch.json', null],
  ['patch.json?', null],
  ['patch.json#a', null],
  ['https://', null],
])('the address %s leads to %s', (address, url) => {
  if (url) expect(allowedURL(address, BASE)).toBe(url);
  else expect(() => allowedURL(address, BASE)).toThrow('Untrusted update URL');
});

test('reading a document ends at the limit, even if its length was not announced', async () => {
  // Pieces of 10 bytes pass at 10 and 20. The third makes 30, which is over 25.
  const endless = new ReadableStream({ pull: (stream) => stream.enqueue(new Uint8Array(10)) });
  const fetcher = async () => new Response(endless);
  await expect(readSmall(BASE, 25, fetcher)).rejects.toThrow('Update metadata too large');
});

/**
 * The text has 15 bytes. With `a who` on the disk, the rest is therefore bytes 5 to 14.
 */
const TEXT = 'a whole payload';
const rest = (status: number, body: string, range?: string) =>
  new Response(body, { status, headers: range ? { 'content-range': range } : {} });

// Each row gives the file's content beforehand, the answer, a part of the resulting text or error,
// and the file's content afterwards, where null means that it is gone. A short or refused answer
// keeps what was there, but a full-length file with the wrong digest has to go.
test.each<[string, string | null, Response | null, string, string | null]>([
  ['the rest', 'a who', rest(206, 'le payload', 'bytes 5-14/15'), TEXT, TEXT],
  ['all of it', null, rest(200, TEXT), TEXT, TEXT],
  ['all of it instead of the rest', 'a who', rest(200, TEXT), 'full download is disabled', 'a who'],
  ['another part', 'a who', rest(206, 'whole payl', 'bytes 2-11/15'), 'refused', 'a who'],
  ['too little', null, rest(200, 'a wh'), 'retry to resume', 'a wh'],
  ['too much', 'a who', rest(206, 'le payload!', 'bytes 5-14/15'), 'announced size', 'a who'],
  ['nothing, since all is there', TEXT, null, TEXT, TEXT],
  ['nothing, and all is wrong', 'a whole mistake', null, 'checksum mismatch', null],
])('the server sends %s', async (_what, cached, answer, outcome, kept) => {
  const folder = mkdtempSync(join(tmpdir(), 'tavrin-download-'));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  const file = join(folder, 'payload.gz');
  if (cached) writeFileSync(file, cached);
  const fetcher = vi.fn(async () => answer as Response);
  const sha256 = digest(Buffer.from(TEXT));
  // Success and failure both end as a string, so one assertion serves every row.
  const download = downloadDelta({ url: BASE, file, size: TEXT.length, sha256, fetcher }).then(
    (bytes) => Buffer.from(bytes).toString(),
    ({ message }) => message,
  );
  expect(await download).toContain(outcome);
  expect(fetcher).toHaveBeenCalledTimes(answer ? 1 : 0);
  if (kept === null) expect(() => readFileSync(file)).toThrow('ENOENT');
  else expect(readFileSync(file, 'utf8')).toBe(kept);
});

test('a download is refused if its file is a link', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'tavrin-download-'));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  const file = join(folder, 'payload.gz');
  // The target doesn't exist, so the link has to be noticed itself, without being followed.
  symlinkSync(join(folder, 'elsewhere'), file);
  const download = downloadDelta({ url: BASE, file, size: 1, sha256: '' });
  await expect(download).rejects.toThrow('Invalid update cache');
});
