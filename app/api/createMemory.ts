import { CALLER_SHARE } from './createLimit';

/** Remembers answers for a while. Callers that ask the same at once share one request. */
export function createMemory<Answer extends { body: string }>({
  maxLength = 20_000_000,
  maxAgeMs = 3_600_000,
  maxUnderway = 100,
} = {}) {
  const known = new Map<string, { answer: Answer; at: number }>();
  const underway = new Map<string, { request: Promise<Answer>; caller: string | null }>();
  let length = 0;

  return async (
    key: string,
    ask: () => Promise<Answer>,
    isForced: boolean,
    caller: string | null,
  ): Promise<Answer> => {
    const found = known.get(key);
    if (found && !isForced && Date.now() - found.at < maxAgeMs) return found.answer;
    const same = underway.get(key);
    if (same) return same.request;
    const own = [...underway.values()].filter((one) => caller && one.caller === caller);
    if (underway.size >= maxUnderway || own.length >= maxUnderway * CALLER_SHARE) {
      throw new Error('rate_limit');
    }
    const request = ask().finally(() => underway.delete(key));
    underway.set(key, { request, caller });
    keep(key, await request);
    return request;
  };

  function keep(key: string, answer: Answer) {
    forget(key);
    known.set(key, { answer, at: Date.now() });
    length += answer.body.length;
    for (const oldest of known.keys()) {
      if (length <= maxLength) break;
      forget(oldest);
    }
  }

  function forget(key: string) {
    length -= known.get(key)?.answer.body.length ?? 0;
    known.delete(key);
  }
}
