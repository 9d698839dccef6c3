import {
  type RefObject,
  useEffect,
  useEffectEvent,
  useLayoutEffect,
  useMemo,
  useRef,
  useState,
} from 'react';
import { useStableFunctions } from '../../../hooks/useStableFunctions';
import type { Task, TaskId } from '../../../records/task/task';
import { getTasksInPartition } from '../../../records/task/taskPartition';
import { idEquals } from '../../../utils/taskIdentity';
import { readNewStep } from '../../pieces/newSteps';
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

/** What the task list shows of the stored tasks, and how that changes. */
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
    if (part === 'date') return operations.saveDueDateEdit(taskId, text);
    if (part === 'step') return operations.saveSubtaskEdit(taskId, record.id, text, record);
    // What is still stored shows again when an emptied field is left.
    return (isBlur && !text.trim()) || operations.saveTaskEdit(taskId, text, record);
  };
  const drafts = useTextDrafts(isPreview ? 'preview' : 'list', tasks, store);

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
  // Solo focus goes on with the tasks of the other pages when all of this one are done.
  const isFromElsewhere = solo.isSoloMode && solo.focused && !ownTasks.includes(solo.focused);
  const pageTasks = isFromElsewhere ? tasks : ownTasks;
  const isExpanded = (task: Task) => idEquals(task.id, expandedId);
  const expandedTask = expandedId === null ? null : (pageTasks.find(isExpanded) ?? null);
  if (expandedId !== null && !expandedTask) setExpandedId(null);

  // Another window may have turned the page while a text was written here, and turned it back now.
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
  // biome-ignore lint/correctness/useExhaustiveDependencies: it belongs to the page that comes.
  useLayoutEffect(() => goOnWriting(), [page]);

  // Once its task is left, a link would only hide the rest of the archive, and lead the large view back.
  const isAtLink = expandedTask && idEquals(expandedId, link.linkId) && !archive.isOpen;
  const leaveLink = useEffectEvent(link.clearLink);
  useEffect(() => (isAtLink ? () => leaveLink() : undefined), [isAtLink]);

  // The one task that stands alone, which may be none: no task has an empty id.
  const soloId = solo.isSoloMode ? (expandedId ?? solo.focused?.id ?? '') : null;
  const onlyId = isPreview ? link.linkId : soloId;

  const actions = useStableFunctions({
    toggleTask: operations.toggleTask,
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

  const press = useEffectEvent((event: KeyboardEvent) => {
    const isMeantElsewhere = event.defaultPrevented || moduleRef.current?.closest('[inert]');
    const written = pageTasks.filter(({ id }) => drafts.get(id));
    const isAnyOpen = expandedId !== null || written.length > 0 || archive.editedId !== null;
    if (event.key !== 'Escape' || isMeantElsewhere || !isAnyOpen) return;
    // The view around the list stays as it is; only a preview goes away with its task.
    if (!isPreview) event.preventDefault();
    if (expandedId !== null) actions.collapse();
    // What another window took out of sight stays.
    for (const { id } of written) drafts.drop(id);
    if (archive.editedId !== null) archive.drafts.drop(archive.editedId);
    archive.setEditedId(null);
  });
  useEffect(() => {
    const hear = (event: KeyboardEvent) => press(event);
    // Whatever is around the list listens on the window, and so after it.
    document.addEventListener('keydown', hear);
    return () => document.removeEventListener('keydown', hear);
  }, []);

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

  /** After a task came back from the archive, the user sees it where it is now. */
  function followReturned(returned: ReturnedTask | null) {
    if (!returned) return;
    link.followTask(returned.id);
    if (!isPreview && page !== 'all') pages.setPage(returned.page);
    if (returned.list === 'archive') archive.setTab('completed');
    else archive.setOpen(false);
  }
}
