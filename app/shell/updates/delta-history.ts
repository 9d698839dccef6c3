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
  /** The runtime takes some files within an application for folders, and would not remove them. */
  removeBundle: (bundle: string) => Promise<unknown>;
};

const BACKUP_NAME = /^\.TAVRIN-before-repair-[\da-f]{8}(-[\da-f]{4}){3}-[\da-f]{12}\.app$/i;
const PAYLOAD_NAME = /^patch-[\da-f]{64}$/;

/** What repairs have left: the way back from the last one, and remains of those before it. */
export function createDeltaHistory(deps: DeltaHistoryDeps) {
  const { revision, cache, appPath, getJournalFile, runHelper, removeBundle } = deps;

  /** Null when the last repair can't be undone. */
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

  /** Removes nothing until the last repair has a way back, so that there is always one. */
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
    // The running revision can have been installed before, undone, and installed again.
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
    // Last, so that what could not be removed is tried again.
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

/** Right in the folder, whatever `..` or links the path has. It need not be there any more. */
async function liesIn(folder: string, path: string, name: RegExp): Promise<boolean> {
  if (path !== resolve(path) || !name.test(basename(path))) return false;
  return (await realpath(dirname(path))) === (await realpath(folder));
}
