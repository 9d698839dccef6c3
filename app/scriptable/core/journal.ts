import { readFile, removeFile, writeFile } from './files';
import { type Method, type Refusal, request } from './request';
import { run } from './run';

/** A change for the cloud. It is sent again under the same id until its outcome is known. */
export type PendingOperation = {
  id: string;
  method?: Method;
  suffix: string;
  body: Record<string, unknown>;
  createdAt: number;
  /** The id of the board's row that shows the change. */
  key?: number | string;
};

/** With these statuses the cloud has refused a change. After any other error it may have saved it. */
const REFUSALS = [400, 401, 403, 404, 409, 413, 415, 428, 429];

/** The cloud remembers the ids of changes for this long, and so saves none twice. */
export const RETRY_MS = 7 * 24 * 3_600_000;

export const isTooOld = ({ createdAt }: PendingOperation) => Date.now() - createdAt > RETRY_MS;

/** Reads the changes whose outcome is unknown. Older scripts stored a single one, without a list. */
export function pendingOperations(): PendingOperation[] {
  return [JSON.parse(readFile(run.journal) ?? '[]')].flat();
}

function savePending(operations: PendingOperation[]) {
  if (operations.length) writeFile(run.journal, operations);
  else removeFile(run.journal);
}

export function removePending(id: string) {
  savePending(pendingOperations().filter((operation) => operation.id !== id));
}

/** Stores a change before it is sent, since the cloud may save it and the answer get lost. */
export async function sendJournalled<Answer>(
  operation: PendingOperation,
  isSaved: (answer: Partial<Answer>) => unknown,
): Promise<Answer> {
  const { id, method = 'POST', suffix, body } = operation;
  savePending([...pendingOperations().filter((pending) => pending.id !== id), operation]);
  try {
    const answer = (await request(method, suffix, body, id)) as Answer;
    if (!isSaved(answer)) throw new Error('服务器未返回保存结果');
    removePending(id);
    return answer;
  } catch (error) {
    const refusal = error as Refusal;
    const uncertain = !REFUSALS.includes(refusal.status ?? 0);
    if (!uncertain) removePending(id);
    throw Object.assign(refusal, { uncertain });
  }
}
