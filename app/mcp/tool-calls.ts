import { createHash, randomUUID } from 'node:crypto';
import { parseTaskLine } from '../src/records/task/captureParser';
import { readTasks } from '../src/records/task/readTask';
import type { TaskId } from '../src/records/task/task';
import type { Send } from './bridge-client';
import { getTodayContext, listBoardItems, listTasks, type Snapshot, search } from './tavrin-query';

/** The arguments fit the tool's schema: `create-server.ts` has checked them. */
type ToolCall = (given: never) => Promise<object>;

type Write = { requestId?: string; [field: string]: unknown };
type Change = Write & { id: TaskId };

/**
 * What each tool does. Tools that read look into the last snapshot, those that write ask the
 * desktop application.
 */
export function createToolCalls(
  readSnapshot: () => Promise<Snapshot>,
  send: Send,
): ReadonlyMap<string, ToolCall> {
  const calls = {
    get_snapshot: async () => ({ snapshot: await readSnapshot() }),
    list_tasks: async (filter: Parameters<typeof listTasks>[1]) =>
      listTasks(await readSnapshot(), filter),
    search: async (query: Parameters<typeof search>[1]) => search(await readSnapshot(), query),
    list_board_items: async (filter: Parameters<typeof listBoardItems>[1]) =>
      listBoardItems(await readSnapshot(), filter),
    get_today_context: async () => getTodayContext(await readSnapshot()),

    create_task: (given: Write) => send('POST', '/tasks', withDate(withId(given))),
    async import_tasks(given: Write) {
      const body = withId(given);
      const { task } = await send('POST', '/tasks', body);
      // The answer holds only the first task, but the new snapshot has all of them.
      const { data } = await readSnapshot();
      const tasks = readTasks(data['nefo-tasks']).filter(({ id }) =>
        `${id}-`.startsWith(`${body.id}-`),
      );
      return { tasks: tasks.length ? tasks : [task] };
    },
    update_task: ({ id, requestId: _sent, ...change }: Change) => send('PATCH', toPath(id), change),
    complete_task: ({ id, expectedUpdatedAt }: Change) =>
      send('PATCH', toPath(id), { done: true, expectedUpdatedAt }),
    archive_task: ({ id }: Change) => send('POST', `${toPath(id)}/archive`),
    create_board_item: (given: Write) => send('POST', '/board-items', withId(given)),
  };
  return new Map(Object.entries(calls));
}

/** The same text for the same request, whatever the order of its fields. */
export const getFingerprint = (request: object): string =>
  createHash('sha256')
    .update(JSON.stringify(Object.entries(request).sort()))
    .digest('hex');

const toPath = (id: TaskId) => `/tasks/${encodeURIComponent(id)}`;

/**
 * Derives the new record's id from the request, so that a request that is sent again finds the
 * record that it has already made.
 */
function withId({ requestId, ...fields }: Write) {
  const name = requestId ? getFingerprint({ requestId, ...fields }) : randomUUID();
  return { ...fields, id: `mcp-${name}` };
}

/** Reads the date in the task's text as the task list does, unless the request has a date of its own. */
function withDate(task: ReturnType<typeof withId> & { text?: unknown; dueDate?: unknown }) {
  if (task.dueDate !== undefined) return task;
  const { text, date } = parseTaskLine(String(task.text));
  return text ? { ...task, text, dueDate: date } : task;
}
