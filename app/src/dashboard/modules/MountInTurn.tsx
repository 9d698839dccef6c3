import { type ReactNode, startTransition, use, useEffect, useEffectEvent, useState } from 'react';
import { whenIdle } from '../../services/whenIdle';
import type { TaskLists } from '../../tasks/taskLists';
import { ComponentSkeleton } from '../../ui/ComponentSkeleton';
import { DashboardTasks } from './DashboardTasks';
import { taskListLoaded } from './TaskListCard';

const PATIENCE_MS = 1000;

let turn = withPatience(taskListLoaded);

type MountInTurnProps = { preload?: (lists: TaskLists) => Promise<unknown>; children: ReactNode };

/** Keeps a module's frame, and mounts the module when the page is at rest: one after the other. */
export function MountInTurn({ preload, children }: MountInTurnProps) {
  const [isMounted, setMounted] = useState(false);
  // The module is none of this frame's business, and so is what it does with tasks.
  const lists = isMounted ? null : use(DashboardTasks);

  const mount = useEffectEvent(async () => {
    // A part that does not arrive is asked for again when it is shown.
    if (lists) await preload?.(lists).catch(() => {});
    // What is there already renders piece by piece, between the user's keys.
    startTransition(() => setMounted(true));
  });
  useEffect(() => {
    turn = turn.then(() => new Promise<void>(whenIdle)).then(() => withPatience(mount()));
  }, []);

  return isMounted ? children : <ComponentSkeleton />;
}

/** Whoever is still loading after a second lets the next one go ahead. */
function withPatience(loading: Promise<unknown>) {
  return Promise.race([loading, new Promise((resolve) => setTimeout(resolve, PATIENCE_MS))]);
}
