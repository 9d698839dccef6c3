import type { RefObject } from 'react';
import { useIsLatestUndo } from '../hooks/useIsLatestUndo';
import { useModuleKeys } from './useModuleKeys';

/** A key that is held or bounces takes back one change after the other, at a pace one can follow. */
const PAUSE_MS = 100;
let undoneAt = Number.NEGATIVE_INFINITY;

type UndoStack = Parameters<typeof useIsLatestUndo>[0];
type Act = (event: KeyboardEvent) => void;

/**
 * Cmd or Ctrl with Z takes back the page's newest change: only the module that made it acts. With
 * Shift, a module that can do so makes it again.
 */
export function useUndoKey(
  moduleRef: RefObject<Element | null>,
  stackRef: UndoStack,
  undo: Act,
  redo?: { stackRef: UndoStack; act: Act },
) {
  const isLatest = useIsLatestUndo(stackRef);
  useModuleKeys(moduleRef, (event) => {
    const isZ = (event.metaKey || event.ctrlKey) && event.key.toLowerCase() === 'z';
    const { stackRef: stack, act } = event.shiftKey ? (redo ?? {}) : { stackRef, act: undo };
    const isTooSoon = !event.shiftKey && performance.now() - undoneAt < PAUSE_MS;
    if (!isZ || !act || isTooSoon || !isLatest(stack)) return;
    event.preventDefault();
    event.stopImmediatePropagation();
    undoneAt = performance.now();
    act(event);
  });
}
