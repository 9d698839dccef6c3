import { execFile, spawn } from 'node:child_process';
import { once } from 'node:events';
import { chmod, mkdir, readFile } from 'node:fs/promises';
import { join } from 'node:path';
import { promisify } from 'node:util';
import { gunzip } from 'node:zlib';
import { replaceFile } from '../files/json-files';
import { allowedURL, downloadDelta, type Fetcher, readSmall } from './delta-download';
import { createDeltaHistory, type Rollback } from './delta-history';
import {
  type DeltaConfig,
  type DeltaManifest,
  digest,
  openSigned,
  validateCatalog,
  validateManifest,
} from './delta-protocol';

export { createDeltaUpdateAction } from './delta-update-action';

export type DeltaUpdate = {
  manifest: DeltaManifest;
  /** The signed document that holds the manifest. */
  bytes: Uint8Array;
  directory: string;
  /** The helper program that has checked the update. */
  executable?: string;
};

type DeltaUpdaterDeps = {
  config: DeltaConfig;
  /** The folder for downloads, and for notes on what can be undone. */
  cache: string;
  appPath: string;
  helperSource: string;
  fetcher?: Fetcher;
  /** Runs a program until it ends, and rejects if it fails. */
  execute?: (
    file: string,
    given: string[],
    limits: { timeout: number; maxBuffer: number },
  ) => Promise<unknown>;
  launch?: typeof spawn;
  /** Called with the fraction that has been downloaded. */
  progress?: (fraction: number) => void;
};

const MAX_CATALOG_SIZE = 65_536;
const HELPER_LIMITS = { timeout: 120_000, maxBuffer: 2 ** 20 };

/**
 * Finds, downloads and checks repairs of the installed application. Only the helper program changes
 * the application, after it has quit.
 */
export function createDeltaUpdater({
  config,
  cache,
  appPath,
  helperSource,
  fetcher = fetch,
  execute = promisify(execFile),
  launch = spawn,
  progress,
}: DeltaUpdaterDeps) {
  const getJournalFile = (revision: number) => join(cache, `result-${revision}.json`);

  /** Null when nothing newer is published. */
  async function check(): Promise<DeltaUpdate | null> {
    const address = allowedURL(config.catalog, config.baseURL);
    const envelope = await readSmall(address, MAX_CATALOG_SIZE, fetcher);
    const catalog = validateCatalog(openSigned(envelope, config.publicKey), config);
    if (catalog.revision <= config.revision) return null;
    const patch = catalog.patches.find(({ from }) => from === config.revision);
    if (!patch) throw new Error('No compatible delta; full download is disabled');

    const bytes = await readSmall(allowedURL(patch.url, config.baseURL), patch.size, fetcher);
    if (bytes.length !== patch.size || digest(bytes) !== patch.sha256) {
      throw new Error('Manifest checksum mismatch');
    }
    const signed = openSigned(bytes, config.publicKey);
    const manifest = validateManifest(signed, config, catalog.revision);
    return { manifest, bytes, directory: join(cache, `patch-${patch.sha256}`) };
  }

  async function prepare(update: DeltaUpdate): Promise<DeltaUpdate> {
    const { manifest, bytes, directory } = update;
    const { url, size, sha256 } = manifest.compressed;
    const compressed = await downloadDelta({
      url: allowedURL(url, config.baseURL),
      file: join(directory, 'payload.gz'),
      size,
      sha256,
      fetcher,
      progress,
    });
    const maxOutputLength = Math.max(1, manifest.payloadSize);
    const payload = await promisify(gunzip)(compressed, { maxOutputLength });
    if (payload.length !== manifest.payloadSize || digest(payload) !== manifest.payloadSHA256) {
      throw new Error('Decoded delta checksum mismatch');
    }
    atomic(join(directory, 'patch-data'), payload);
    atomic(join(directory, 'manifest.json'), bytes);
    const executable = await runHelper('--validate-delta', appPath, '--payload-dir', directory);
    return { ...update, executable };
  }

  /** Starts the helper program, which then waits until the application has quit. */
  async function handoff(
    update: DeltaUpdate | Rollback,
    { rollback = false, parentPID = process.pid } = {},
  ) {
    const executable = await copyHelper();
    const parent = String(parentPID);
    let given: string[];
    if (rollback) {
      const { backup, payloadDirectory } = update as Rollback;
      const journal = getJournalFile(config.revision);
      const payload = ['--payload-dir', payloadDirectory];
      given = ['--rollback-handoff', appPath, parent, journal, backup, ...payload];
    } else {
      const { manifest, directory } = update as DeltaUpdate;
      const journal = getJournalFile(manifest.revision);
      await keepJournal(journal, manifest.revision);
      given = ['--handoff', appPath, parent, journal, '--payload-dir', directory];
    }
    const helper = launch(executable, given, { detached: true, shell: false, stdio: 'ignore' });
    await once(helper, 'spawn');
    helper.unref();
  }

  /**
   * Keeps the old journal under another name, since the helper program writes a new one. Otherwise,
   * what the old one names could never be removed.
   */
  async function keepJournal(journal: string, revision: number) {
    const text = await readFile(journal, 'utf8').catch((error: NodeJS.ErrnoException) => {
      if (error.code !== 'ENOENT') throw error;
    });
    if (text === undefined) return;
    // If it still says `prepared`, the helper program was ended too early.
    if (!['restored', 'prepared'].includes(JSON.parse(text)?.status)) return;
    atomic(join(cache, `replaced-result-${revision}.json`), text);
  }

  async function runHelper(...given: string[]): Promise<string> {
    const executable = await copyHelper();
    await execute(executable, given, HELPER_LIMITS);
    return executable;
  }

  /** Copies the helper program out of the application, since it can't run from within what it replaces. */
  async function copyHelper(): Promise<string> {
    const bytes = await readFile(helperSource);
    const hash = digest(bytes);
    const file = join(cache, `helper-${hash}`);
    await mkdir(cache, { recursive: true, mode: 0o700 });
    const copy = await readFile(file).catch(() => null);
    if (!copy || digest(copy) !== hash) atomic(file, bytes);
    await chmod(file, 0o700);
    return file;
  }

  const history = createDeltaHistory({
    revision: config.revision,
    cache,
    appPath,
    getJournalFile,
    runHelper,
    removeBundle: (bundle) => execute('/bin/rm', ['-rf', bundle], HELPER_LIMITS),
  });

  return { check, prepare, handoff, ...history };
}

const atomic = (file: string, content: string | Uint8Array) =>
  replaceFile(file, content, { ownerOnly: true });
