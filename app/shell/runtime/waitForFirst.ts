import type { Stop } from './desktopRuntime';

/** Starts to listen, waits for the first answer, and stops listening. */
export async function waitForFirst<Answer>(
  listen: (settle: (answer: Answer) => void) => Stop[],
): Promise<Answer> {
  let stops: Stop[] = [];
  const answer = await new Promise<Answer>((settle) => {
    stops = listen(settle);
  });
  for (const stop of stops) stop();
  return answer;
}
