import { type ReactNode, startTransition, use, useEffect, useEffectEvent, useState } from 'react';
import { whenIdle } from '../../services/whenIdle';
import type { TaskLists } from '../../tasks/taskLists';
import { ComponentSkeleton } from '../../ui/ComponentSkeleton';
import { DashboardTasks } from './DashboardTasks';
import { taskListLoaded } from './TaskListCard';

const PATIENCE_MS = 1000;

let turn = withPatience(taskListLoaded);

type MountInTurnProps = { preload?: (lists: TaskLists) => Promise<unknown>; children: ReactNode };

/** Shows a placeholder until the page is idle, and then renders the module. One module at a time. */
export function MountInTurn({ preload, children }: MountInTurnProps) {
  const [isMounted, setMounted] = useState(false);
  // Once the module is rendered, this component ignores changes of the tasks.
  const lists = isMounted ? null : use(DashboardTasks);

  const mount = useEffectEvent(async () => {
    // If this fails, the module loads its missing part when that is shown.
    if (lists) await preload?.(lists).catch(() => {});
    // A transition renders in small pieces, so that the user can go on typing.
    startTransition(() => setMounted(true));
  });
  useEffect(() => {
    turn = turn.then(() => new Promise<void>(whenIdle)).then(() => withPatience(mount()));
  }, []);

  return isMounted ? children : <ComponentSkeleton />;
}

/** Waits for at most a second, so that a slow module does not hold up the next one. */
function withPatience(loading: Promise<unknown>) {
  return Promise.race([loading, new Promise((resolve) => setTimeout(resolve, PATIENCE_MS))]);
}
