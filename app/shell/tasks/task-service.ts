import { createHash } from 'node:crypto';
import type { WriteModule } from '../../mcp/tavrin-write';
import type { BoardItem } from '../../src/records/card/boardItem';
import type { Task, TaskId } from '../../src/records/task/task';
import { isRecord } from '../../src/utils/isRecord';
import { flattenTasks, idEquals, taskIdentityKeys } from '../../src/utils/taskIdentity';
import type { StorageBatchWrite } from '../storage/renderer-storage-scripts';
import { createdTaskText } from './tavrin-task-text';

const ARRAY_LIMITS = { MAX_TASKS: 5000, MAX_BOARD_ITEMS: 2000, MAX_ARCHIVED_TASKS: 10_000 };

export type TaskServiceDeps = {
  /** The fallback stands only for a missing value. If the value can't be read, this throws. */
  readStorageItem: (key: string, fallback: unknown) => Promise<unknown>;
  writeStorageItem: (
    key: string,
    value: unknown,
    options: { expectedValue: unknown },
  ) => Promise<boolean>;
  /** Writes all keys, or none. */
  writeStorageBatch: (writes: readonly StorageBatchWrite[]) => Promise<unknown>;
  refreshSnapshot?: () => Promise<unknown>;
  loadWriteModule: () => Promise<WriteModule>;
  isWriteAllowed?: () => boolean;
};

type Body = Readonly<Record<string, unknown>>;
/**
 * `canWrite` is asked at the beginning and again right before the write, since the user may forbid
 * it meanwhile.
 */
type WriteOptions = { canWrite?: () => boolean };

export type TaskService = ReturnType<typeof createDesktopTaskService>;

/**
 * Writes tasks and cards for everybody outside the pages, one after the other. If a page changes
 * the same list meanwhile, the write is refused. Failures are thrown as codes.
 */
export function createDesktopTaskService({
  readStorageItem,
  writeStorageItem,
  writeStorageBatch,
  refreshSnapshot,
  loadWriteModule,
  isWriteAllowed,
}: TaskServiceDeps) {
  let last: Promise<unknown> = Promise.resolve();

  return {
    /** Adds a task. If one with the same id exists, answers that one and writes nothing. */
    createTask: (body: Body, options: WriteOptions = {}): Promise<{ task: Task }> =>
      enqueue(async () => {
        checkWrite(options);
        const { applyCreateTask } = await loadWriteModule();
        const tasks = await readList<Task>('nefo-tasks');
        const known = findRepeated(tasks, body);
        if (known) return { task: known };
        const room = ARRAY_LIMITS.MAX_TASKS - tasks.length;
        if (room < 1) throw new Error('task_limit_reached');
        const made = applyCreateTask(tasks, withOwnText(body));
        // An outline makes several tasks.
        if (made.tasks.length > ARRAY_LIMITS.MAX_TASKS) throw new Error('task_limit_reached');
        await write('nefo-tasks', made.tasks, tasks, options);
        return { task: made.task };
      }),

    /**
     * Adds several tasks in one write, and answers their ids. A task that is still open under its
     * id is not added again. If it is done or gone, a new one is added under another id.
     */
    createTasks: (bodies: readonly (Body & { id: string })[]): Promise<string[]> =>
      enqueue(async () => {
        checkWrite({});
        const { applyCreateTasks } = await loadWriteModule();
        const tasks = await readList<Task>('nefo-tasks');
        const open = listIds(flattenTasks(tasks).filter(({ done }) => done !== true));
        const used = new Set([...listIds(flattenTasks(tasks)), ...(await readFormerIds())]);
        const ids = bodies.map(({ id }) => findRequestId(id, open, used));
        const wishes = bodies.map((body, index) => ({ ...withOwnText(body), id: ids[index] }));
        const missing = wishes.filter(({ id = '' }) => !open.has(id));
        if (!missing.length) return ids;
        const made = applyCreateTasks(tasks, missing);
        if (made.tasks.length > ARRAY_LIMITS.MAX_TASKS) throw new Error('task_limit_reached');
        await write('nefo-tasks', made.tasks, tasks, {});
        return ids;
      }),

    updateTask: (
      taskId: TaskId,
      body: Body,
      options: WriteOptions & { expectedVersion?: string } = {},
    ): Promise<{ task: Task }> =>
      enqueue(async () => {
        checkWrite(options);
        const { applyUpdateTask } = await loadWriteModule();
        const tasks = await readList<Task>('nefo-tasks');
        const task = tasks.find((task) => idEquals(task?.id, taskId));
        const { expectedVersion } = options;
        if (expectedVersion && (!task || desktopEntityVersion(task) !== expectedVersion)) {
          throw new Error('storage_conflict');
        }
        const made = applyUpdateTask(tasks, taskId, body);
        await write('nefo-tasks', made.tasks, tasks, options);
        return { task: made.task };
      }),

    archiveTask: (taskId: TaskId): Promise<{ task: Task }> =>
      enqueue(async () => {
        checkWrite({});
        const { applyArchiveTask } = await loadWriteModule();
        const [tasks, archivedTasks, deletedIds] = await Promise.all([
          readList<Task>('nefo-tasks'),
          readList<Task>('nefo-archived-tasks'),
          readDeletedIds(),
        ]);
        if (archivedTasks.length >= ARRAY_LIMITS.MAX_ARCHIVED_TASKS) {
          throw new Error('archived_task_limit_reached');
        }
        const made = applyArchiveTask(tasks, archivedTasks, deletedIds, taskId);
        await writeStorageBatch([
          { key: 'nefo-tasks', expectedValue: tasks, value: made.tasks },
          { key: 'nefo-archived-tasks', expectedValue: archivedTasks, value: made.archivedTasks },
          { key: 'nefo-deleted-ids', expectedValue: deletedIds, value: made.deletedIds },
        ]);
        await refreshSnapshot?.();
        return { task: made.task };
      }),

    /** Adds a card. If one with the same id exists, answers that one and writes nothing. */
    createBoardItem: (body: Body, options: WriteOptions = {}): Promise<{ item: BoardItem }> =>
      enqueue(async () => {
        checkWrite(options);
        const { applyCreateBoardItem } = await loadWriteModule();
        const items = await readList<BoardItem>('nefo-pasteboard');
        const known = findRepeated(items, body);
        if (known) return { item: known };
        if (items.length >= ARRAY_LIMITS.MAX_BOARD_ITEMS) {
          throw new Error('board_item_limit_reached');
        }
        const made = applyCreateBoardItem(items, body);
        await write('nefo-pasteboard', made.items, items, options);
        return { item: made.item };
      }),
  };

  /** Runs an operation after all earlier ones, even if these have failed. */
  function enqueue<Answer>(operation: () => Promise<Answer>): Promise<Answer> {
    const answer = last.then(operation);
    last = answer.catch(() => {});
    return answer;
  }

  function checkWrite({ canWrite }: WriteOptions) {
    if (canWrite?.() === false || isWriteAllowed?.() === false) throw new Error('writes_disabled');
  }

  async function read(key: string, fallback: unknown): Promise<unknown> {
    try {
      return await readStorageItem(key, fallback);
    } catch (error) {
      // The error's message would quote the user's text.
      throw error instanceof SyntaxError ? new Error('storage_invalid') : error;
    }
  }

  async function readList<Item>(key: string): Promise<readonly Item[]> {
    const list = await read(key, []);
    if (!Array.isArray(list)) throw new Error('storage_invalid');
    return list;
  }

  async function readDeletedIds() {
    const map = await read('nefo-deleted-ids', {});
    if (!isRecord(map)) throw new Error('storage_invalid');
    return map as Record<string, Record<string, string>>;
  }

  /**
   * The ids of tasks that have left the list. If one of these other lists is damaged, tasks can
   * still be added.
   */
  async function readFormerIds(): Promise<string[]> {
    const readTasks = (key: string) => readList<Task>(key).catch(() => []);
    const [archived, cancelled, deleted] = await Promise.all([
      readTasks('nefo-archived-tasks'),
      readTasks('nefo-cancelled-tasks'),
      readDeletedIds().catch(() => ({})),
    ]);
    const marked = Object.values(deleted).flatMap((marks) => Object.keys(marks));
    return [...listIds(flattenTasks([...archived, ...cancelled])), ...marked];
  }

  async function write(
    key: string,
    value: unknown,
    expectedValue: unknown,
    options: WriteOptions,
  ): Promise<void> {
    checkWrite(options);
    const isWritten = await writeStorageItem(key, value, { expectedValue });
    if (!isWritten) throw new Error('storage_write_failed');
    await refreshSnapshot?.();
  }
}

/** A text that changes whenever the task or card changes. */
export const desktopEntityVersion = (entity: object): string =>
  createHash('sha256').update(JSON.stringify(entity)).digest('hex');

const withOwnText = (body: Body): Body => ({
  ...body,
  text: createdTaskText(body.text, body.dueDate),
});

const listIds = (tasks: readonly Task[]) => new Set(tasks.flatMap(taskIdentityKeys));

/** The id under which the requested task is open, or else the first variant of it that no task has had. */
function findRequestId(id: string, open: ReadonlySet<string>, used: ReadonlySet<string>): string {
  let found = id;
  for (let time = 2; used.has(found) && !open.has(found); time++) found = `${id}-again-${time}`;
  return found;
}

/** Compares ids with their type, since 42 and "42" may come from two different programs. */
const findRepeated = <Item extends { id: TaskId }>(items: readonly Item[], body: Body) =>
  body.id === undefined ? undefined : items.find((item) => item?.id === body.id);
