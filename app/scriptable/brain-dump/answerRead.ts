import { isDone, type Task, type TaskPage } from './task';

const PAGE_SIZE = 100;

/** Answers a request to read the phone's own tasks, in the same form as the cloud. */
export function answerRead(tasks: readonly Task[], suffix: string): TaskPage {
  const query = new Map(
    suffix
      .slice(suffix.indexOf('?') + 1)
      .split('&')
      .map((pair) => pair.split('=') as [string, string]),
  );
  const done = query.get('done');
  const matching = tasks.filter(
    (task) => !['true', 'false'].includes(done ?? '') || String(isDone(task)) === done,
  );
  const offset = Math.max(0, Math.floor(Number(query.get('offset'))) || 0);
  const end = offset + PAGE_SIZE;
  return {
    tasks: matching.slice(offset, end),
    total: matching.length,
    nextOffset: end < matching.length ? end : null,
  };
}

const ID_SUFFIX = /^\/([^/?]+)$/;

/** The id of the task that a request changes. Null for a new task. */
export function readId(suffix: string): string | null {
  const [, id] = ID_SUFFIX.exec(suffix) ?? [];
  return id === undefined ? null : decodeURIComponent(id);
}
