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
  /** Ticks the task that a link points at. Null if links cannot do that. */
  toggleTask: ToggleTask | null;
  children: ReactNode;
};

let isFirstScreen = true;
void afterFirstScreen().then(() => {
  isFirstScreen = false;
});

/** Gives the links in the texts inside the tasks and cards that they point at. */
export function TaskListReferences({ lists, toggleTask, children }: TaskListReferencesProps) {
  // Joining thousands of tasks would delay the answer to a press, so it waits until the page is at rest.
  const [[tasks, archivedTasks, cancelledTasks]] = useListsAtRest(
    lists.tasks,
    lists.archivedTasks,
    lists.cancelledTasks,
  );

  // Links are drawn after the first screen, so the cards that they point at are read only then.
  const [hasLinks, setHasLinks] = useState(!isFirstScreen);
  useEffect(() => void afterFirstScreen().then(() => setHasLinks(true)), []);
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
  // Runs before the browser paints, or links would say for a moment that their cards are unavailable.
  useLayoutEffect(() => onRead(cards), [cards, onRead]);
  return null;
}

const NO_CARDS: never[] = [];
