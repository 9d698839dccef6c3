/*
 * Shows the archive over the task list, or as a preview of a single task without header, search
 * and tabs. The tab chooses the list, then the search, the favorites filter and the link narrow it
 * down in this order, and the result goes to the list of days. The search text, tab, filter and
 * edited id belong to `view`, which the caller owns. Typing updates the field at once, while
 * everything computed from the search uses a deferred copy.
 */
import { ArchiveIcon, HeartIcon, XIcon } from 'lucide-react';
import { useContext, useDeferredValue, useMemo, useRef } from 'react';
import { createPortal } from 'react-dom';
import { useTranslation } from 'react-i18next';
import { useStableFunctions } from '../../../hooks/useStableFunctions';
import type { Task, TaskId } from '../../../records/task/task';
import { taskMatchesSearch } from '../../../records/task/taskMatchesSearch';
import { PreviewHeadContext } from '../../../references/previewContexts';
import { Button } from '../../../ui/Button';
import { ModuleHeaderButton } from '../../../ui/ModuleHeaderButton';
import { idEquals } from '../../../utils/taskIdentity';
import type { TaskLists } from '../../taskLists';
import type { TaskOperations } from '../taskOperations';
import type { ArchiveView as View } from '../view/useArchiveView';
import { ArchiveList } from './ArchiveList';
import { ArchiveSearch } from './ArchiveSearch';
import { useCover } from './useCover';

type ArchiveViewProps = Pick<TaskLists, 'archivedTasks' | 'cancelledTasks'> & {
  /** Which records are shown, and the functions that change it. */
  view: View;
  /**
   * Holds the functions that change tasks, and also the two values `copiedKey` and
   * `undoableDeletions`.
   */
  operations: TaskOperations;
  /** These three also show the task at its new place. */
  onRestore: (task: Task) => void;
  onReuse: (task: Task) => void;
  /**
   * Used as the delete action under "Completed", where deleting means moving to the cancelled
   * tasks.
   */
  onCancel: (id: TaskId) => void;
  /** The id of the only task to show, if a link or a preview asks for one. */
  linkId: string | null;
  onClearLink: () => void;
  isPreview: boolean;
  /** Whether a preview stands in the flow of the text around it. */
  isInline: boolean;
};

/** The archive, which shows the finished or the cancelled tasks by day. */
export default function ArchiveView({
  archivedTasks,
  cancelledTasks,
  view,
  operations,
  onRestore,
  onReuse,
  onCancel,
  linkId,
  onClearLink,
  isPreview,
  isInline,
}: ArchiveViewProps) {
  const { t } = useTranslation();
  const { tab, onlyFavorites } = view;
  const isCompleted = tab === 'completed';
  // The two lists are not mixed: search, counts and favorites refer to the chosen tab.
  const tasks = isCompleted ? archivedTasks : cancelledTasks;

  // True in the first render, so that the view slides in without waiting for its rows.
  const isComing = useDeferredValue(false, true);
  // Typed letters show at once. Searching thousands of tasks for them follows with lower priority.
  const search = useDeferredValue(view.search);
  // Uses the deferred search, so a new letter in the field does not run through all tasks before
  // it is drawn.
  const found = useMemo(() => findTasks(tasks, search), [tasks, search]);
  // Taken from the found tasks, so the number beside the heart follows the search. It is computed
  // even while the filter is off, because the button shows it either way.
  const favorites = useMemo(() => found.filter(({ liked }) => liked === true), [found]);
  // The filter stays set under "Cancelled" but has no effect there, since its button is hidden and
  // the user could not turn it off.
  const shown = isCompleted && onlyFavorites ? favorites : found;
  // The link comes last, so its task appears only if the tab, the search and the filter let it
  // through. `linkId` is text while stored ids may be numbers, hence `idEquals` instead of `===`:
  // the link `2` finds the task with the id 2.
  const linked = useMemo(
    () => (linkId === null ? shown : shown.filter(({ id }) => idEquals(id, linkId))),
    [shown, linkId],
  );

  // `copiedKey` changes with every copy and travels as a prop of its own. `undoableDeletions` is
  // taken out as well, so neither value ends up among the actions.
  const { copiedKey, undoableDeletions, ...changes } = operations;
  // The rows are memoized and get these actions as one prop, so a new object in each render would
  // draw them all again. `remove` depends on the tab: it moves a finished task to the cancelled
  // ones, but deletes a cancelled task permanently.
  const actions = useStableFunctions({
    ...changes,
    restore: onRestore,
    reuse: onReuse,
    remove: isCompleted ? onCancel : operations.deletePermanently,
  });

  // When a preview offers a place for its heading, the title is drawn there through a portal
  // instead of inside this section.
  const previewHead = useContext(PreviewHeadContext);
  const section = useRef<HTMLElement>(null);
  // An inline preview stands in the flow of the text and covers nothing, so the flag is off for
  // it.
  useCover(section, !isInline);

  return (
    <section
      ref={section}
      aria-label={t('brainDump.archived')}
      className={
        isInline
          ? ''
          : `@container absolute inset-0 z-(--layer-lifted) flex flex-col bg-surface p-5 ${isPreview ? '' : SLIDE_IN}`
      }
    >
      {previewHead &&
        createPortal(
          <h2 className="flex items-center gap-2 px-2 font-semibold text-body">
            <ArchiveIcon className="size-4 text-clay" />
            {t(`brainDump.${isCompleted ? 'archived' : 'cancelled'}`)}
          </h2>,
          previewHead,
        )}
      {!isPreview && (
        <>
          <header className="mb-3 flex min-h-8 items-center gap-2">
            <ArchiveIcon className="size-4 shrink-0 text-clay" />
            <h2 className="shrink-0 font-semibold text-body">{t('brainDump.archived')}</h2>
            <p
              aria-live="polite"
              className="min-w-0 grow truncate text-clay-ink text-note tabular-nums"
            >
              {search.trim() &&
                (isCompleted
                  ? `${t('brainDump.completedTimes')} ${found.length} ${t('brainDump.times')}`
                  : t('brainDump.cancelledTimes', { count: found.length }))}
            </p>
            {linkId !== null && (
              <Button look="plain" onClick={onClearLink}>
                {t('pasteBoard.links.allTasks')}
              </Button>
            )}
            <ModuleHeaderButton
              title={t('common.close')}
              onClick={() => view.setOpen(false)}
              data-way-back=""
              className="-me-2"
            >
              <XIcon />
            </ModuleHeaderButton>
          </header>
          <div className="mx-auto w-full max-w-3xl">
            <ArchiveSearch tasks={tasks} search={view.search} onSearch={view.setSearch} />
            <div className="mt-3 mb-1 flex items-center gap-1">
              {TABS.map((choice) => (
                <button
                  key={choice}
                  type="button"
                  aria-pressed={tab === choice}
                  // Whoever searches goes on typing there.
                  onMouseDown={(event) => event.preventDefault()}
                  onClick={() => {
                    // The linked task is in one of the two lists, so a link kept while changing
                    // tabs could leave the other tab empty.
                    onClearLink();
                    view.setTab(choice);
                  }}
                  className="press min-h-8 rounded-full px-3.5 font-medium text-muted text-note hover:text-ink aria-pressed:bg-solid aria-pressed:text-on-solid touch-target"
                >
                  {t(`brainDump.${choice}`)}
                </button>
              ))}
              {isCompleted && (
                <ModuleHeaderButton
                  title={t('brainDump.liked')}
                  aria-label={`${t('brainDump.liked')} ${favorites.length}`}
                  aria-pressed={onlyFavorites}
                  onClick={() => view.setOnlyFavorites(!onlyFavorites)}
                  className="ms-auto tabular-nums"
                >
                  <HeartIcon className={onlyFavorites ? 'fill-danger text-danger' : ''} />
                  {favorites.length}
                </ModuleHeaderButton>
              )}
            </div>
          </div>
        </>
      )}
      {!isComing && (
        <ArchiveList
          // Another search, tab or filter starts a new list, which is scrolled to its newest day.
          key={`${tab} ${onlyFavorites} ${search}`}
          tasks={linked}
          tab={tab}
          editedId={view.editedId}
          onEdit={view.setEditedId}
          previewId={isPreview ? linkId : null}
          copiedKey={copiedKey}
          actions={actions}
        />
      )}
    </section>
  );
}

/**
 * The section starts one full width to the right and slides to its place. Touch devices skip this,
 * and previews do not get these classes.
 */
const SLIDE_IN =
  'transition-[translate] duration-(--motion-enter) ease-enter coarse:transition-none starting:translate-x-full';

/**
 * These values serve both as the tab in `view` and as the last part of the translation key, so
 * renaming one affects both.
 */
const TABS = ['completed', 'cancelled'] as const;

/**
 * A search of spaces finds everything. It returns the same array rather than a copy, so the
 * memoized steps after it need not run again.
 */
function findTasks(tasks: readonly Task[], search: string): readonly Task[] {
  return search.trim() ? tasks.filter((task) => taskMatchesSearch(task, search)) : tasks;
}
