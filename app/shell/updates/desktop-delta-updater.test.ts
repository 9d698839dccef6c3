/*
 * Tests the path of a repair from the signed catalog to the changed application, with a release
 * that each test publishes in its own temporary folder. A server hands out the catalog, the
 * manifest and the compressed changes, and the helper program from the published application does
 * the installing. The tests compare listings of the bundle from before and after, and read the
 * journal in the cache to learn how far the helper program has come. They spoil files, break off
 * downloads and cut the helper program short to see that the application stays whole.
 */
import { spawnSync } from 'node:child_process';
import {
  appendFileSync,
  cpSync,
  mkdtempSync,
  readdirSync,
  readFileSync,
  rmSync,
  truncateSync,
  writeFileSync,
} from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, onTestFinished, test } from 'vitest';
import { createRelease } from '../../../dev/updates/createRelease';
import { listBundle } from '../../../scripts/release/listBundle';
import { createReleaseKey, signDocument } from '../../../scripts/release/signing';
import { safeReadJson } from '../files/json-files';
import { type DeltaCatalog, type DeltaConfig, openSigned } from './delta-protocol';
import { createDeltaUpdater, type DeltaUpdate } from './desktop-delta-updater';

/**
 * These 2000 lines make 44,889 characters. Against that size, a payload below 1000 bytes shows
 * that only the differences travel.
 */
const CODE = Array.from({ length: 2000 }, (_, line) => `function work${line}() {}`).join('\n');
/** An id that no process can have. */
const ENDED = 99_999_999;
const CATALOG = 'stable.json';
const MANIFEST = 'repair-1.9.4-1-2.json';
const PAYLOAD = 'repair-1.9.4-1-2.gz';

async function publish() {
  const folder = mkdtempSync(join(tmpdir(), 'tavrin-updates-'));
  // The changes differ in kind: a text altered at its start and in its middle, a text with nothing
  // left, and a path that the old files lack.
  const release = await createRelease({
    folder,
    files: { 'Contents/app': CODE, 'Contents/gone-quiet.txt': 'Old words' },
    changes: {
      'Contents/app': `// New\n${CODE.replace('work1000', 'rest')}`,
      'Contents/gone-quiet.txt': '',
      'Contents/Resources/new/file.txt': 'New words',
    },
  });
  // Runs when the calling test ends, also if it fails, so no server or folder outlives its test.
  onTestFinished(() => {
    release.server.close();
    rmSync(folder, { recursive: true });
  });
  const cache = join(folder, 'cache');
  // Lets a test pose as a build of another revision while the cache and the application stay the
  // same. With `{ revision: 2 }`, the updater acts as the repaired application would after its
  // next start.
  const open = (config: Partial<DeltaConfig> = {}) =>
    createDeltaUpdater({
      config: { ...release.config, ...config },
      cache,
      appPath: release.app,
      helperSource: join(release.app, 'Contents/Resources/shell/repair/delta-helper'),
    });
  const readJournal = () => safeReadJson(join(cache, 'result-2.json'), null);
  // Has to poll, since handoff resolves as soon as the helper program has started, not when it is
  // done. Until the journal can be read, null matches no status.
  const waitFor = (status: string) => expect.poll(readJournal).toMatchObject({ status });
  return { ...release, cache, open, waitFor };
}

test('a repair arrives small, takes the place of the application, and can be undone', async () => {
  const { app, next, open, server, waitFor, cache } = await publish();
  const before = listBundle(app);
  const after = listBundle(next);
  const updater = open();
  const update = (await updater.check()) as DeltaUpdate;
  // Prepared twice on purpose. The list of requests below holds the payload once, so the second
  // round must be served from the file that the first one left.
  await updater.prepare(update);
  const prepared = await updater.prepare(update);
  expect(server.requests).toEqual(['stable.json', 'repair-1.9.4-1-2.json', 'repair-1.9.4-1-2.gz']);
  expect(update.manifest.payloadSize).toBeLessThan(1000);
  // Up to here the application must be untouched, because preparing only writes to the cache.
  expect(listBundle(app)).toEqual(before);

  // The helper program waits for its parent to end, and the test itself keeps running. So it is
  // given an id without a process.
  await updater.handoff(prepared, { parentPID: ENDED });
  await waitFor('installed');
  expect(listBundle(app)).toEqual(after);

  const repaired = open({ revision: 2 });
  // The catalog offers revision 2, which isn't above the revision of this updater, so there is
  // nothing newer.
  expect(await repaired.check()).toBeNull();
  const rollback = await repaired.previous();
  if (!rollback) throw new Error('There is no way back.');
  await repaired.handoff(rollback, { rollback: true, parentPID: ENDED });
  await waitFor('restored');
  expect(listBundle(app)).toEqual(before);
  // A repair that has been undone can't be undone a second time.
  expect(await repaired.previous()).toBeNull();

  // The repair is installed again, and the remains of the first time are removed.
  await updater.handoff(prepared, { parentPID: ENDED });
  await waitFor('installed');
  // The journal said `restored` when this handoff began, so it was kept under this name before the
  // helper program wrote a new one.
  expect(readdirSync(cache)).toContain('replaced-result-2.json');
  await repaired.pruneHistory();
  expect(readdirSync(cache)).not.toContain('replaced-result-2.json');
  const backups = readdirSync(join(app, '..')).filter((name) => name.startsWith('.TAVRIN'));
  // Exactly one bundle may remain beside the application: the one that the second installation
  // needs for its way back.
  expect(backups).toEqual([expect.stringContaining('before-repair')]);
  expect(await repaired.previous()).toMatchObject({ status: 'installed' });
});

type Published = Awaited<ReturnType<typeof publish>>;

// Each row names what is spoiled, a part of the expected message, and the function that does it.
// The message matters, since it shows that the intended check refused and not an earlier one. For
// the endless catalog, the 65,536 added blanks alone reach the size limit, so the document before
// them puts it over.
test.each<[string, string, (published: Published) => void]>([
  ['a catalog that is cut off', 'JSON', (it) => truncateSync(join(it.release, CATALOG), 100)],
  [
    'a catalog with one other bit',
    'signature is invalid',
    ({ release }) => changeByte(join(release, CATALOG), 60),
  ],
  [
    'a catalog of somebody else',
    'signature is invalid',
    ({ release, config }) => {
      // This document is signed correctly, but with a key that the config doesn't name. Only the
      // signature can give it away.
      const otherKey = join(release, 'other.pem');
      createReleaseKey(otherKey);
      const catalog = { schema: 1, version: config.version, revision: 3, patches: [] };
      writeFileSync(join(release, CATALOG), signDocument(catalog, otherKey));
    },
  ],
  [
    'an endless catalog',
    'oversized',
    (it) => appendFileSync(join(it.release, CATALOG), ' '.repeat(2 ** 16)),
  ],
  ['a catalog that has moved', 'fetch failed', ({ server }) => server.move()],
  [
    'a catalog of another version',
    'Unsupported update catalog',
    (it) => changeCatalog(it, (catalog) => ({ ...catalog, version: '1.9.3' })),
  ],
  [
    'a catalog without a way from here',
    'No compatible delta',
    (it) => changeCatalog(it, (catalog) => ({ ...catalog, patches: [] })),
  ],
  [
    'a manifest from another address',
    'Untrusted update URL',
    (it) =>
      changeCatalog(it, ({ patches, ...catalog }) => ({
        ...catalog,
        patches: patches.map((patch) => ({ ...patch, url: '//example.org/repair.json' })),
      })),
  ],
  [
    'a manifest with one other bit',
    'Manifest checksum mismatch',
    ({ release }) => changeByte(join(release, MANIFEST), 60),
  ],
  [
    'changes with one other bit',
    'Delta checksum mismatch',
    ({ release }) => changeByte(join(release, PAYLOAD), 60),
  ],
  ['more than was announced', 'refused', (it) => appendFileSync(join(it.release, PAYLOAD), '!')],
  [
    'an application that somebody has changed',
    'do not match',
    ({ app }) => appendFileSync(join(app, 'Contents/app'), '!'),
  ],
])('%s is refused, and the application stays as it is', async (_what, message, spoil) => {
  const published = await publish();
  spoil(published);
  // Listed after the spoiling, because one row changes the application itself.
  const before = listBundle(published.app);
  const { check, prepare } = published.open();
  // Some rows fail in check and others only in prepare, so both run as one promise. If check found
  // no update, the promise would resolve and the test would fail.
  const update = check().then((update) => update && prepare(update));
  await expect(update).rejects.toThrow(message);
  expect(listBundle(published.app)).toEqual(before);
});

test('an older repair is no update', async () => {
  const { open, server } = await publish();
  // Revision 2 is published and 3 is installed, so check ends after the catalog and never asks for
  // the manifest.
  expect(await open({ revision: 3 }).check()).toBeNull();
  expect(server.requests).toEqual([CATALOG]);
});

test('an interrupted download continues where it broke off', async () => {
  const { open, server } = await publish();
  const { check, prepare } = open();
  const update = (await check()) as DeltaUpdate;
  // The server breaks off after 100 bytes. These must stay on disk after the failure, since the
  // next request has to begin at byte 100.
  server.cutAfter(100);
  await expect(prepare(update)).rejects.toThrow();
  server.cutAfter(Number.POSITIVE_INFINITY);
  await prepare(update);
  expect(server.requests.at(-1)).toBe(`${PAYLOAD} from 100`);
});

test('if the power fails during a repair, a whole application remains, and the next try succeeds', async () => {
  const { app, next, cache, open } = await publish();
  const before = listBundle(app);
  const after = listBundle(next);
  const updater = open();
  const { executable = '', directory } = await updater.prepare(
    (await updater.check()) as DeltaUpdate,
  );
  // Each round of the loop below starts from this copy, as the rounds before it have changed the
  // application.
  const untouched = `${app}.untouched`;
  cpSync(app, untouched, { recursive: true });
  // Starts the helper program with the same arguments as handoff, but waits for its end. Answers
  // true if it ended by itself, and false if a signal ended it.
  const install = (cutAfter: number) => {
    const journal = join(cache, 'result-2.json');
    const given = ['--handoff', app, String(ENDED), journal, '--payload-dir', directory];
    const env = { ...process.env, TAVRIN_CUT_AFTER: String(cutAfter) };
    return spawnSync(executable, given, { env }).signal === null;
  };

  let step = 1;
  // Cuts the helper program off one step later in each round, until it gets through without being
  // cut.
  for (; !install(step); step++) {
    const found = listBundle(app);
    expect([before, after]).toContainEqual(found);
    // Once the new application is in place, the repair can be undone, even if the helper program
    // was cut off before its last note.
    const isNew = found.length === after.length;
    expect(Boolean(await open({ revision: 2 }).previous())).toBe(isNew);

    // With 0 the helper program runs to its end. It has to cope with whatever the cut has left
    // behind.
    expect(install(0)).toBe(true);
    expect(listBundle(app)).toEqual(after);
    rmSync(app, { recursive: true });
    cpSync(untouched, app, { recursive: true });
  }
  // Proves that the loop did its work: at least the steps 1 to 6 were cut off. Without this, a
  // helper program that ignored the variable would pass at once.
  expect(step).toBeGreaterThan(6);
});

/**
 * Flips the lowest bit of one byte, so 65 becomes 64. The size stays the same, which leaves only a
 * signature or checksum to notice it. The place must lie within the file, since a write past the
 * end of a buffer is ignored.
 */
function changeByte(file: string, place: number) {
  const bytes = readFileSync(file);
  bytes[place] = (bytes[place] ?? 0) ^ 1;
  writeFileSync(file, bytes);
}

/**
 * Signs the changed catalog with the key of the release, so that the signature holds and a later
 * check has to refuse it.
 */
function changeCatalog(
  { release, config, keyFile }: Published,
  change: (catalog: DeltaCatalog) => DeltaCatalog,
) {
  const file = join(release, CATALOG);
  const catalog = openSigned(readFileSync(file), config.publicKey) as DeltaCatalog;
  writeFileSync(file, signDocument(change(catalog), keyFile));
}
