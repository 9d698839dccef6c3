import { notice } from '../core/ask';
import { readFile, writeFile } from '../core/files';
import { type PendingOperation, sendJournalled } from '../core/journal';
import { readObject } from '../core/readObject';
import { type Refusal, refuse, request } from '../core/request';
import { run } from '../core/run';
import { LEASE_MS, planRetry, WIDGET_REFRESH_MS, type WidgetCheck } from '../core/widget';
import type { Phone } from '../phone';
import type { Task, TaskPage } from './task';

declare const UUID: Phone['UUID'];

const WIDGET_QUERY = '?done=false&limit=5';

type WidgetCache = WidgetCheck & Partial<TaskPage> & { lease?: string | null };

/** The task list as it was last stored. */
export function cachedPage(): TaskPage | null {
  const page = readObject(readFile(run.cache));
  return Array.isArray(page?.tasks) ? (page as TaskPage) : null;
}

/** Reads the list. A widget that shows the phone's own tasks leaves out completed ones. */
export async function load(includeCompleted: boolean): Promise<TaskPage> {
  const query = includeCompleted ? '?limit=100' : '?done=false&limit=100';
  const page = { ...(await fetchTaskPage(query)), fetchedAt: new Date().toISOString() };
  if (!includeCompleted) writeFile(run.cache, page);
  return page;
}

export async function fetchTaskPage(query: string): Promise<TaskPage> {
  const page = (await request('GET', query)) as TaskPage;
  if (!Array.isArray(page.tasks)) throw refuse('列表响应不完整');
  return page;
}

/**
 * The tasks for a widget, from the cloud at most once an hour. If several widgets are drawn at
 * once, only one asks. The others show the stored tasks.
 */
export async function loadCloudWidget(): Promise<{ data: TaskPage | null; stale: boolean }> {
  const cache: WidgetCache = readObject(readFile(run.cache)) ?? {};
  const usable = Array.isArray(cache.tasks) ? (cache as TaskPage) : null;
  const matches = cache.query === WIDGET_QUERY;
  if (matches && Number(cache.nextCheckAt) > Date.now()) {
    return { data: usable, stale: Boolean(cache.errorStatus) };
  }

  const lease = UUID.string();
  const known = { ...cache, query: WIDGET_QUERY, etag: matches ? cache.etag : null };
  writeFile(run.cache, { ...known, nextCheckAt: Date.now() + LEASE_MS, lease });
  // Another run may have taken over meanwhile. Its result must not be overwritten.
  const finish = (values: WidgetCache) => {
    const holdsLease = readObject(readFile(run.cache))?.lease === lease;
    if (holdsLease) writeFile(run.cache, { ...values, lease: null });
  };
  try {
    let { etag } = known;
    const onEtag = (newEtag: string) => {
      etag = newEtag;
    };
    const conditional = { etag, cached: matches && usable, onEtag };
    const answer = await request('GET', WIDGET_QUERY, undefined, undefined, conditional);
    const { tasks, total } = answer as TaskPage;
    if (!(Array.isArray(tasks) && Number.isInteger(total))) throw refuse('列表响应不完整');
    const data = { ...(answer as TaskPage), fetchedAt: new Date().toISOString() };
    const nextCheckAt = Date.now() + WIDGET_REFRESH_MS;
    const checked = { query: WIDGET_QUERY, etag, nextCheckAt, errorStatus: null, failures: 0 };
    finish({ ...data, ...checked });
    return { data, stale: false };
  } catch (error) {
    finish({ ...known, ...planRetry(error as Refusal, cache) });
    return { data: usable, stale: true };
  }
}

/** `uncertain`: the change may have been saved. Undefined if it could not even be stored for later. */
export type HandleFailure<Answer = void> = (error: Error, uncertain?: boolean) => Answer;

/** Sends a change. After a failure, returns false and calls `onFailure`, or else tells the user. */
export async function submit(
  operation: PendingOperation,
  onFailure?: HandleFailure,
): Promise<{ task: Task } | false> {
  try {
    const result = await sendJournalled<{ task: Task }>(operation, ({ task }) => task);
    letWidgetAsk();
    return result;
  } catch (error) {
    const refusal = error as Refusal;
    if (onFailure) onFailure(refusal, refusal.uncertain);
    else await notice(explainRetry(refusal));
    return false;
  }
}

function explainRetry({ message, status, uncertain }: Refusal): string {
  if (uncertain !== false) {
    return `尚未确认保存：${message || '网络连接失败'}。\n操作已保留，下次运行可重试。`;
  }
  return status === 409 ? '事项已在其他设备修改。请重新读取后再操作。' : `未保存：${message}`;
}

function letWidgetAsk() {
  if (run.settings?.mode !== 'cloud') return;
  const cache = readObject(readFile(run.cache));
  if (cache) writeFile(run.cache, { ...cache, nextCheckAt: 0, lease: null });
}
