/*
 * Connects the undo key and two configurable shortcuts to the task list, with `moduleRef` telling
 * both key hooks which module they serve.
 */
import type { RefObject } from 'react';
import type { KeyCombo } from '../../../records/appShortcuts';
import { isPressed } from '../../../services/useGlobalShortcut';
import { useModuleKeys } from '../../../services/useModuleKeys';
import { useUndoKey } from '../../../services/useUndoKey';
import type { TaskOperations } from '../taskOperations';

type TaskListShortcuts = {
  moduleRef: RefObject<Element | null>;
  shortcuts?: { focusBrainDump?: KeyCombo; toggleSoloMode?: KeyCombo };
  focusComposer: () => void;
  toggleSoloMode: () => void;
  operations: Pick<TaskOperations, 'undoableDeletions' | 'undoLastDeletion'>;
};

/** The keyboard shortcuts of the task list. They work anywhere in the window. */
export function useTaskListShortcuts({
  moduleRef,
  shortcuts,
  focusComposer,
  toggleSoloMode,
  operations,
}: TaskListShortcuts) {
  useUndoKey(moduleRef, operations.undoableDeletions, operations.undoLastDeletion);
  useModuleKeys(moduleRef, (event) => {
    // A held key counts once, so solo mode does not flip back and forth. A shortcut that is not
    // set matches nothing.
    const isFor = (combo?: KeyCombo) => combo && !event.repeat && isPressed(combo, event);
    // If both shortcuts share a combination, the composer wins.
    const act =
      (isFor(shortcuts?.focusBrainDump) && focusComposer) ||
      (isFor(shortcuts?.toggleSoloMode) && toggleSoloMode);
    if (!act) return;
    // Otherwise the pressed letter could be typed into the composer that `act` focuses.
    event.preventDefault();
    act();
  });
}
