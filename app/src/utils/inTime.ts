/**
 * Ends a request after the time limit or when the caller cancels it, even if `ask` ignores the signal.
 */
export async function inTime<Answer>(
  ask: (signal: AbortSignal) => Promise<Answer>,
  timeoutMs: number,
  outerSignal?: AbortSignal | null,
): Promise<Answer> {
  const request = new AbortController();
  const end = (name: string) => request.abort(new DOMException('No answer', name));
  const cancel = () => end('AbortError');
  const timer = setTimeout(end, timeoutMs, 'TimeoutError');
  outerSignal?.addEventListener('abort', cancel);
  try {
    if (outerSignal?.aborted) cancel();
    request.signal.throwIfAborted();
    const ended = new Promise<never>((_, reject) => {
      request.signal.addEventListener('abort', () => reject(request.signal.reason));
    });
    return await Promise.race([ask(request.signal), ended]);
  } finally {
    clearTimeout(timer);
    outerSignal?.removeEventListener('abort', cancel);
  }
}
