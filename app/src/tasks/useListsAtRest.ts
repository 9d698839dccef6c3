import { startTransition, useCallback, useLayoutEffect, useRef, useState } from 'react';
import type { Task } from '../records/task/task';
import { whenIdle } from '../services/whenIdle';

/**
 * Returns new lists only when the page is at rest, so that a change in one module does not wait
 * until all others have rendered. A module calls `showNext` before it makes a change itself, and
 * then gets the new lists at once.
 */
export function useListsAtRest<Lists extends (readonly Task[])[]>(
  ...lists: Lists
): [lists: Lists, showNext: () => void] {
  const [shown, show] = useState(lists);
  const isOwn = useRef(false);

  useLayoutEffect(() => {
    let isLatest = lists.some((list, index) => list !== shown[index]);
    // The shown lists are the latest ones again. This replaces a change that was taken back but is
    // still about to be shown.
    if (!isLatest) show(shown);
    else if (isOwn.current) show(lists);
    else whenIdle(() => isLatest && startTransition(() => show(lists)));
    isOwn.current = false;
    return () => {
      isLatest = false;
    };
    // biome-ignore lint/correctness/useExhaustiveDependencies: the lists are the dependencies.
  }, lists);

  const showNext = useCallback(() => {
    isOwn.current = true;
  }, []);
  return [shown, showNext];
}
