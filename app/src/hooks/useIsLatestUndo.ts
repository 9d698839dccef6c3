import { type RefObject, useEffect } from 'react';

/** A module's changes that can be undone, newest first. */
type UndoStack = RefObject<readonly { undoSequence?: number }[]>;

/** Once for each place that shows a module: a card and its large view have one stack. */
const stacks: UndoStack[] = [];
let sequence = 0;

/** Stamps an entry when it is put on its stack, so that the page's newest change is known. */
export function withUndoSequence<Entry extends object>(entry: Entry) {
  sequence += 1;
  return { ...entry, undoSequence: sequence };
}

/**
 * Tells a module whether the undo key is meant for it: the page's newest change goes first. For the
 * changes that it can make again, one that it has just made again counts as well.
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
