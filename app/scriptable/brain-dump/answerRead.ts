import { isDone, type Task, type TaskPage } from './task';

const PAGE_SIZE = 100;

/** Answers a read of a list on the phone as the cloud does. */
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

/** The record that a change is for. */
export function readId(suffix: string): string | null {
  const [, id] = ID_SUFFIX.exec(suffix) ?? [];
  return id === undefined ? null : decodeURIComponent(id);
}
