/** Thrown if a request can't be served. Its fields are what the client gets. */
export type Refusal = { status: number; error: string; retryAfter?: number; task?: unknown };

export function refuse(status: number, error: string, more: Partial<Refusal> = {}): never {
  throw { ...more, status, error } satisfies Refusal;
}

/**
 * The rules over records throw errors with a code as their message. Any other error is a fault of
 * this service.
 */
export function toRefusal(thrown: unknown): Refusal {
  if (!(thrown instanceof Error)) return thrown as Refusal;
  const status = STATUS[thrown.message] ?? (/^[a-z]+(_[a-z]+)+$/.test(thrown.message) ? 400 : 503);
  if (status !== 503) return { status, error: thrown.message };
  console.error(thrown);
  return { status, error: 'service_unavailable' };
}

const STATUS: Record<string, number> = {
  subtask_not_found: 404,
  task_not_complete: 409,
  version_conflict: 409,
};
