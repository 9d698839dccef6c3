import { createContext, useContext, useSyncExternalStore } from 'react';
import type { TrashEntry } from '../records/card/boardItem';
import { listenToStorage, readText } from './storedText';
import { DELETED_IDS_KEY, parseTombstones, type TombstoneMap } from './tombstones';
import { parseTrash, TRASH_KEY } from './trash';

type DeletionState = { trash: readonly TrashEntry[]; deleted: TombstoneMap };

/** A provider shows its own trash, or none, to the screens inside it. */
export const DeletionStateContext = createContext<{ deletion?: DeletionState } | null>(null);

/** The trash and the tombstones as they are now, for screens that mark what was deleted. */
export function useDeletionState(): DeletionState {
  const provider = useContext(DeletionStateContext);
  const provided = provider && (provider.deletion ?? NOTHING_DELETED);
  return useSyncExternalStore(
    provided ? listenToNothing : listenToDeletions,
    provided ? () => provided : readDeletionState,
  );
}

const NOTHING_DELETED: DeletionState = Object.freeze({ trash: [], deleted: {} });

const listenToNothing = () => () => {};

function listenToDeletions(onChange: () => void) {
  return listenToStorage((key) => {
    if (key === null || key === TRASH_KEY || key === DELETED_IDS_KEY) onChange();
  });
}

let last = {
  trashText: null as string | null,
  deletedText: null as string | null,
  state: NOTHING_DELETED,
};

/** Answers the same object as long as neither text has changed. */
function readDeletionState(): DeletionState {
  const trashText = readText(TRASH_KEY);
  const deletedText = readText(DELETED_IDS_KEY);
  if (trashText !== last.trashText || deletedText !== last.deletedText) {
    const state = { trash: parseTrash(trashText), deleted: parseTombstones(deletedText) };
    last = { trashText, deletedText, state };
  }
  return last.state;
}
