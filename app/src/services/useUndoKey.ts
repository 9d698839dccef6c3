import type { RefObject } from 'react';
import { useIsLatestUndo } from '../hooks/useIsLatestUndo';
import { useModuleKeys } from './useModuleKeys';

/** A key that is held or bounces takes back one change after the other, at a pace one can follow. */
const PAUSE_MS = 100;
let undoneAt = Number.NEGATIVE_INFINITY;

/** Cmd or Ctrl with Z takes back the page's newest change: only the module that made it acts. */
export function useUndoKey(
  moduleRef: RefObject<Element | null>,
  stackRef: Parameters<typeof useIsLatestUndo>[0],
  undo: () => void,
) {
  const isLatest = useIsLatestUndo(stackRef);
  useModuleKeys(moduleRef, (event) => {
    const isUndo =
      (event.metaKey || event.ctrlKey) && !event.shiftKey && event.key.toLowerCase() === 'z';
    if (!isUndo || !isLatest() || performance.now() - undoneAt < PAUSE_MS) return;
    event.preventDefault();
    event.stopImmediatePropagation();
    undoneAt = performance.now();
    undo();
  });
}
