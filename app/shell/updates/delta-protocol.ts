import { createHash, createPublicKey, verify } from 'node:crypto';
import { appId } from '../../../scripts/pack.json';
import { isRecord } from '../../src/utils/isRecord';

/**
 * What a build has to know to find its updates. The release build puts this file beside the shell's
 * scripts.
 */
export type DeltaConfig = {
  schema: 1;
  version: string;
  /** The number of the last repair of this version that the build contains. */
  revision: number;
  /** The raw Ed25519 key, as base64. */
  publicKey: string;
  /** The folder with the updates of this kind of build. */
  baseURL: string;
  catalog: string;
};

export type DeltaCatalog = {
  schema: 1;
  version: string;
  /** The newest revision that is published. */
  revision: number;
  patches: PatchDescriptor[];
};
/** Describes the signed manifest that leads from the revision `from` to the newest one. */
export type PatchDescriptor = { from: number; url: string; size: number; sha256: string };

export type DeltaManifest = {
  schema: 1;
  bundleID: string;
  version: string;
  fromRevision: number;
  revision: number;
  compressed: { url: string; size: number; sha256: string };
  payloadSize: number;
  payloadSHA256: string;
  /** All files and links of the application, before the update and after it. */
  base: Entry[];
  target: Entry[];
  files: ChangedFile[];
};
export type Entry = { path: string; link?: string; sha256?: string; size?: number };
export type ChangedFile = { path: string; ops: Operation[]; mode?: 0o644 | 0o755 };
/** Copies a block from the old file, or from the payload. */
export type Operation = { source: 'old' | 'patch'; offset: number; length: number };

/** What the helper program writes down about an update. */
export type DeltaJournal = {
  status: 'prepared' | 'installed' | 'restored' | 'already-current' | 'failed';
  version?: string;
  backup?: string;
  payloadDirectory?: string;
  error?: string;
};

const MIB = 2 ** 20;
export const MAX_ENVELOPE_SIZE = MIB;
const MAX_COMPRESSED_SIZE = 64 * MIB;
const MAX_PAYLOAD_SIZE = 256 * MIB;
const MAX_PATCHES = 32;

/** Every Ed25519 key in this format begins with these bytes. The 32 bytes of the key itself follow. */
const KEY_HEADER = Buffer.from('302a300506032b6570032100', 'hex');

export const digest = (bytes: Uint8Array): string =>
  createHash('sha256').update(bytes).digest('hex');

/** Checks the signature of a document before it reads anything in it. */
export function openSigned(bytes: Uint8Array, publicKey: string): unknown {
  if (bytes.length > MAX_ENVELOPE_SIZE) throw new Error('Update manifest too large');
  const envelope: unknown = JSON.parse(Buffer.from(bytes).toString());
  const { payload, signature } = isRecord(envelope) ? envelope : {};
  const signed = decode(payload);
  const key = createPublicKey({
    key: Buffer.concat([KEY_HEADER, decode(publicKey)]),
    format: 'der',
    type: 'spki',
  });
  if (!verify(null, signed, key, decode(signature))) throw new Error('Update signature is invalid');
  return JSON.parse(signed.toString());
}

export function validateCatalog(value: unknown, config: DeltaConfig): DeltaCatalog {
  const { schema, version, revision, patches } = isRecord(value) ? value : {};
  const isSupported =
    schema === 1 &&
    version === config.version &&
    isWhole(revision, 1) &&
    Array.isArray(patches) &&
    patches.length <= MAX_PATCHES;
  if (!isSupported) throw new Error('Unsupported update catalog');
  for (const patch of patches) {
    const { from, size, sha256 } = isRecord(patch) ? patch : {};
    if (!isWhole(from, 1) || !isHash(sha256) || !isWhole(size, 1, MAX_ENVELOPE_SIZE)) {
      throw new Error('Invalid patch descriptor');
    }
  }
  return value as DeltaCatalog;
}

/** Leaves out the lists of files, which the helper program checks when it uses them. */
export function validateManifest(
  value: unknown,
  config: DeltaConfig,
  revision: number,
): DeltaManifest {
  const manifest = isRecord(value) ? value : {};
  const compressed = isRecord(manifest.compressed) ? manifest.compressed : {};
  const isSupported =
    manifest.schema === 1 &&
    manifest.bundleID === appId &&
    manifest.version === config.version &&
    manifest.fromRevision === config.revision &&
    manifest.revision === revision &&
    revision > config.revision &&
    isHash(compressed.sha256) &&
    isWhole(compressed.size, 1, MAX_COMPRESSED_SIZE) &&
    isWhole(manifest.payloadSize, 0, MAX_PAYLOAD_SIZE) &&
    isHash(manifest.payloadSHA256);
  if (!isSupported) throw new Error('Unsupported delta; full download is disabled');
  return value as DeltaManifest;
}

const decode = (value: unknown): Buffer =>
  Buffer.from(typeof value === 'string' ? value : '', 'base64');

export const isHash = (value: unknown): boolean =>
  typeof value === 'string' && /^[0-9a-f]{64}$/.test(value);

export const isWhole = (value: unknown, least: number, most = Number.MAX_SAFE_INTEGER): boolean =>
  Number.isSafeInteger(value) && (value as number) >= least && (value as number) <= most;
