/*
 * Builds the card in which notes are written, listed by page, dragged and archived. The lists from
 * the props are converted, passed through `useKeptTasks` and put back together as `lists`. From
 * these come the operations and the pages, and then the view, which needs both. The reference
 * picker and the drag handling arrive later as separate modules: each is rendered inside the card
 * and hands its result back through a state setter, and until then props from `useLateParts` fill
 * its place. A preview leaves out the header and the composer.
 */
import { useEffect, useMemo, useRef, useState } from 'react';
import { markScrolling } from '../../hooks/markScrolling';
import { asTaskList } from '../../records/task/task';
import { afterFirstScreen } from '../../services/afterFirstScreen';
import { lazyWithRetry } from '../../services/lazyWithRetry';
import { Card, maximizedCardClass } from '../../ui/Card';
import { ScrollArea } from '../../ui/ScrollArea';
import { LinkedStepContext } from '../pieces/LinkedStepContext';
import { TextDraftsContext } from '../pieces/useTextDrafts';
import { useKeptTasks } from '../useKeptTasks';
import { BrainDumpHeader } from './BrainDumpHeader';
import type { BrainDumpProps } from './brainDumpProps';
import { Composer } from './Composer';
import { ListMessage } from './ListMessage';
import { useTaskListShortcuts } from './operations/useTaskListShortcuts';
import { useTaskOperations } from './operations/useTaskOperations';
import { useTaskPages } from './pages/useTaskPages';
import type { References } from './ReferencePicker';
import { OpenTask } from './rows/TaskRow';
import { TaskRows } from './rows/TaskRows';
import { SoloFooter } from './SoloFooter';
import type { Drags } from './TaskListDrags';
import { TaskListReferences } from './TaskListReferences';
import { useComposerFocus } from './view/useComposerFocus';
import { useLateParts } from './view/useLateParts';
import { useTaskListView } from './view/useTaskListView';

/**
 * Created once at module level, because a lazy component made during a render would be a new type
 * each time and would lose its state.
 */
const ArchiveView = lazyWithRetry(
  () => import('./archive/ArchiveView'),
  'brain-dump-archive',
  null,
);

/** The task list: what the user types into the composer at the bottom becomes the notes above it. */
export default function BrainDump(props: BrainDumpProps) {
  // These defaults hold for the local names only. Where `props` is spread further down, an omitted
  // prop still arrives as undefined.
  const { playSound, isMaximized = false, isWidgetMode = false, previewTaskId = null } = props;
  const root = useRef<HTMLElement>(null);
  // Each list has its own memo, so a change to one prop does not convert the other two again.
  const storedTasks = useMemo(() => asTaskList(props.tasks), [props.tasks]);
  const storedArchive = useMemo(() => asTaskList(props.archivedTasks), [props.archivedTasks]);
  const storedCancelled = useMemo(() => asTaskList(props.cancelledTasks), [props.cancelledTasks]);
  const [tasks, archivedTasks, cancelledTasks] = useKeptTasks(
    root,
    storedTasks,
    storedArchive,
    storedCancelled,
  );
  // The three lists must come after the spread, or the unconverted ones in `props` would win.
  const lists = { ...props, tasks, archivedTasks, cancelledTasks };

  const operations = useTaskOperations(lists);
  const pages = useTaskPages(tasks);
  // `previewTaskId` follows the spread, so that an omitted prop reaches the view as null instead
  // of undefined.
  const view = useTaskListView({
    ...props,
    moduleRef: root,
    lists,
    pages,
    operations,
    previewTaskId,
  });
  // `page` is also the key of `TaskRows`, so changing the page mounts the rows anew instead of
  // reusing their state. New, restored and reused tasks are given the same `page`.
  const { archive, solo, link, isPreview, page, expandedTask } = view;
  const isInline = isPreview && props.previewLayout === 'inline';

  // Filled by the handle that `Composer` exposes. It stays null in a preview, where no composer is
  // rendered.
  const composer = useRef<{ focus: () => void }>(null);
  const focusComposer = useComposerFocus(props, composer, archive);
  // Shared by the header button and the shortcut, so that both switch the mode with the same
  // sound.
  const toggleSoloMode = () => {
    solo.toggleSoloMode();
    playSound('click');
  };
  useTaskListShortcuts({
    moduleRef: root,
    shortcuts: props.shortcuts,
    focusComposer,
    toggleSoloMode,
    operations,
  });

  // Both parts are modules that are missing at first, hence the checks before their `default` is
  // rendered. What remains in `late` serves the time before they report back.
  const { referencePicker, taskListDrags, ...late } = useLateParts();
  // Once set, its `handlers` replace the `wakeProps` on the card, and its `Editor` lets the
  // composer give up its plain field.
  const [references, setReferences] = useState<References>();
  const [drags, setDrags] = useState<Drags>();
  // Before the drags are ready, `drag` is an empty object, so spreading it into the rows adds
  // nothing, and the list uses `heldProps`.
  const { listProps = late.heldProps, ...drag } = drags ?? {};
  // The chain loads one part after the other, once the first screen is done. `void` makes the
  // effect return undefined, as React would take a returned promise for a cleanup function.
  useEffect(() => void afterFirstScreen().then(OpenTask.preload).then(ArchiveView.preload), []);

  // An empty list counts only outside a preview.
  const isNothingShown = view.onlyId === '' || (!tasks.length && !isPreview);
  // The plain card on the page. Only here does the composer stick above the navigation.
  const isOnDashboard = !isMaximized && !isWidgetMode && !isPreview;
  const readingWidth = isMaximized ? 'mx-auto w-full max-w-3xl' : '';
  // The order decides: a missing link wins over everything. Otherwise, with three tasks stored but
  // none shown, it is 'allDone', and with no tasks it is 'empty'. The value is used only when the
  // message is rendered.
  const message = link.isMissing ? 'missing' : tasks.length ? 'allDone' : 'empty';

  return (
    <TaskListReferences lists={lists} toggleTask={operations.toggleTask}>
      <Card
        ref={root}
        {...(references?.handlers ?? late.wakeProps)}
        data-edge-module-surface={isWidgetMode || undefined}
        className={`relative flex flex-col ${getFrame({ isInline, isWidgetMode, isMaximized })} ${
          props.isZen && !isWidgetMode ? 'ring-8 ring-success/20' : ''
        }`}
      >
        {referencePicker && <referencePicker.default root={root} onReady={setReferences} />}
        {taskListDrags && (
          <taskListDrags.default
            lists={lists}
            expandedTask={expandedTask}
            page={page}
            isWidgetMode={isWidgetMode}
            rows={view.pageTasks}
            isSoloMode={solo.isSoloMode}
            heldPress={late.heldPress}
            onChange={setDrags}
          />
        )}
        {!isPreview && (
          <BrainDumpHeader
            {...props}
            pages={pages}
            drag={drag}
            isSoloMode={solo.isSoloMode}
            onToggleSolo={toggleSoloMode}
            onOpenArchive={() => archive.setOpen(true)}
            onClearCompleted={
              tasks.some(({ done }) => done === true) ? operations.clearCompleted : undefined
            }
          />
        )}
        <ScrollArea
          {...listProps}
          onScroll={markScrolling}
          axis="managed"
          className={
            isInline
              ? ''
              : `-mx-2 flex min-h-0 grow scroll-pb-8 flex-col px-2 [overflow-anchor:none] ${STILL_ROWS} ${isMaximized ? '[&>ul]:mx-auto [&>ul]:w-full [&>ul]:max-w-3xl' : ''} ${isOnDashboard ? AT_TOP : ''}`
          }
        >
          {(link.isMissing || isNothingShown) && (
            <div className="m-auto">
              <ListMessage kind={message} onShowAll={isPreview ? undefined : link.clearLink} />
            </div>
          )}
          <TextDraftsContext value={view.drafts}>
            <LinkedStepContext value={link.step}>
              <TaskRows
                key={page}
                {...drag}
                tasks={view.pageTasks}
                onlyId={view.onlyId}
                expandedId={expandedTask?.id ?? null}
                linkId={link.linkId}
                isPreview={isPreview}
                actions={view.actions}
              />
            </LinkedStepContext>
          </TextDraftsContext>
          {/* The last notes fade out instead of being cut off. */}
          {!isInline && (
            <div className="pointer-events-none sticky bottom-0 h-5 shrink-0 bg-linear-to-t from-surface to-transparent" />
          )}
        </ScrollArea>
        {!isPreview && (
          <div className={`mt-3 flex flex-col gap-3 ${isOnDashboard ? ABOVE_NAVIGATION : ''}`}>
            {solo.isSoloMode && !expandedTask && solo.openCount > 1 && (
              <SoloFooter
                className={readingWidth}
                index={solo.soloIndex}
                onPick={() => {
                  // The footer stands only while more than one task is open and none is expanded,
                  // so there are at least two to pick from.
                  solo.focusRandom();
                  playSound('click');
                }}
              />
            )}
            <Composer
              ref={composer}
              className={readingWidth}
              editor={references?.Editor}
              onSubmit={operations.addTasksFromText}
              page={page}
            />
          </div>
        )}
        {archive.isOpen && (
          <TextDraftsContext value={archive.drafts}>
            <LinkedStepContext value={link.step}>
              <ArchiveView
                archivedTasks={archivedTasks}
                cancelledTasks={cancelledTasks}
                operations={operations}
                isPreview={isPreview}
                isInline={isInline}
                view={archive}
                linkId={link.linkId}
                onClearLink={link.clearLink}
                onRestore={(task) =>
                  view.followReturned(operations.restoreCancelledAsNew(task, page))
                }
                onReuse={(task) => view.followReturned(operations.reuseArchivedTask(task, page))}
                onCancel={(id) =>
                  view.followCancelled(operations.cancelTaskWithUndo(id, 'archive'))
                }
              />
            </LinkedStepContext>
          </TextDraftsContext>
        )}
      </Card>
    </TaskListReferences>
  );
}

/** Names what moves under the pointer, as the browser would otherwise style every element in the list anew. */
const STILL_ROWS = 'data-rows-moving:[&_:is(.hover-area,.quiet,.press)]:transition-none';

/**
 * On the dashboard, the composer can be used as soon as its card comes into view: it lies over the
 * notes, above the navigation bar, until the page is scrolled to its own place.
 */
const ABOVE_NAVIGATION =
  'md:sticky md:bottom-24 md:mt-0 md:bg-surface md:pt-3 md:after:absolute md:after:inset-x-0 md:after:top-full md:after:h-24 md:after:bg-surface';
/** In a low window, it would cover what stands in the middle of the list. */
const AT_TOP = '[@media(height<720px)]:*:my-0';

/**
 * Returns the classes for the first case that applies, so the order matters: an inline preview
 * beats widget mode, and widget mode beats maximized. With both `isWidgetMode` and `isMaximized`
 * true, the card gets the widget frame.
 */
function getFrame(shown: { isInline: boolean; isWidgetMode: boolean; isMaximized: boolean }) {
  if (shown.isInline) return 'border-0 bg-transparent p-0 shadow-none';
  if (shown.isWidgetMode) {
    // Smaller margins, so that even a very low window has room for a note.
    const low = '[@media(height<220px)]:py-2 [@media(height<220px)]:*:my-0';
    return `h-full overflow-hidden rounded-none border-0 shadow-none ${low}`;
  }
  // `overflow-clip` cuts off content without making the card a scroll container. With
  // `overflow-hidden`, the sticky composer would stick to the card instead of to the scrolling
  // page.
  if (!shown.isMaximized) return 'h-full overflow-clip';
  // The bottom padding is at least 20px: a safe area of 34px gives 34px, one of 0 gives 20px.
  return `overflow-hidden pb-[max(20px,env(safe-area-inset-bottom))] ${maximizedCardClass}`;
}
