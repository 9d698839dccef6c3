import type { RefObject } from 'react';
import { isUndoKey, useIsLatestUndo, withoutCounting } from '../hooks/useIsLatestUndo';
import { readCaret } from '../writing/caret';
import { useModuleKeys } from './useModuleKeys';

/**
 * If the key is held down, changes are undone one by one at a pace that the user can follow. The board undoes
 * only one.
 */
const PAUSE_MS = 100;
let undoneAt = Number.NEGATIVE_INFINITY;

type UndoStack = Parameters<typeof useIsLatestUndo>[0];
type Act = (event: KeyboardEvent) => void;

/**
 * Cmd or Ctrl with Z undoes the newest change of the page, so only the module that made it reacts, and only while it is
 * in sight, or else words could go unseen. After a change that can't be undone, no module reacts.
 * With Shift, the change is redone, if the module can do that.
 */
export function useUndoKey(
  moduleRef: RefObject<Element | null>,
  stackRef: UndoStack,
  undo: Act,
  redo?: { stackRef: UndoStack; act: Act },
) {
  const isLatest = useIsLatestUndo(stackRef);
  const press: Act = (event) => {
    const { stackRef: stack, act } = event.shiftKey ? (redo ?? {}) : { stackRef, act: undo };
    const isTooSoon = !event.shiftKey && performance.now() - undoneAt < PAUSE_MS;
    // After a text was taken back into its field, the key is for the words that are typed there.
    const isInWords = !event.shiftKey && Boolean(readCaret(event.target as Element)?.text);
    if (!isUndoKey(event) || !act || isTooSoon || isInWords) return;
    if (!isLatest(stack) || !isInSight(moduleRef.current)) return;
    event.preventDefault();
    event.stopImmediatePropagation();
    undoneAt = performance.now();
    withoutCounting(() => act(event));
  };
  useModuleKeys(moduleRef, press, '[data-untouched]');
}

/**
 * After Enter, the field for the next entry has the focus, but undo still means what was just saved, until somebody
 * types there.
 */
export function awaitNextEntry(field: HTMLElement) {
  field.dataset.untouched = '';
  for (const event of ['input', 'focusout']) field.addEventListener(event, touch, { once: true });
}

const touch = ({ currentTarget }: Event) => {
  delete (currentTarget as HTMLElement).dataset.untouched;
};

function isInSight(module: Element | null): boolean {
  const { top, bottom } = module?.getBoundingClientRect() ?? { top: 0, bottom: 0 };
  return top < innerHeight && bottom > 0;
}
