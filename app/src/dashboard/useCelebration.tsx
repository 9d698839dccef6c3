/*
 * Plays a sound and renders the celebration once a new level is reported; before that,
 * `celebration` is undefined.
 */
import { useState } from 'react';
import { afterFirstScreen } from '../services/afterFirstScreen';
import { lazyWithRetry } from '../services/lazyWithRetry';
import type { PlaySound } from '../services/useSound';
import type { NewLevel } from '../tools/levelUp/LevelUp';

const LevelUp = lazyWithRetry(() => import('../tools/levelUp/LevelUp'), 'level-up-modal', null);
afterFirstScreen().then(LevelUp.preload);

/** The sound and the celebration of a new level. `onLevelUp` is for `useLevel`. */
export function useCelebration(playSound: PlaySound) {
  const [reached, reach] = useState<NewLevel>();
  return {
    onLevelUp(level: number) {
      playSound('levelup');
      // A new object each time, so reaching the same level again still changes the state.
      reach({ level });
    },
    celebration: reached && <LevelUp reached={reached} />,
  };
}
