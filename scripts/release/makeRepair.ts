/*
 * Compares installed builds of an application with a new one and writes signed patches that lead
 * from each old build to the new. For each old build, the changed bytes are packed into one
 * compressed payload, and a manifest tells how to put the files together from old bytes and that
 * payload. A catalog then lists the manifests. Each envelope is opened and validated before it is
 * written.
 */
import { lstatSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { gzipSync } from 'node:zlib';
import { replaceFile } from '../../app/shell/files/json-files';
import {
  type ChangedFile,
  type DeltaConfig,
  type DeltaManifest,
  digest,
  type Entry,
  openSigned,
  type PatchDescriptor,
  validateCatalog,
  validateManifest,
} from '../../app/shell/updates/delta-protocol';
import { readDeltaConfig } from '../../app/shell/updates/update-files';
import pack from '../pack.json' with { type: 'json' };
import { findBlocks } from './findBlocks';
import { listBundle } from './listBundle';
import { readPublicKey, signDocument } from './signing';

type Build = { bundle: string; files: Entry[]; config: DeltaConfig };
type Repair = {
  /** The new application. */
  bundle: string;
  /** All builds that users may have installed. Any other build gets no update. */
  from: string[];
  /** The folder to upload to the address that is built into the applications. */
  folder: string;
  keyFile: string;
};

/** Writes an update for each installed build. The catalog comes last, as it announces them. */
export function makeRepair({ bundle, from, folder, keyFile }: Repair) {
  const target = readBuild(bundle);
  const { config } = target;
  if (readPublicKey(keyFile) !== config.publicKey) {
    throw new Error(
      'The new application was built for another key, and would refuse the next one.',
    );
  }
  // If a later build is refused, files for earlier ones may already be written, but the catalog is
  // not replaced.
  const patches = from.map((old) => writePatch(readBuild(old), target, folder, keyFile));
  const { version, revision } = config;
  const catalog = { schema: 1, version, revision, patches };
  const envelope = signDocument(catalog, keyFile);
  // Opens the envelope with the key inside the new build, so a catalog that fails validation
  // throws here and the old one stays.
  validateCatalog(openSigned(envelope, config.publicKey), config);
  replaceFile(join(folder, config.catalog), envelope);
}

function readBuild(bundle: string): Build {
  const files = listBundle(bundle);
  const config = files.find(({ path }) => path.endsWith('/shell/delta-config.json'));
  if (!config) throw new Error(`${bundle} was built without an address for its updates.`);
  return { bundle, files, config: readDeltaConfig(join(bundle, config.path)) };
}

function writePatch(old: Build, target: Build, folder: string, keyFile: string): PatchDescriptor {
  requireSameFiles(old, target);
  const { pieces, files } = findChanges(old, target);
  const payload = Buffer.concat(pieces);
  const compressed = gzipSync(payload, { level: 9 });
  const { version, revision } = target.config;
  const fromRevision = old.config.revision;
  // The old revision tells the patches of one run apart: version 1.2.0 from revision 3 to 5 gives
  // repair-1.2.0-3-5.
  const name = `repair-${version}-${fromRevision}-${revision}`;
  const manifest: DeltaManifest = {
    schema: 1,
    bundleID: pack.appId,
    version,
    fromRevision,
    revision,
    compressed: { url: `${name}.gz`, size: compressed.length, sha256: digest(compressed) },
    payloadSize: payload.length,
    payloadSHA256: digest(payload),
    base: old.files,
    target: target.files,
    files,
  };
  const envelope = signDocument(manifest, keyFile);
  // Checks the update as the installed application will, so that none is published that it would refuse.
  validateManifest(openSigned(envelope, old.config.publicKey), old.config, revision);
  // The payload is written before the manifest that names it, and the manifest before the catalog,
  // so nothing points to a file that is still to come.
  replaceFile(join(folder, `${name}.gz`), compressed);
  replaceFile(join(folder, `${name}.json`), envelope);
  return {
    from: fromRevision,
    url: `${name}.json`,
    size: envelope.length,
    sha256: digest(envelope),
  };
}

/** An update can change and add files. It can't remove files or change links. */
function requireSameFiles(old: Build, target: Build) {
  // A link counts together with its target, so a link that now leads elsewhere is reported twice,
  // as lost and as new.
  const describe = ({ path, link }: Entry) => (link === undefined ? path : `${path} → ${link}`);
  const before = new Set(old.files.map(describe));
  const after = new Set(target.files.map(describe));
  const lost = [...before].filter((file) => !after.has(file));
  // New files are fine, but a link has to exist in the old build already.
  const linked = target.files.filter(({ link }) => link !== undefined).map(describe);
  const wrong = [...lost, ...linked.filter((file) => !before.has(file))];
  if (!wrong.length) return;
  throw new Error(`These can't be updated, so publish a new version instead:\n${wrong.join('\n')}`);
}

/**
 * Returns the changed files and the new bytes they need. The order of the pieces matters, as
 * offsets into the patch count from the start of all pieces joined.
 */
function findChanges(old: Build, target: Build) {
  const before = new Map(old.files.map((entry) => [entry.path, entry]));
  const pieces: Buffer[] = [];
  const files: ChangedFile[] = [];
  let written = 0;
  for (const { path, link, sha256 } of target.files) {
    if (link !== undefined) continue;
    const isOld = before.has(path);
    const mode = readMode(target.bundle, path);
    // For a new path the first comparison fails, so the mode of a missing old file is never read.
    // A file with equal bytes but another mode is still listed.
    if (before.get(path)?.sha256 === sha256 && readMode(old.bundle, path) === mode) continue;
    const next = readFileSync(join(target.bundle, path));
    // A new file is compared with an empty one, as there are no old bytes to read.
    const blocks = findBlocks(isOld ? readFileSync(join(old.bundle, path)) : Buffer.alloc(0), next);
    const ops = blocks.map(({ source, offset, length }) => {
      if (source === 'old') return { source, offset, length };
      pieces.push(next.subarray(offset, offset + length));
      written += length;
      // The count already includes this piece, so its length is taken off again: pieces of 10 and
      // 5 bytes begin at 0 and 10.
      return { source: 'patch' as const, offset: written - length, length };
    });
    files.push({ path, ops, mode });
  }
  return { pieces, files };
}

/**
 * Only the owner's right to execute counts: 0o700 becomes 0o755, and 0o664 becomes 0o644.
 */
const readMode = (bundle: string, path: string) =>
  lstatSync(join(bundle, path)).mode & 0o100 ? 0o755 : 0o644;
