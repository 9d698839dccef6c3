import type { Stop } from './desktopRuntime';

/** Whatever settles first gives the answer, and nothing is listened to any longer. */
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
