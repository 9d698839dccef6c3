export type JsonRequest = {
  timeoutMs?: number;
  signal?: AbortSignal | null;
  fetchImpl?: typeof fetch;
  /** For what the user wants to know anew. */
  cache?: RequestCache;
};

/** An answer that is not OK fails with its code in `status` and its text in `body`, one that takes too long with a `TimeoutError`. */
export async function getJsonWithTimeout(
  address: string,
  { timeoutMs = 2200, signal, fetchImpl = fetch, cache }: JsonRequest = {},
): Promise<unknown> {
  if (signal?.aborted) throw new DOMException('Cancelled', 'AbortError');
  const request = new AbortController();
  const abort = () => request.abort();
  const timer = setTimeout(abort, timeoutMs);
  signal?.addEventListener('abort', abort);
  try {
    const answer = await fetchImpl(address, { signal: request.signal, cache });
    if (answer.ok) return await answer.json();
    const { status } = answer;
    throw Object.assign(new Error(`Answered ${status}`), { status, body: await answer.text() });
  } catch (error) {
    const isLate = request.signal.aborted && !signal?.aborted;
    throw isLate ? new DOMException('No answer in time', 'TimeoutError') : error;
  } finally {
    clearTimeout(timer);
    signal?.removeEventListener('abort', abort);
  }
}
