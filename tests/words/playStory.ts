import { setTimeout as wait } from 'node:timers/promises';
import type { Browser } from 'playwright';
import { openProfile } from '../profile';
import { type PickOne, pickFrom } from '../sync/pickFrom';
import { BOARD_STEPS, HASTY_STEPS, type Step, WINDOW_STEPS, WRITING_STEPS } from './boardSteps';
import { createStory } from './createStory';
import { TASK_STEPS, TASK_WRITING_STEPS } from './taskSteps';
import { closeWindow, freeStorage, keepApart, openWindow, PATHS, type User } from './user';

/** Writing comes up more often than the rest. */
const STEPS = [
  ...Array(5).fill(WRITING_STEPS),
  ...Array(4).fill(TASK_WRITING_STEPS),
  ...Array(3).fill(TASK_STEPS),
  ...Array(3).fill(BOARD_STEPS),
  ...Array(3).fill(HASTY_STEPS),
  WINDOW_STEPS,
] as Record<string, Step>[];
const STEPS_PER_WINDOW = 20;
/** If two windows have written at once, one of them puts back what is missing, unless both close before. */
const REST_MS = 2000;
const PHONE = { viewport: { width: 390, height: 800 }, isMobile: true, hasTouch: true };

/** Lets two windows of one profile change the same records at once, and tells which words are lost. */
export async function playStory(browser: Browser, origin: string, seed: number) {
  const isPhone = seed % 5 === 0;
  const isInTurns = seed % 2 === 1;
  // On one page, both users soon change the same records.
  const paths = isInTurns ? [PATHS[seed % PATHS.length] ?? ''] : PATHS;
  const profile = await openProfile(browser, origin, {
    // With two columns, a card's form can cover all cards.
    records: { ...START, 'nefo-pasteboard-columns-main': (seed % 3) + 1 },
    reducedMotion: 'reduce',
    permissions: ['clipboard-read', 'clipboard-write'],
    ...(isPhone && PHONE),
  });
  try {
    const story = await createStory(profile, isPhone, paths);
    const { users } = story;
    for (const [index, name] of ['a', 'b'].entries()) {
      const pick = pickFrom(seed * 2 + index);
      const page = await openWindow(story, name, pick(paths));
      users.push({ name, story, page, step: '', pick, changed: new Set() });
    }
    if (isInTurns) await playInTurns(users, pickFrom(seed));
    else await Promise.all(users.map(play));
    for (const { page } of users) await freeStorage(page);
    await users[0]?.page.waitForTimeout(REST_MS);
    for (const user of users) await closeWindow(user);
    await openWindow(story, 'c');
    const lost = await story.findMissing();
    return { words: story.words.size, lost: lost.map(story.tellWay), steps: story.steps };
  } finally {
    await waitFor(profile.close()).catch(() => {});
  }
}

async function play(user: User) {
  for (let count = 0; count < STEPS_PER_WINDOW; ) if (await takeStep(user)) count++;
}

/** In turns, each window knows what the other one has done. */
async function playInTurns(users: User[], pick: PickOne) {
  for (let count = 0; count < STEPS_PER_WINDOW * users.length; ) {
    const user = pick(users);
    if (user && (await takeStep(user))) count++;
  }
}

/** Answers false if it was not possible. */
async function takeStep(user: User): Promise<boolean> {
  const { story, pick, name } = user;
  const [what, act] = pick(Object.entries(pick(STEPS) ?? {})) ?? [];
  await keepApart(user);
  user.field = undefined;
  user.step = `${story.now()} s, ${name}: ${what}`;
  let end = '';
  const isPossible = await waitFor(act?.(user)).catch((error: Error) => {
    // Another window may have taken away what the user was about to press.
    end = ` in vain: ${error.message.split('\n', 3).join(' ')}`;
  });
  if (isPossible === false) return false;
  story.steps.push(`${user.step}, until ${story.now()} s${end}`);
  return true;
}

/** If the other user reloads all windows while this one presses a key, the browser may never answer. */
const waitFor = (act?: Promise<unknown>) =>
  Promise.race([
    act,
    wait(60_000, null, { ref: false }).then(() => {
      throw new Error('The browser does not answer');
    }),
  ]);

const createdAt = '2026-09-17T08:00:00.000Z';
const START = {
  'nefo-tasks': [4, 5].map((id) => ({
    id,
    text: `Task ${id}`,
    partition: 'all',
    createdAt,
    subtasks: id === 4 ? [{ id: 6, text: 'Step' }] : undefined,
  })),
  'nefo-pasteboard-tabs': ['Home'],
  'nefo-pasteboard': [1, 2, 3].map((id) => ({
    id,
    type: 'text',
    content: id === 2 ? 'See [Card 1](tavrin://board/1)' : `Card ${id}`,
    createdAt,
    thoughts: id === 1 ? [{ id: 't', content: 'Thought', createdAt }] : undefined,
  })),
};
