import { readStored } from '../records/read/readStored';
import type { Task, TaskId } from '../records/task/task';
import { dedupeArchivedTasks } from './dedupeArchivedTasks';
import { reportLocalFailure } from './reportLocalFailure';
import { parseOr, readText, writeText } from './storedText';
import { addTombstones, stampDeletion } from './tombstones';

type Tasks = readonly Task[];

type Cleanup = {
  archivedTasks: Tasks;
  /** Answers whether the list was stored. */
  setArchivedTasks?: (update: (stored: Tasks) => Tasks) => boolean;
  now?: string;
};

/** Removes copies of finished tasks from the archive. Once it has found and removed some, it never runs again. */
export function runArchivedDuplicateCleanup({
  archivedTasks,
  setArchivedTasks,
  now = new Date().toISOString(),
}: Cleanup): { didRun: boolean; tasks: Tasks; removedIds: TaskId[] } {
  const nothingDone = { didRun: false, tasks: archivedTasks, removedIds: [] };
  const stored = parseOr<Record<string, string>>(readText(MIGRATIONS_KEY), {});
  const migrations = readStored<Record<string, string>>(MIGRATIONS_KEY, stored, {});
  if (migrations[FLAG] || !Array.isArray(archivedTasks)) return nothingDone;

  let cleaned = dedupeArchivedTasks(archivedTasks);
  if (cleaned.tasks === archivedTasks) return nothingDone;
  const isStored = setArchivedTasks?.((stored) => {
    // Another window may have changed the archive since this one was shown.
    cleaned = dedupeArchivedTasks(stored);
    return cleaned.tasks;
  });
  if (isStored === false) return nothingDone;

  try {
    addTombstones('nefo-archived-tasks', cleaned.removedIds, stampDeletion(archivedTasks, now));
    writeText(MIGRATIONS_KEY, JSON.stringify({ ...migrations, [FLAG]: now }));
  } catch (error) {
    // Without these notes, a merge may bring the copies back. The next run removes them.
    reportLocalFailure(error);
  }
  return { didRun: true, ...cleaned };
}

const MIGRATIONS_KEY = 'nefo-data-migrations';
const FLAG = 'archivedDuplicateCleanupV1';
