/*
 * Keeps tasks in one JSON file on the phone and answers the same kind of requests as the cloud.
 * Each call reads the whole store; a GET is answered from it directly, while a change first looks
 * for an earlier answer under its request id. A new change edits the store in memory, and the
 * store is then written once together with the answer. An error thrown before that write leaves
 * the file as it was. Each edit must name the version it was based on, which is the task's
 * `updatedAt`.
 */
import { isRecord } from '../../src/utils/isRecord';
import { idEquals } from '../../src/utils/taskIdentity';
import { readFile, writeFile } from '../core/files';
import { RETRY_MS } from '../core/journal';
import { readObject } from '../core/readObject';
import { type Method, refuse } from '../core/request';
import type { Phone } from '../phone';
import { answerRead, readId } from './answerRead';
import { getSubtasks, type Subtask, type Task } from './task';

declare const UUID: Phone['UUID'];

const FILE = 'braindump-local-data.json';

type Stamps = {
  createdAt: string;
  updatedAt: string;
  completedAt?: string | null;
  cancelledAt?: string;
};
type LocalSubtask = Subtask & Stamps;
type LocalTask = Task & Stamps & { order: number; subtasks: LocalSubtask[] };

type Answer = { task: Task };

type LocalTaskStore = {
  tasks: LocalTask[];
  cancelled: LocalTask[];
  /** The answer to each change by request id, so that a repeated request changes nothing. */
  requests: Record<string, { signature: string; result: Answer; createdAt: number }>;
};

type Change = {
  id?: number | string;
  text?: unknown;
  done?: unknown;
  dueDate?: string | null;
  deleted?: boolean;
};
export type TaskInput = Change & {
  partition?: string;
  liked?: boolean;
  subtasks?: Change[];
  expectedUpdatedAt?: unknown;
};

/** Answers requests as the cloud does, from one file. A change and its answer are stored in one write. */
export function localRequest(method: Method, suffix: string, body?: unknown, requestId?: string) {
  const store = readStore();
  if (method === 'GET') return answerRead(store.tasks, suffix);

  if (!requestId) throw refuse('缺少请求编号', 400);
  // The signature ties a request id to its content: the same id with another body is refused,
  // while an exact repeat gets the stored answer. This comes before the version check, which a
  // repeat would fail because its own first run changed `updatedAt`.
  const signature = JSON.stringify({ method, suffix, body });
  // Looking at own keys only keeps an id such as "toString" from matching something inherited by
  // the object.
  const receipt = Object.hasOwn(store.requests, requestId) && store.requests[requestId];
  if (receipt && receipt.signature !== signature) throw refuse('请求编号冲突', 409);
  if (receipt) return receipt.result;

  const input = (body ?? {}) as TaskInput;
  const id = readId(suffix);
  let result: Answer;
  if (method === 'POST' && !suffix) result = { task: createTask(store, input) };
  else if (method === 'PATCH' && id) result = { task: changeTask(store, id, input) };
  else throw refuse('不支持的操作', 400);

  const now = Date.now();
  // Answers older than the retry period are dropped with each new change, so the file does not
  // collect them forever.
  const known = Object.entries(store.requests).filter(
    ([, { createdAt }]) => now - createdAt <= RETRY_MS,
  );
  const requests = {
    ...Object.fromEntries(known),
    [requestId]: { signature, result, createdAt: now },
  };
  writeFile(FILE, { ...store, requests });
  return result;
}

function readStore(): LocalTaskStore {
  const text = readFile(FILE);
  // A file that does not exist yet means an empty store, unlike one that exists but can't be read.
  if (text === null) return { tasks: [], cancelled: [], requests: {} };
  const store = readObject(text) as LocalTaskStore | null;
  const { tasks, cancelled, requests } = store ?? {};
  if (store && Array.isArray(tasks) && Array.isArray(cancelled) && isRecord(requests)) return store;
  // The damaged file is kept, since its tasks may still be rescued by hand.
  throw refuse('本地数据无法读取，请保留文件后检查');
}

function createTask(store: LocalTaskStore, input: TaskInput): Task {
  const now = new Date().toISOString();
  const { partition, subtasks = [] } = input;
  const orders = store.tasks.map(({ order }) => Number(order) || 0);
  // The new task goes before all others: orders 3 and -2 give -3, and an empty store gives -1.
  // Orders that aren't numbers count as 0.
  const task: LocalTask = {
    ...createEntry(input, now, MAX_TEXT),
    subtasks: subtasks.map(({ text }) => createEntry({ text }, now, MAX_SUBTASK_TEXT)),
    order: orders.reduce((least, order) => Math.min(least, order), 0) - 1,
    ...(partition && { partition }),
  };
  store.tasks.unshift(task);
  return task;
}

const MAX_TEXT = 5000;
const MAX_SUBTASK_TEXT = 1000;
const MAX_SUBTASKS = 30;

function createEntry({ text, dueDate = null }: Change, now: string, maxLength: number) {
  return {
    id: UUID.string(),
    text: readText(text, maxLength),
    done: false,
    dueDate,
    createdAt: now,
    updatedAt: now,
  };
}

export function readText(value: unknown, maxLength = MAX_TEXT): string {
  const text = typeof value === 'string' ? value.trim() : '';
  if (!text || text.length > maxLength) throw refuse('事项内容为空或过长', 400);
  return text;
}

function changeTask(store: LocalTaskStore, id: string, input: TaskInput): Task {
  const place = store.tasks.findIndex((task) => idEquals(task.id, id));
  const stored = store.tasks[place];
  if (!stored) throw refuse('事项不存在', 404);
  // A missing version and null count as the same, so a task stored without a time can still be
  // changed.
  if ((input.expectedUpdatedAt ?? null) !== (stored.updatedAt ?? null)) {
    throw refuse('事项已更新', 409);
  }
  // Versions are told apart by this time, so two changes in one millisecond need different ones.
  const now = new Date(Math.max(Date.now(), (Date.parse(stored.updatedAt) || 0) + 1)).toISOString();
  // The sub-task changes are applied in turn, each to the list left by the one before. If one is
  // refused, the error ends the request before anything is written.
  const task: LocalTask = {
    ...changeEntry(stored, input, now, MAX_TEXT),
    ...(input.liked !== undefined && { liked: input.liked }),
    subtasks: (input.subtasks ?? []).reduce(
      (subtasks, change) => changeSubtasks(subtasks, change, now),
      getSubtasks(stored) as LocalSubtask[],
    ),
  };
  if (!input.deleted) {
    store.tasks[place] = task;
    return task;
  }
  store.tasks.splice(place, 1);
  // The cancelled copy gets an id of its own, while the answer keeps the old id, by which the
  // caller knows the task.
  store.cancelled.unshift({ ...task, id: UUID.string(), cancelledAt: now });
  return { ...task, deleted: true };
}

function changeSubtasks(subtasks: LocalSubtask[], change: Change, now: string): LocalSubtask[] {
  const { id, deleted } = change;
  // A change without an id adds a sub-task; one with an id edits or removes the sub-task it names.
  if (id === undefined) {
    if (subtasks.length >= MAX_SUBTASKS) throw refuse('子任务最多 30 项', 400);
    return [...subtasks, createEntry(change, now, MAX_SUBTASK_TEXT)];
  }
  const stored = subtasks.find((subtask) => idEquals(subtask.id, id));
  if (!stored) throw refuse('子任务不存在', 404);
  if (deleted) return subtasks.filter((subtask) => subtask !== stored);
  const changed = changeEntry(stored, change, now, MAX_SUBTASK_TEXT);
  return subtasks.map((subtask) => (subtask === stored ? changed : subtask));
}

function changeEntry<Entry extends LocalSubtask>(
  entry: Entry,
  { text, dueDate, done }: Change,
  now: string,
  maxLength: number,
): Entry {
  // Fields left undefined keep their value, while a `dueDate` of null clears the date. Marking a
  // finished entry as done again keeps its first completion time, and reopening it clears that
  // time.
  return {
    ...entry,
    ...(text !== undefined && { text: readText(text, maxLength) }),
    ...(dueDate !== undefined && { dueDate }),
    ...(done !== undefined && { done, completedAt: done ? (entry.completedAt ?? now) : null }),
    updatedAt: now,
  };
}
