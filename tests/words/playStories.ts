import { availableParallelism } from 'node:os';
import type { Browser } from 'playwright';
import { playStory } from './playStory';

/** Each story has two windows, and a window needs most of a core while somebody types into it. */
const STORIES_AT_ONCE = Math.ceil(availableParallelism() / 2);

/** Plays a story for each seed, and answers whether no word was lost. */
export async function playStories(browser: Browser, origin: string, first: number, count: number) {
  const seeds = Array.from({ length: count }, (_, index) => first + index);
  const began = performance.now();
  let words = 0;
  let faulty = 0;
  await Promise.all(
    Array.from({ length: STORIES_AT_ONCE }, async () => {
      for (let seed = seeds.shift(); seed !== undefined; seed = seeds.shift()) {
        const story = await playStory(browser, origin, seed).catch((error) => {
          return {
            words: 0,
            steps: [],
            lost: [`The story broke off: ${String(error).split('\n', 1)}`],
          };
        });
        words += story.words;
        if (!story.lost.length) continue;
        faulty++;
        console.log(`Seed ${seed}:\n${[...story.steps, ...story.lost].join('\n')}\n`);
      }
    }),
  );
  const minutes = ((performance.now() - began) / 60_000).toFixed(1);
  console.log(`${words} words in ${count} stories and ${minutes} minutes, seeds from ${first}`);
  console.log(`${faulty || 'No'} stories have lost a word`);
  return !faulty;
}
