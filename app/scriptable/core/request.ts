import type { Phone } from '../phone';
import { run, type ScriptableSettings } from './run';

declare const Request: Phone['Request'];
declare const config: Phone['config'];

export type Method = 'GET' | 'POST' | 'PATCH';

/** An error with the status of the cloud's answer. Lists on the phone use the same statuses. */
export type Refusal = Error & { status?: number; retryAfter?: number; uncertain?: boolean };

/** Lets the cloud answer "not modified" in place of the whole list that is stored already. */
type Conditional = { etag?: unknown; cached?: unknown; onEtag?: (etag: string) => void };

type Store = (method: Method, suffix: string, body?: unknown, requestId?: string) => unknown;

/** Lists on the phone, which answer requests in place of the cloud. */
export const stores: Partial<Record<ScriptableSettings['mode'], Store>> = {};

const READ_SECONDS = 8;
const WRITE_SECONDS = 15;

export async function request(
  method: Method,
  suffix: string,
  body?: unknown,
  requestId?: string,
  { etag, cached, onEtag }: Conditional = {},
): Promise<unknown> {
  const { mode = 'cloud', url, token } = run.settings ?? {};
  const store = stores[mode];
  if (store) return store(method, suffix, body, requestId);

  // Assigned as a whole: `call.headers` returns a copy, so a header added to it would be lost.
  const headers = {
    Authorization: `Bearer ${token}`,
    ...(method === 'GET' && etag && cached ? { 'If-None-Match': String(etag) } : {}),
    ...(body ? { 'Content-Type': 'application/json', 'Idempotency-Key': String(requestId) } : {}),
  };
  const send = async () => {
    const call = new Request(`${url}${suffix}`);
    call.method = method;
    call.timeoutInterval = method === 'GET' ? READ_SECONDS : WRITE_SECONDS;
    call.headers = headers;
    if (body) call.body = JSON.stringify(body);
    const text = await call.loadString();
    return { text, status: call.response?.statusCode, headers: call.response?.headers ?? {} };
  };
  const answer = await send().catch((error) => {
    if (method !== 'GET' || config.runsInWidget) throw error;
    return send().catch(() => {
      throw new Error('连接超时或网络不可用。访问密钥已保存在本机，请稍后重试，无需重新填写。');
    });
  });

  if (answer.status === 304 && cached) return cached;
  try {
    const data = parseResponse(answer.text, answer.status);
    const newEtag = findHeader(answer.headers, 'etag');
    if (newEtag) onEtag?.(newEtag);
    return data;
  } catch (error) {
    const retryAfter = readSeconds(findHeader(answer.headers, 'retry-after'));
    throw Object.assign(error as Refusal, retryAfter !== null && { retryAfter });
  }
}

function parseResponse(raw: string, status?: number): unknown {
  let data: { error?: unknown } | null = null;
  try {
    data = JSON.parse(raw);
  } catch {
    // No JSON, for instance an error page of a proxy.
  }
  if (status && status >= 200 && status < 300 && data !== null) return data;
  const code = status ? `HTTP ${status}${data === null ? '（响应不是 JSON）' : ''}` : NO_STATUS;
  throw refuse(data?.error ? String(data.error) : code, status);
}

const NO_STATUS = '未收到服务器响应';

export function refuse(message: string, status?: number): Refusal {
  return Object.assign(new Error(message), { status });
}

function findHeader(headers: Record<string, string>, name: string): string | undefined {
  return Object.entries(headers).find(([header]) => header.toLowerCase() === name)?.[1];
}

/** The header holds a number of seconds, or the date until which to wait. */
function readSeconds(text = ''): number | null {
  const value = text.trim();
  const seconds = /^\d+$/.test(value) ? Number(value) : (Date.parse(value) - Date.now()) / 1000;
  return Number.isFinite(seconds) ? Math.max(0, seconds) : null;
}
