export type TimedRequest = Pick<RequestInit, 'cache' | 'headers'> & {
  timeoutMs?: number;
  signal?: AbortSignal | null;
  fetchImpl?: typeof fetch;
};

export async function getJsonWithTimeout(
  address: string,
  request?: TimedRequest,
): Promise<unknown> {
  return JSON.parse(await getTextWithTimeout(address, request));
}

/**
 * An answer that is not OK fails with its code in `status` and its text in `body`, one that takes too
 * long with a `TimeoutError`.
 */
export async function getTextWithTimeout(
  address: string,
  { timeoutMs = 2200, signal, fetchImpl = fetch, ...options }: TimedRequest = {},
): Promise<string> {
  if (signal?.aborted) throw new DOMException('Cancelled', 'AbortError');
  const request = new AbortController();
  const abort = () => request.abort();
  const timer = setTimeout(abort, timeoutMs);
  signal?.addEventListener('abort', abort);
  try {
    const answer = await fetchImpl(address, { ...options, signal: request.signal });
    const { status } = answer;
    const body = await answer.text();
    if (answer.ok) return body;
    throw Object.assign(new Error(`Answered ${status}`), { status, body });
  } catch (error) {
    const isLate = request.signal.aborted && !signal?.aborted;
    throw isLate ? new DOMException('No answer in time', 'TimeoutError') : error;
  } finally {
    clearTimeout(timer);
    signal?.removeEventListener('abort', abort);
  }
}
