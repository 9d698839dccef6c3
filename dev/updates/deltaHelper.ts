/*
 * Checks, installs and takes back a signed delta update of an application folder, one command per
 * process. Each command first loads the payload and compares whole folders with the manifest's
 * `base` and `target` listings. An install builds the new version in a copy beside the application
 * and then swaps the two, which turns the copy's place into the backup that a restore swaps back.
 * The handoff commands first wait until another process ends, and report through a journal file
 * instead of the output.
 */
import {
  closeSync,
  cpSync,
  existsSync,
  mkdirSync,
  openSync,
  readFileSync,
  realpathSync,
  renameSync,
  rmSync,
  statSync,
  writeSync,
} from 'node:fs';
import { basename, dirname, join } from 'node:path';
import { setTimeout } from 'node:timers/promises';
import { isDeepStrictEqual } from 'node:util';
import { replaceFile } from '../../app/shell/files/json-files';
import {
  type ChangedFile,
  type DeltaJournal,
  type DeltaManifest,
  digest,
  type Entry,
  openSigned,
} from '../../app/shell/updates/delta-protocol';
import { listBundle } from '../../scripts/release/listBundle';

/**
 * Plays the macOS update helper on every system, with the same commands, checks and steps. Left out
 * is what only macOS has: code signatures, the list of running applications, and opening one.
 */

/** The constants that a release build writes into the helper. */
declare const RELEASE: { version: string; bundleID: string; publicKey: string };

/**
 * `install` names its copies with this prefix, and `restore` accepts no other names, so both must
 * keep using the same one.
 */
const BACKUP_PREFIX = '.TAVRIN-before-repair-';
/** A path whose parts are not empty, `.` or `..`. */
const BUNDLE_PATH = /^Contents(\/(?!\.{0,2}(\/|$))[^/]+)+$/;

type Payload = { manifest: DeltaManifest; data: Buffer; folder: string };

/**
 * Arguments are the mode, the application, the values of that mode, and last `--payload-dir` with
 * its folder. An install handoff thus has four values after the application: process ID, journal,
 * flag and folder. A rollback handoff puts the backup before the flag.
 */
async function main(given: string[]) {
  const [mode = '', app = '', ...rest] = given;
  const place = given.indexOf('--payload-dir');
  const folder = given[place + 1];
  // Without the flag, `place` is -1 and `folder` would be the mode, so both are checked.
  if (place < 0 || !folder) throw new Error('Signed payload is required');
  const print = (result: object) => console.log(JSON.stringify(result));

  if (mode === '--handoff' || mode === '--rollback-handoff') {
    const [pid = '', journal = '', backup = ''] = rest;
    if (rest.length < 4) throw new Error('Invalid handoff');
    const isRollback = mode === '--rollback-handoff';
    try {
      await waitForEnd(Number(process.env.TAVRIN_PLAYED_PROCESS ?? pid));
      const payload = loadPayload(folder);
      const result = isRollback ? restore(app, payload, backup) : install(app, payload, journal);
      writeJournal(journal, result);
    } catch (error) {
      const { message } = error as Error;
      // An existing journal is kept, since only it may say how to restore the application.
      if (!existsSync(journal)) writeJournal(journal, { status: 'failed', error: message });
      // Thrown again so that the process also ends with exit code 1.
      throw error;
    }
    return;
  }

  const payload = loadPayload(folder);
  const { base, target } = payload.manifest;
  const [backup = ''] = rest;
  switch (mode) {
    case '--validate-delta':
      verify(app, base);
      print({ status: 'validated' });
      return;
    case '--validate-rollback':
      if (rest.length < 3) throw new Error('Missing backup');
      verify(app, target);
      verify(backup, base);
      print({ status: 'validated' });
      return;
    case '--apply-delta':
      print(install(app, payload));
      return;
    case '--restore-delta':
      print(restore(app, payload, backup));
      return;
    default:
      throw new Error(`Unknown command: ${mode}`);
  }
}

/**
 * Opens the manifest with the built-in key before using any of its values. The size and digest in
 * it then tie `patch-data` to this manifest, so `rebuild` can read blocks from it.
 */
function loadPayload(folder: string): Payload {
  const envelope = readFileSync(join(folder, 'manifest.json'));
  const manifest = openSigned(envelope, RELEASE.publicKey) as DeltaManifest;
  const { schema, bundleID, version, payloadSHA256, payloadSize } = manifest;
  if (schema !== 1 || bundleID !== RELEASE.bundleID || version !== RELEASE.version) {
    throw new Error('Unsupported repair package');
  }
  const listed = [...manifest.base, ...manifest.target, ...manifest.files];
  if (!listed.every(({ path }) => BUNDLE_PATH.test(path))) throw new Error('Invalid bundle path');
  const data = readFileSync(join(folder, 'patch-data'));
  if (digest(data) !== payloadSHA256 || data.length !== payloadSize) {
    throw new Error('The repair package is damaged. Download it again.');
  }
  return { manifest, data, folder };
}

/**
 * Changes nothing in the application before the swap. If the target is already installed, it
 * returns without a backup, so a repeated command does no harm.
 */
function install(app: string, payload: Payload, journal?: string): DeltaJournal {
  const { manifest, folder: payloadDirectory } = payload;
  const { base, target, files, version } = manifest;
  if (matches(app, target)) return { status: 'already-current', version, payloadDirectory };
  verify(app, base);

  const name = `${BACKUP_PREFIX}${crypto.randomUUID().toUpperCase()}.app`;
  // The copy is in the same folder as the application, because `swap` renames, which can't move a
  // folder to another file system.
  const staging = join(dirname(app), name);
  try {
    cpSync(app, staging, { recursive: true, verbatimSymlinks: true });
    done();
    for (const file of files) {
      rebuild(file, app, staging, payload);
      done();
    }
    verify(staging, target);
    // Copying takes time, so the application is compared again: a file changed meanwhile would
    // otherwise be missing from the new version.
    verify(app, base);
    if (journal) {
      // Written before the swap, so that the backup's path is known even if the process ends
      // during it.
      writeJournal(journal, { status: 'prepared', backup: staging, payloadDirectory });
    }
    swap(app, staging);
  } catch (error) {
    rmSync(staging, { recursive: true, force: true });
    throw error;
  }
  // After the swap, the path in `staging` holds the old version.
  return { status: 'installed', version, backup: staging, payloadDirectory };
}

/**
 * Swaps the versions back, so afterwards `backup` holds the newer one. Parent folders are compared
 * by their real paths, which lets a symbolic link lead to the same place.
 */
function restore(app: string, payload: Payload, backup: string): DeltaJournal {
  const { manifest, folder: payloadDirectory } = payload;
  const isBeside = realpathSync(dirname(backup)) === realpathSync(dirname(app));
  if (!isBeside || !basename(backup).startsWith(BACKUP_PREFIX)) {
    throw new Error('Invalid backup location');
  }
  verify(app, manifest.target);
  verify(backup, manifest.base);
  swap(app, backup);
  return { status: 'restored', version: manifest.version, backup, payloadDirectory };
}

/**
 * Puts a file together from blocks of its old version and of the payload, in the order of `ops`.
 * Old blocks come from the application, which is still unchanged, and the result goes to the copy.
 */
function rebuild({ path, ops, mode }: ChangedFile, app: string, staging: string, payload: Payload) {
  const { base, target } = payload.manifest;
  const { size, sha256 } = target.find((entry) => entry.path === path) ?? {};
  // Compared with `undefined`, since an empty file has the valid size 0.
  if (size === undefined) throw new Error('Invalid repair entry');
  const isOld = base.some((entry) => entry.path === path);
  const old = isOld ? readFileSync(join(app, path)) : null;

  const file = join(staging, path);
  // The manifest's mode comes first, then that of the copied old file. A new file without either
  // gets 0o644.
  const access = mode ?? (isOld ? statSync(file).mode : 0o644);
  mkdirSync(dirname(file), { recursive: true });
  const temporary = `${file}.repair-temp`;
  const handle = openSync(temporary, 'w', access);
  let written = 0;
  for (const { source, offset, length } of ops) {
    const bytes = source === 'old' ? old : payload.data;
    if (!bytes) throw new Error('Missing old block source');
    // A block must lie within its source and fit into what is left of the file. With a size of 100
    // and 60 bytes written, a block of 50 is refused.
    const isWithin =
      offset >= 0 && length > 0 && offset + length <= bytes.length && length <= size - written;
    if (!isWithin) throw new Error('Invalid block range');
    written += writeSync(handle, bytes, offset, length);
  }
  closeSync(handle);
  if (written !== size || digest(readFileSync(temporary)) !== sha256) {
    throw new Error('Reconstructed file mismatch');
  }
  renameSync(temporary, file);
}

const byPath = (one: Entry, other: Entry) => (one.path < other.path ? -1 : 1);
/**
 * Both sides are sorted by path, so the order of a listing doesn't matter, but an extra, missing
 * or different entry does. `toSorted` leaves the manifest's own list as it is.
 */
const matches = (bundle: string, listing: Entry[]): boolean =>
  isDeepStrictEqual(listBundle(bundle).sort(byPath), listing.toSorted(byPath));

function verify(bundle: string, listing: Entry[]) {
  if (matches(bundle, listing)) return;
  throw new Error('Application files do not match. Nothing was changed; use the full installer.');
}

/** macOS swaps two files in a single step. Here it takes three, and no test interrupts them. */
function swap(one: string, other: string) {
  const between = `${other}.swap`;
  renameSync(one, between);
  renameSync(other, one);
  renameSync(between, other);
  done();
}

function writeJournal(file: string, journal: DeltaJournal) {
  // With sorted keys, equal journals give equal text, whatever order their properties were set in.
  const sorted = Object.entries(journal).sort(([one], [other]) => (one < other ? -1 : 1));
  replaceFile(file, JSON.stringify(Object.fromEntries(sorted)));
  done();
}

/**
 * Tries 1200 times, 100 ms apart, so it gives up after about two minutes. IDs up to 1 are refused,
 * as 0 and negative numbers mean groups of processes; a missing ID becomes 0 too.
 */
async function waitForEnd(pid: number) {
  if (!Number.isInteger(pid) || pid <= 1) throw new Error('Invalid parent process');
  for (let tries = 0; tries < 1200; tries++) {
    try {
      // Signal 0 sends nothing and only throws if the process can't be reached, which counts as
      // its end.
      process.kill(pid, 0);
    } catch {
      return;
    }
    await setTimeout(100);
  }
  throw new Error('Application did not quit; update was not installed');
}

/**
 * An install handoff with two changed files counts to six: the copy, each file, the prepared
 * journal, the swap and the final journal.
 */
let steps = 0;
/** Called after each change on the disk. A test can end the process there, like a power cut. */
function done() {
  steps++;
  // Without the variable the number is NaN, which equals no step. SIGKILL lets no `catch` clean
  // up.
  if (steps === Number(process.env.TAVRIN_CUT_AFTER)) process.kill(process.pid, 'SIGKILL');
}

main(process.argv.slice(2)).catch(({ message }: Error) => {
  console.error(message);
  process.exit(1);
});
