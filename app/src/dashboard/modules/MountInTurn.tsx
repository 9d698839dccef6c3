import { type ReactNode, startTransition, useEffect, useState } from 'react';
import { whenIdle } from '../../services/whenIdle';
import { ComponentSkeleton } from '../../ui/ComponentSkeleton';
import { taskListLoaded } from './TaskListCard';

let turn = taskListLoaded;

type MountInTurnProps = { preload?: () => Promise<unknown>; children: ReactNode };

/** Keeps a module's frame, and mounts the module when the page is at rest: one after the other. */
export function MountInTurn({ preload, children }: MountInTurnProps) {
  const [isMounted, setMounted] = useState(false);

  useEffect(() => {
    turn = turn.then(async () => {
      await new Promise<void>(whenIdle);
      // What is there already renders piece by piece, between the user's keys.
      await preload?.();
      startTransition(() => setMounted(true));
    });
  }, [preload]);

  return isMounted ? children : <ComponentSkeleton />;
}
