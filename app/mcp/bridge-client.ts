import { readFile } from 'node:fs/promises';
import { isRecord } from '../src/utils/isRecord';

export type Send = (
  method: string,
  path: string,
  body?: object,
) => Promise<Record<string, unknown>>;

/**
 * How long a request may take. The application handles writes one after the other, and makes a new
 * copy of the data after each.
 */
const LONGEST_ANSWER_MS = 60_000;

/**
 * Sends requests to the running desktop application, which writes its address and a token into the
 * config file. When it refuses a request, the refusal's code is thrown.
 */
export function createBridgeClient(configFile: string): Send {
  return async (...request) => {
    try {
      return await send(...request);
    } catch (error) {
      // The user changed the same list at that moment, so nothing was written, and the request may
      // be sent again.
      if ((error as Error).message !== 'storage_conflict') throw error;
      return send(...request);
    }
  };

  async function send(...[method, path, body = {}]: Parameters<Send>) {
    const response = await ask(configFile, method, path, body);
    const answer: unknown = await response.json().catch(() => null);
    // The application was killed, and another program answers at its port now.
    if (!isRecord(answer)) throw new Error('desktop_app_not_running');
    if (!response.ok) throw new Error(String(answer.error ?? 'bridge_request_failed'));
    return answer;
  }
}

async function ask(configFile: string, method: string, path: string, body: object) {
  try {
    const { url, token } = JSON.parse(await readFile(configFile, 'utf8'));
    return await fetch(`${url}${path}`, {
      method,
      headers: { Authorization: `Bearer ${token}`, 'Content-Type': 'application/json' },
      body: JSON.stringify(body),
      signal: AbortSignal.timeout(LONGEST_ANSWER_MS),
    });
  } catch (error) {
    const isLate = (error as Error).name === 'TimeoutError';
    throw new Error(isLate ? 'desktop_app_timeout' : 'desktop_app_not_running');
  }
}
