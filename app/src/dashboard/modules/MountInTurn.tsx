import { type ReactNode, startTransition, useEffect, useState } from 'react';
import { whenIdle } from '../../services/whenIdle';
import { ComponentSkeleton } from '../../ui/ComponentSkeleton';

let turn = Promise.resolve();

/** Keeps a module's frame, and mounts the module when the page is at rest: one after the other. */
export function MountInTurn({ children }: { children: ReactNode }) {
  const [isMounted, setMounted] = useState(false);

  useEffect(() => {
    turn = turn.then(
      () =>
        new Promise((resolve) => {
          whenIdle(() => {
            startTransition(() => setMounted(true));
            resolve();
          });
        }),
    );
  }, []);

  return isMounted ? children : <ComponentSkeleton />;
}
