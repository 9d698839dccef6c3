/*
 * Derives the level, the progress in it and some archive figures from the task lists, and stores
 * none of them. When the raw units or the level change, an effect compares them with the previous
 * pair, kept in a ref, and may report the new level. The raw units are computed without the
 * multiplier, so a change of tasks can be told from a change of difficulty.
 */
import { useEffect, useEffectEvent, useMemo, useRef } from 'react';
import {
  levelForXp,
  rawXpUnits,
  shouldCelebrateLevelUp,
  totalXp,
  xpForLevel,
  xpProgressInLevel,
} from '../records/experience';
import type { Task } from '../records/task/task';
import type { TaskLists } from '../tasks/taskLists';

const DAY_MS = 86_400_000;

type LevelOptions = Pick<TaskLists, 'tasks' | 'archivedTasks'> & {
  xpMultiplier: number;
  onLevelUp?: (level: number) => void;
};

/** The user's level, computed from completed tasks. */
export function useLevel({ tasks, archivedTasks, xpMultiplier, onLevelUp }: LevelOptions) {
  const rawUnits = useMemo(() => rawXpUnits(tasks, archivedTasks), [tasks, archivedTasks]);
  const archive = useMemo(() => summarizeArchive(archivedTasks), [archivedTasks]);
  const xp = useMemo(
    () => totalXp(tasks, archivedTasks, xpMultiplier),
    [tasks, archivedTasks, xpMultiplier],
  );
  const level = levelForXp(xp);

  const known = useRef<{ rawUnits: number; level: number }>(null);
  const compare = useEffectEvent(() => {
    // On the first run the values are compared with themselves, so loading the tasks is no change.
    const last = known.current ?? { rawUnits, level };
    known.current = { rawUnits, level };
    const change = {
      previousRawXpUnits: last.rawUnits,
      nextRawXpUnits: rawUnits,
      previousLevel: last.level,
      nextLevel: level,
    };
    if (shouldCelebrateLevelUp(change)) onLevelUp?.(level);
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: each change is compared once.
  useEffect(() => compare(), [rawUnits, level]);

  return { level, xpIntoLevel: xpProgressInLevel(xp), levelCost: xpForLevel(level), ...archive };
}

export type Level = ReturnType<typeof useLevel>;

function summarizeArchive(archivedTasks: readonly Task[]) {
  const now = Date.now();
  let first = now;
  for (const { archivedAt } of archivedTasks) {
    // A missing date parses to NaN, which is never smaller, so such a task doesn't affect the
    // first day.
    const at = Date.parse(archivedAt ?? '');
    if (at < first) first = at;
  }
  // If the earliest task was archived 30 hours ago, that is floor(1.25) + 1 = 2 days. An empty
  // archive gives 1.
  return {
    daysActive: Math.floor((now - first) / DAY_MS) + 1,
    archivedCount: archivedTasks.length,
    likedCount: archivedTasks.filter(({ liked }) => liked).length,
  };
}
