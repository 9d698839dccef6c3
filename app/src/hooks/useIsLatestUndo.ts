import { type RefObject, useEffect } from 'react';
import { findKeysMergedAs } from '../storage/syncKeys';
import { listenToUserChanges } from '../storage/userChanges';

type Numbered = { undoSequence?: number };
/** The changes of a module that can be undone, newest first. */
type UndoStack = RefObject<readonly Numbered[]>;

const MOST_CHANGES = 10;

/** One entry for each place that shows a module. A module on the dashboard and its large view share one stack. */
const stacks: UndoStack[] = [];
let sequence = 0;
/** The number of the newest change that can't be undone. */
let newestLost = 0;
let isCounting = true;

/** Everything that the user writes and arranges, but no choices, such as the tab that is shown. */
const CONTENTS = findKeysMergedAs('records', 'fields', 'cards', 'tabs', 'settings');

/**
 * Numbers the changes that no module has in its stack, too. Right after one of them, the undo key does nothing: it would
 * take back older words, perhaps out of sight. Whoever presses something else first may mean those.
 */
export function countChanges(): () => void {
  const forget = () => {
    newestLost = 0;
  };
  window.addEventListener('pointerdown', forget, true);
  const stop = listenToUserChanges((key) => {
    if (!isCounting || !CONTENTS.includes(key)) return;
    const before = sequence;
    // A change is added to its stack right after it was stored.
    queueMicrotask(() => {
      if (sequence !== before) return;
      sequence += 1;
      newestLost = sequence;
    });
  });
  return () => {
    stop();
    window.removeEventListener('pointerdown', forget, true);
  };
}

/** With Shift, the same key redoes. */
export const isUndoKey = ({
  ctrlKey,
  metaKey,
  key,
}: Pick<KeyboardEvent, 'ctrlKey' | 'metaKey' | 'key'>) =>
  (ctrlKey || metaKey) && key.toLowerCase() === 'z';

/** Grows with each change that the user makes, also with those that can't be undone. */
export const getChangeCount = () => sequence;

/** For undo itself, and for what the user doesn't do, such as the look-up of a title. */
export function withoutCounting<Answer>(write: () => Answer): Answer {
  const before = isCounting;
  isCounting = false;
  try {
    return write();
  } finally {
    isCounting = before;
  }
}

/** Adds a change that the user makes to a module's stack, whose oldest one may drop out. */
export function addUndo<Change extends Numbered>(stack: readonly Change[], change: Change) {
  if (!isCounting) return stack;
  const next = [withUndoSequence(change), ...stack];
  loseUndos(next.slice(MOST_CHANGES));
  return next.slice(0, MOST_CHANGES);
}

/** To be called for changes that are dropped, as with their module. The undo key must not reach past them, either. */
export function loseUndos([newest]: readonly Numbered[]) {
  newestLost = Math.max(newestLost, newest?.undoSequence ?? 0);
}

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
    return (
      newestSequence(stack) >= 0 &&
      newest > newestLost &&
      stacks.every((other) => newestSequence(other) <= newest)
    );
  };
}

function newestSequence(stack: UndoStack): number {
  return stack.current[0]?.undoSequence ?? -1;
}
