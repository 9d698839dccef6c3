import type { Task } from '../../../src/records/task/task';
import { BOARD_KEY } from '../../../src/utils/boardSync';
import { parseStoredDate } from '../../../src/utils/dateUtils';
import { CHANGES, type Started } from './changes';
import type { Database } from './database';
import type { Input } from './readInput';
import { refuse } from './refusal';

const MAX_ATTEMPTS = 30;
const LONGEST_WAIT_MS = 100;

/** Makes a change. If a device writes at the same time, starts again from what is stored then. */
export async function write(database: Database, tool: string, input: Input): Promise<object> {
  const { list, change } = CHANGES[tool] ?? refuse(404, 'unknown_tool');
  const { requestId, expectedUpdatedAt, ...rest } = input;
  const request = { tool, ...rest, expectedUpdatedAt };
  for (let attempt = 0; attempt < MAX_ATTEMPTS; attempt++) {
    // Without a random pause, requests that have met once would meet again.
    if (attempt) await wait(Math.random() * LONGEST_WAIT_MS);
    const { answer: started } = await database.read<Started>('begin_write', {
      requestId,
      request,
      list,
      id: input.id,
      isPaid: attempt > 0,
    });
    const { version, known, found } = started;
    if (known) return known.answer ?? refuse(409, 'idempotency_key_reused');
    if (input.id !== undefined && !found) refuse(404, 'not_found');
    if (expectedUpdatedAt !== undefined) checkVersion(found?.record, expectedUpdatedAt, list);

    const changed = change(started, rest, findTime(found?.record));
    if (await database.finishWrite(version, { ...changed, requestId, request })) {
      return changed.answer;
    }
  }
  return refuse(503, 'too_many_changes', { retryAfter: 1 });
}

const wait = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));

/**
 * The time of the change. If the record was changed in this very millisecond, it gets the next one,
 * since times distinguish versions.
 */
function findTime(record: unknown): number {
  const now = Date.now();
  const { updatedAt } = (record ?? {}) as Task;
  return parseStoredDate(updatedAt)?.getTime() === now ? now + 1 : now;
}

function checkVersion(record: unknown, expected: unknown, list: string) {
  const { updatedAt = null } = record as Task;
  if (updatedAt !== expected) {
    refuse(
      409,
      'version_conflict',
      list === BOARD_KEY ? {} : { task: { ...(record as Task), _edits: undefined } },
    );
  }
}
