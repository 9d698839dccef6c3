import { inTime } from '../../utils/inTime';

export type TimedRequest = Pick<RequestInit, 'cache' | 'headers'> & {
  timeoutMs?: number;
  signal?: AbortSignal | null;
  fetchImpl?: typeof fetch;
};

/**
 * Fetches JSON. Throws an error with the code in `status` if the answer is not OK, and a `TimeoutError`
 * if it takes too long.
 */
export async function getJsonWithTimeout(
  address: string,
  request?: TimedRequest,
): Promise<unknown> {
  return JSON.parse(await getTextWithTimeout(address, request));
}

export async function getTextWithTimeout(
  address: string,
  { timeoutMs = 2200, signal, ...request }: TimedRequest = {},
): Promise<string> {
  const answer = await fetchWithTimeout(address, timeoutMs, signal, request);
  const { ok, status } = answer;
  const body = await answer.text();
  if (ok) return body;
  throw Object.assign(new Error(`Answered ${status}`), { status, body });
}

export function fetchWithTimeout(
  address: string,
  timeoutMs = 8000,
  outerSignal: AbortSignal | null = null,
  { fetchImpl = fetch, ...options }: Pick<TimedRequest, 'cache' | 'headers' | 'fetchImpl'> = {},
): Promise<Response> {
  const ask = async (signal: AbortSignal) => {
    const answer = await fetchImpl(address, { ...options, signal });
    // An answer may begin at once and never end, so the time limit covers all of it.
    await answer.clone().arrayBuffer();
    return answer;
  };
  return inTime(ask, timeoutMs, outerSignal);
}
