import {
  type RefObject,
  useEffect,
  useEffectEvent,
  useLayoutEffect,
  useMemo,
  useRef,
  useState,
} from 'react';
import { useKeyDown } from '../../../hooks/useKeyDown';
import { useStableFunctions } from '../../../hooks/useStableFunctions';
import type { Task, TaskId } from '../../../records/task/task';
import { getTasksInPartition } from '../../../records/task/taskPartition';
import { idEquals } from '../../../utils/taskIdentity';
import { readNewStep, useArchivedSteps } from '../../pieces/newSteps';
import { openDate, type StoreDraft } from '../../pieces/textDrafts';
import { useTextDrafts } from '../../pieces/useTextDrafts';
import type { TaskLists } from '../../taskLists';
import type { TaskPages } from '../pages/useTaskPages';
import type { ReturnedTask, TaskOperations } from '../taskOperations';
import { useArchiveView } from './useArchiveView';
import { useSoloFocus } from './useSoloFocus';
import { useTaskLink } from './useTaskLink';

type TaskListViewOptions = {
  moduleRef: RefObject<Element | null>;
  lists: Pick<TaskLists, 'tasks' | 'archivedTasks' | 'cancelledTasks'>;
  pages: TaskPages;
  operations: TaskOperations;
  previewTaskId: TaskId | null;
  initialView?: string | null;
};

/** The state of the task list on the screen: page, open task, archive, solo focus and link. */
export function useTaskListView({
  moduleRef,
  lists,
  pages,
  operations,
  previewTaskId,
  initialView,
}: TaskListViewOptions) {
  const isPreview = previewTaskId !== null;
  const page = isPreview ? 'all' : pages.page;
  const { tasks } = lists;
  const [expandedId, setExpandedId] = useState<TaskId | null>(null);
  const archive = useArchiveView(initialView === 'archived', lists, operations);
  const solo = useSoloFocus({ tasks, page, expandedId, isPreview });

  const store: StoreDraft = ({ taskId, part, record, text }, isBlur) => {
    if (part === 'date') return operations.saveDueDateEdit(taskId, text, record);
    if (part === 'step') return operations.saveSubtaskEdit(taskId, record.id, text, record);
    // An emptied field may be left: the stored text shows again.
    return (isBlur && !text.trim()) || operations.saveTaskEdit(taskId, text, record);
  };
  const drafts = useTextDrafts('list', tasks, store);

  useArchivedSteps(lists, operations.addSubtask);

  const link = useTaskLink({
    lists,
    previewTaskId,
    onFound({ task, state }) {
      if (state !== 'active') return archive.showAll(state);
      if (!isPreview) pages.setPage('all');
      setExpandedId(task.id);
      solo.setFocusedTaskId(task.id);
      archive.setOpen(false);
    },
  });

  const ownTasks = useMemo(() => getTasksInPartition(tasks, page), [tasks, page]);
  // When all tasks of this page are done, solo focus goes on with those of the other pages.
  const isFromElsewhere = solo.isSoloMode && solo.focused && !ownTasks.includes(solo.focused);
  const pageTasks = isFromElsewhere ? tasks : ownTasks;
  const isExpanded = (task: Task) => idEquals(task.id, expandedId);
  const expandedTask = expandedId === null ? null : (pageTasks.find(isExpanded) ?? null);
  if (expandedId !== null && !expandedTask) setExpandedId(null);

  // All windows share the current page. When another window changes it, the task in which the user
  // writes is closed here. It opens again when its page is back.
  const lastExpandedId = useRef<TaskId>(null);
  useLayoutEffect(() => {
    if (expandedId !== null) lastExpandedId.current = expandedId;
  }, [expandedId]);
  const goOnWriting = useEffectEvent(() => {
    const written = pageTasks.find(
      (task) =>
        (idEquals(task.id, lastExpandedId.current) && readNewStep(task)) ||
        /^(text|step)$/.test(drafts.get(task.id)?.part ?? ''),
    );
    if (written) setExpandedId(written.id);
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: it runs only when the page changes.
  useLayoutEffect(() => goOnWriting(), [page]);

  // The link is removed when its task is closed. Otherwise the archive would show only this task,
  // and maximising the task list would open it again.
  const isAtLink = expandedTask && idEquals(expandedId, link.linkId) && !archive.isOpen;
  const leaveLink = useEffectEvent(link.clearLink);
  useEffect(() => (isAtLink ? () => leaveLink() : undefined), [isAtLink]);

  // The only task that solo focus shows. The id is empty if there is none, since no task has an empty id.
  const soloId = solo.isSoloMode ? (expandedId ?? solo.focused?.id ?? '') : null;
  const onlyId = isPreview ? link.linkId : soloId;

  const actions = useStableFunctions({
    toggleTask(id: TaskId, path?: readonly TaskId[]) {
      const task = tasks.find((task) => idEquals(task.id, id));
      if (task) operations.takeBack(task);
      return operations.toggleTask(id, path);
    },
    addSubtask: operations.addSubtask,
    expand(id: TaskId) {
      setExpandedId(id);
      if (!isPreview) solo.setFocusedTaskId(id);
    },
    collapse() {
      setExpandedId(null);
      lastExpandedId.current = null;
      if (!solo.isSoloMode && !isPreview) solo.focusFirst();
    },
    editDate: (task: Task) => drafts.open(openDate(task)),
    cancel(id: TaskId) {
      followCancelled(operations.cancelTaskWithUndo(id));
    },
  });

  const press = (event: KeyboardEvent) => {
    const isMeantElsewhere = event.defaultPrevented || moduleRef.current?.closest('[inert]');
    const written = pageTasks.filter(
      ({ id }) => drafts.isWrittenHere(id) && (onlyId === null || idEquals(id, onlyId)),
    );
    const isAnyOpen = expandedId !== null || written.length > 0 || archive.editedId !== null;
    if (event.key !== 'Escape' || isMeantElsewhere || !isAnyOpen) return;
    // The same key would close the view around the list as well. Only a preview is to close
    // together with its task.
    if (!isPreview) event.preventDefault();
    if (expandedId !== null) actions.collapse();
    // In a text, the key has taken back what was typed there. Here it may mean something else that is open.
    for (const { id } of written) drafts.save(id, true);
    const { editedId } = archive;
    if (editedId !== null && archive.drafts.isWrittenHere(editedId)) {
      archive.drafts.save(editedId, true);
    }
    archive.setEditedId(null);
  };
  // The views around the list listen on the window, which gets the key after the document.
  useKeyDown(press, { target: document });

  return {
    isPreview,
    page,
    pageTasks,
    expandedTask,
    drafts,
    onlyId,
    archive,
    solo,
    link,
    actions,
    followCancelled,
    followReturned,
  };

  function followCancelled(id: TaskId | null) {
    if (id !== null) link.followTask(id);
  }

  /** Shows a task at its new place after it was brought back from the archive. */
  function followReturned(returned: ReturnedTask | null) {
    if (!returned) return;
    link.followTask(returned.id);
    if (!isPreview && page !== 'all') pages.setPage(returned.page);
    if (returned.list === 'archive') archive.setTab('completed');
    else archive.setOpen(false);
  }
}
