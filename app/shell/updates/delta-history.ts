import { access, readdir, readFile, realpath, rm } from 'node:fs/promises';
import { basename, dirname, join, resolve, sep } from 'node:path';
import { isRecord } from '../../src/utils/isRecord';
import type { DeltaJournal } from './delta-protocol';

/** The journal of a repair that can be undone. */
export type Rollback = DeltaJournal & { backup: string; payloadDirectory: string };

type DeltaHistoryDeps = {
  revision: number;
  cache: string;
  appPath: string;
  getJournalFile: (revision: number) => string;
  runHelper: (...given: string[]) => Promise<unknown>;
  /**
   * Removes an application. The runtime's own functions can't, since they take some files within it
   * for folders.
   */
  removeBundle: (bundle: string) => Promise<unknown>;
};

const BACKUP_NAME = /^\.TAVRIN-before-repair-[\da-f]{8}(-[\da-f]{4}){3}-[\da-f]{12}\.app$/i;
const PAYLOAD_NAME = /^patch-[\da-f]{64}$/;

/**
 * What repairs have left on the disk: the backup that can undo the last one, and the remains of
 * earlier ones.
 */
export function createDeltaHistory(deps: DeltaHistoryDeps) {
  const { revision, cache, appPath, getJournalFile, runHelper, removeBundle } = deps;

  /** The last repair, or null if it can't be undone. */
  async function previous(): Promise<Rollback | null> {
    try {
      const journal = await readRollback(getJournalFile(revision));
      if (!journal || journal.status === 'restored') return null;
      const { backup, payloadDirectory } = journal;
      const payload = await realpath(payloadDirectory);
      if (!payload.startsWith((await realpath(cache)) + sep)) return null;
      await access(backup);
      await runHelper('--validate-rollback', appPath, backup, '--payload-dir', payloadDirectory);
      return journal;
    } catch {
      return null;
    }
  }

  /**
   * Removes the remains of earlier repairs, but only if the last one can be undone: one backup
   * always stays.
   */
  async function pruneHistory() {
    const names = await readdir(cache).catch(() => []);
    const journals = names.filter(isOlder);
    const current = journals.length ? await previous() : null;
    if (!current) return;
    for (const name of journals) {
      try {
        await prune(join(cache, name), current);
      } catch (error) {
        const { message } = error as Error;
        console.warn('Could not clean desktop update history', { journal: name, message });
      }
    }
  }

  function isOlder(name: string): boolean {
    const [, replaced, number] = name.match(/^(replaced-)?result-([1-9]\d*)\.json$/) ?? [];
    // If this revision was installed, undone and installed again, the journal of the first time has
    // its number, too.
    return Number(number) < revision + (replaced ? 1 : 0);
  }

  async function prune(file: string, current: Rollback) {
    const journal = await readRollback(file);
    if (!journal) return;
    const { backup, payloadDirectory } = journal;
    const isOurs =
      (await liesIn(dirname(appPath), backup, BACKUP_NAME)) &&
      (await liesIn(cache, payloadDirectory, PAYLOAD_NAME));
    if (!isOurs || backup.toLowerCase() === current.backup.toLowerCase()) return;
    await removeBundle(backup);
    if (payloadDirectory !== current.payloadDirectory) {
      await rm(payloadDirectory, { recursive: true, force: true });
    }
    // The journal goes last, so that the next run finds whatever could not be removed.
    await rm(file);
  }

  return { previous, pruneHistory };
}

const HAS_BACKUP = ['installed', 'prepared', 'restored'];

/** Null for a journal that names no backup. */
async function readRollback(file: string): Promise<Rollback | null> {
  const journal: unknown = JSON.parse(await readFile(file, 'utf8'));
  const isComplete =
    isRecord(journal) &&
    HAS_BACKUP.includes(String(journal.status)) &&
    typeof journal.backup === 'string' &&
    typeof journal.payloadDirectory === 'string';
  return isComplete ? (journal as Rollback) : null;
}

/**
 * Whether the path lies directly in the folder, whatever `..` or links it contains. It need not
 * exist any more.
 */
async function liesIn(folder: string, path: string, name: RegExp): Promise<boolean> {
  if (path !== resolve(path) || !name.test(basename(path))) return false;
  return (await realpath(dirname(path))) === (await realpath(folder));
}
