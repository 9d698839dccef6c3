import { startTransition, useCallback, useLayoutEffect, useRef, useState } from 'react';
import type { Task } from '../records/task/task';
import { whenIdle } from '../services/whenIdle';

/**
 * Lists for what a module makes out of them. Whoever works in another module does not wait for that: it
 * follows when the page is at rest. A module calls `showNext` for what the user does in it, and shows that
 * at once.
 */
export function useListsAtRest<Lists extends (readonly Task[])[]>(
  ...lists: Lists
): [lists: Lists, showNext: () => void] {
  const [shown, show] = useState(lists);
  const isOwn = useRef(false);

  useLayoutEffect(() => {
    let isLatest = lists.some((list, index) => list !== shown[index]);
    // A change that was taken back may still be on its way to the screen.
    if (!isLatest) show(shown);
    else if (isOwn.current) show(lists);
    else whenIdle(() => isLatest && startTransition(() => show(lists)));
    isOwn.current = false;
    return () => {
      isLatest = false;
    };
    // biome-ignore lint/correctness/useExhaustiveDependencies: each list is one, and nothing else is.
  }, lists);

  const showNext = useCallback(() => {
    isOwn.current = true;
  }, []);
  return [shown, showNext];
}
