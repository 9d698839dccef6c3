import { type RefObject, useEffect } from 'react';

/** The changes of a module that can be undone, newest first. */
type UndoStack = RefObject<readonly { undoSequence?: number }[]>;

/** One entry for each place that shows a module. A module on the dashboard and its large view share one stack. */
const stacks: UndoStack[] = [];
let sequence = 0;

/** Numbers a change when it is added to its stack, so that the newest one of the page is known. */
export function withUndoSequence<Entry extends object>(entry: Entry) {
  sequence += 1;
  return { ...entry, undoSequence: sequence };
}

/**
 * Returns whether the undo key is meant for this module, which has the page's newest change. For
 * redo, pass the stack of undone changes. Then a change that was just redone counts too.
 */
export function useIsLatestUndo(stackRef: UndoStack) {
  useEffect(() => {
    stacks.push(stackRef);
    return () => void stacks.splice(stacks.indexOf(stackRef), 1);
  }, [stackRef]);

  return (stack = stackRef) => {
    const newest = Math.max(newestSequence(stack), newestSequence(stackRef));
    return newestSequence(stack) >= 0 && stacks.every((other) => newestSequence(other) <= newest);
  };
}

function newestSequence(stack: UndoStack): number {
  return stack.current[0]?.undoSequence ?? -1;
}
