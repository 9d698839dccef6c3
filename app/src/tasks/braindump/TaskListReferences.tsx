import { type ReactNode, useEffect, useLayoutEffect, useState } from 'react';
import { useAsyncStickyState } from '../../hooks/useAsyncStickyState';
import type { BoardItem } from '../../records/card/boardItem';
import { joinReferenceTasks } from '../../records/reference/referenceTasks';
import { BoardItemsContext } from '../../references/BoardItemsContext';
import {
  ReferenceTasksContext,
  TaskToggleContext,
  type ToggleTask,
} from '../../references/taskContexts';
import { afterFirstScreen } from '../../services/afterFirstScreen';
import { BOARD_KEY } from '../../utils/boardSync';
import type { TaskLists } from '../taskLists';
import { useListsAtRest } from '../useListsAtRest';

type TaskListReferencesProps = {
  lists: Pick<TaskLists, 'tasks' | 'archivedTasks' | 'cancelledTasks'>;
  /** Null where links tick no tasks. */
  toggleTask: ToggleTask | null;
  children: ReactNode;
};

let isFirstScreen = true;
void afterFirstScreen.then(() => {
  isFirstScreen = false;
});

/** Lets the texts inside show and tick what they point at. */
export function TaskListReferences({ lists, toggleTask, children }: TaskListReferencesProps) {
  // To join thousands of tasks takes longer than a press may wait for its answer.
  const [[tasks, archivedTasks, cancelledTasks]] = useListsAtRest(
    lists.tasks,
    lists.archivedTasks,
    lists.cancelledTasks,
  );

  // Links come after the first screen, and it need not wait for the cards either.
  const [hasLinks, setHasLinks] = useState(!isFirstScreen);
  useEffect(() => void afterFirstScreen.then(() => setHasLinks(true)), []);
  const [cards, setCards] = useState<readonly BoardItem[]>(NO_CARDS);

  return (
    <TaskToggleContext value={toggleTask}>
      <ReferenceTasksContext value={joinReferenceTasks(tasks, archivedTasks, cancelledTasks)}>
        <BoardItemsContext value={cards}>{children}</BoardItemsContext>
        {hasLinks && <StoredCards onRead={setCards} />}
      </ReferenceTasksContext>
    </TaskToggleContext>
  );
}

function StoredCards({ onRead }: { onRead: (cards: readonly BoardItem[]) => void }) {
  const [cards] = useAsyncStickyState<readonly BoardItem[]>(NO_CARDS, BOARD_KEY);
  // Before anything is painted: a link to an unknown card says that it is unavailable.
  useLayoutEffect(() => onRead(cards), [cards, onRead]);
  return null;
}

const NO_CARDS: never[] = [];
