/** Rejects as soon as the signal fires. What `run` has begun goes on. */
export function runWithAbort<Result>(
  run: () => Result | PromiseLike<Result>,
  signal: AbortSignal,
): Promise<Result> {
  return new Promise((resolve, reject) => {
    const cancel = () => reject(new DOMException('Sync cancelled', 'AbortError'));
    if (signal.aborted) return cancel();
    signal.addEventListener('abort', cancel);
    queueMicrotask(async () => {
      try {
        if (!signal.aborted) resolve(await run());
      } catch (error) {
        reject(error);
      } finally {
        signal.removeEventListener('abort', cancel);
      }
    });
  });
}
