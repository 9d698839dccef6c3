/*
 * Joins the stored task lists, the place the calendar is turned to and the drag and swipe
 * gestures, and hands the results to the header, the pane of days and the sidebar. Two versions of
 * the lists run side by side: the days and the sidebar draw the shown ones, while changes are made
 * against the stored ones. Pointer, key and drop events inside the card call showNext in the
 * capture phase, before the handlers deeper in the tree act on what is drawn. Each change of page
 * or day goes through changePlace, mostly as a rule that computes the next place from the current
 * one.
 */
import { useEffect, useMemo, useRef } from 'react';
import { useStableFunctions } from '../../hooks/useStableFunctions';
import { useToday } from '../../hooks/useToday';
import { asTaskList } from '../../records/task/task';
import { Card, maximizedCardClass } from '../../ui/Card';
import { ScrollArea } from '../../ui/ScrollArea';
import { TaskListReferences } from '../braindump/TaskListReferences';
import { useDragAutoScroll } from '../drag/useDragAutoScroll';
import { useScheduleMouseDrag } from '../drag/useScheduleMouseDrag';
import { useScheduleTouchDrag } from '../drag/useScheduleTouchDrag';
import { useArchivedSteps } from '../pieces/newSteps';
import { TextDraftsContext, useTextDrafts, useUnsavedTexts } from '../pieces/useTextDrafts';
import { useKeptTasks } from '../useKeptTasks';
import { useListsAtRest } from '../useListsAtRest';
import { useTaskList } from '../useTaskList';
import { CalendarPane } from './CalendarPane';
import { CalendarSidebar } from './CalendarSidebar';
import type { CalendarProps } from './calendarProps';
import { useCalendarChanges } from './changes/useCalendarChanges';
import { CalendarHeader } from './header/CalendarHeader';
import { type CalendarPlace, selectDay, turnPage } from './view/calendarPlace';
import { useCalendarDays } from './view/useCalendarDays';
import { useCalendarPlace } from './view/useCalendarPlace';
import { useCalendarSize } from './view/useCalendarSize';
import { useSidebar } from './view/useSidebar';
import { useSwipePaging } from './view/useSwipePaging';
import { useWrittenTask } from './view/useWrittenTask';

/** The calendar with the tasks on the days when they are due, and beside it a list of tasks. */
export default function CalendarModule(props: CalendarProps) {
  const { isMaximized = false, isWidgetMode = false, cycleData } = props;
  const { toggleMaximize, titleControl } = props;
  const root = useRef<HTMLElement>(null);
  // The memo keeps the same list object for as long as the prop is the same, so the memos and
  // hooks that depend on it do not start over at each render.
  const storedTasks = useMemo(() => asTaskList(props.tasks), [props.tasks]);
  const storedArchive = useMemo(() => asTaskList(props.archivedTasks), [props.archivedTasks]);
  // The calendar does not show cancelled tasks, but links lead to them, and another window may
  // cancel a task while the user edits it here.
  const [cancelledTasks] = useTaskList('nefo-cancelled-tasks');
  const [tasks, archivedTasks] = useKeptTasks(root, storedTasks, storedArchive, cancelledTasks);

  const pane = useRef<HTMLDivElement>(null);
  // The hooks stand inside an object literal, but they still run once per render and in the same
  // order. The object is new each time, while the refs in it stay the same. CalendarPane attaches
  // them, and useSwipePaging reads them.
  const layers = {
    grid: useRef<HTMLDivElement>(null),
    names: useRef<HTMLDivElement>(null),
    hours: useRef<HTMLDivElement>(null),
  };

  // This ref is shared by the place, the sidebar and selectDate below. While its current value is
  // not null, selectDate leaves the day alone.
  const written = useWrittenTask();
  const [place, changePlace] = useCalendarPlace(props, written);
  const today = useToday();
  // The days may still show older lists. Changes always start from the newest ones.
  const [[shownTasks, shownArchive], showNext] = useListsAtRest(
    useUnsavedTexts(tasks),
    useUnsavedTexts(archivedTasks),
  );
  useEffect(() => {
    // Whoever makes the large calendar small in mid-sentence goes on writing in the card, in the same text.
    const prepare = ({ target }: Event) =>
      (target as Element).closest('.module-title-toggle') && showNext();
    window.addEventListener('pointerdown', prepare, true);
    // Removal needs the same function and the same capture flag as the registration. Without the
    // flag the listener would stay on the window after the calendar is gone.
    return () => window.removeEventListener('pointerdown', prepare, true);
  }, [showNext]);
  const days = useCalendarDays(shownTasks, shownArchive);
  const size = useCalendarSize(root, { place, isMaximized, isWidgetMode });
  // The spread comes first, so that the lists from asTaskList replace the raw ones in props. These
  // are the stored lists, not the shown ones, which may be behind.
  const changes = useCalendarChanges({
    ...props,
    tasks: storedTasks,
    archivedTasks: storedArchive,
    cancelledTasks,
    selectedDate: place.selected,
    selectDate(date) {
      // Another day would take away the row in which the user is writing.
      if (written.current === null) changePlace((place) => selectDay(place, date));
    },
    moduleRef: root,
  });
  const allTasks = useMemo(() => [...tasks, ...archivedTasks], [tasks, archivedTasks]);
  // Saves a draft by the part of the task it belongs to. A date goes to saveDueDateEdit and a step
  // to saveSubtaskEdit, where record.id is the id of the step and taskId that of its task: step s1
  // of task a is saved with ('a', 's1', text, record). Whatever is left counts as a title.
  const drafts = useTextDrafts('calendar', allTasks, ({ taskId, part, record, text }) => {
    if (part === 'date') return changes.saveDueDateEdit(taskId, text, record);
    return part === 'step'
      ? changes.saveSubtaskEdit(taskId, record.id, text, record)
      : changes.saveTaskTitleEdit(taskId, text, record);
  });
  useArchivedSteps({ tasks, archivedTasks, cancelledTasks }, changes.addCalendarSubtask);
  // Later entries win here, so the sidebar gets the shown tasks in place of props.tasks and lists
  // the same state as the days beside it.
  const sidebar = useSidebar({
    ...props,
    ...days,
    isMaximized,
    place,
    changePlace,
    tasks: shownTasks,
    today,
    written,
  });

  const endSwipe = useSwipePaging({
    pane,
    layers: [layers.grid, layers.names, layers.hours],
    place,
    isNarrow: size.isNarrow,
    changePlace,
  });
  // Both drag handlers go to the pane and to the sidebar, so a drag can start from a day as well
  // as from the list.
  const pressMouse = useScheduleMouseDrag(isWidgetMode);
  const touch = useScheduleTouchDrag();
  // At the edge, a month turns by a whole page, and the other views move by adding the direction
  // to pulled: with pulled at 2 and a direction of 1, it becomes 3. Both are rules on the current
  // place, so several calls in a row add up.
  useDragAutoScroll(pane, (direction) =>
    changePlace((place) =>
      place.view === 'month'
        ? turnPage(place, direction)
        : { ...place, pulled: place.pulled + direction },
    ),
  );

  const { turn, toggleSidebar } = useStableFunctions({
    turn(rule: (place: CalendarPlace) => CalendarPlace) {
      // A swipe is ended before the place changes, so that a turn from the header does not compete
      // with a gesture that is still moving the layers.
      endSwipe();
      changePlace(rule);
    },
    toggleSidebar: sidebar.toggle,
  });
  // BESIDE is declared further down as a const. That works because it is read only when the
  // component renders, after the whole module has been evaluated.
  const beside = BESIDE[isMaximized ? 'maximized' : 'card'];

  return (
    <Card
      ref={root}
      data-calendar-module
      onPointerDownCapture={showNext}
      onKeyDownCapture={showNext}
      onDropCapture={showNext}
      data-edge-module-surface={isWidgetMode || undefined}
      className={`flex flex-col overflow-hidden ${getFrame(isMaximized, isWidgetMode)}`}
    >
      <div
        className={`flex min-h-0 grow flex-col ${isWidgetMode ? 'p-[clamp(12px,3cqi,28px)]' : ''}`}
      >
        <CalendarHeader
          isMaximized={isMaximized}
          toggleMaximize={toggleMaximize}
          titleControl={titleControl}
          place={place}
          changePlace={turn}
          isSidebarOpen={sidebar.isShown}
          onToggleSidebar={toggleSidebar}
        />
        <ScrollArea
          axis="managed"
          // Leaves room for the focus rings of controls at the edge. In a low window, the field for new tasks
          // stays at the end, and must not cover the caret.
          className={`-mx-1 flex min-h-0 grow scroll-pb-16 flex-col gap-4 px-1 ${beside.body}`}
        >
          <TaskListReferences lists={{ tasks, archivedTasks, cancelledTasks }} toggleTask={null}>
            <div
              ref={pane}
              data-calendar-gesture-surface
              onPointerDownCapture={pressMouse}
              onTouchStartCapture={touch}
              style={{ height: size.monthHeight }}
              className={`flex min-w-0 shrink-0 flex-col ${beside.pane} ${getPaneFrame(place, size.isNarrow)}`}
            >
              <CalendarPane
                layers={layers}
                place={place}
                today={today}
                days={days}
                cycleData={cycleData}
                isWidgetMode={isWidgetMode}
                changes={changes}
                isDetailed={size.isDetailed}
                actions={sidebar.actions}
              />
            </div>
            {sidebar.isShown && (
              <TextDraftsContext value={drafts}>
                <CalendarSidebar
                  {...sidebar.listProps}
                  cycleData={cycleData}
                  changes={changes}
                  isMaximized={isMaximized}
                  pressMouse={pressMouse}
                  touch={touch}
                />
              </TextDraftsContext>
            )}
          </TaskListReferences>
        </ScrollArea>
      </div>
    </Card>
  );
}

/** Places the list beside the days where there is room for both. */
const BESIDE = {
  maximized: { body: '@3xl:flex-row @3xl:gap-6', pane: '@3xl:flex-1' },
  card: { body: '@sm:flex-row', pane: '@sm:flex-3' },
};

/**
 * A month gets no classes here, since its height comes from the style of the pane. The other views
 * leave vertical panning and pinch zoom to the browser, which keeps sideways movement free for
 * swiping between pages.
 */
function getPaneFrame({ view }: CalendarPlace, isNarrow: boolean): string {
  if (view === 'month') return '';
  const pulls = 'touch-pan-y touch-pinch-zoom overscroll-x-contain';
  // Beside the list, the hours take all the height there is.
  if (view === 'days') return `${pulls} h-[clamp(24rem,70dvh,52rem)] @3xl:h-auto @3xl:min-h-96`;
  // For a week, only a narrow pane has a fixed height. In a window 800px high, 45dvh is 360px,
  // which lies between 16rem (256px) and 24rem (384px at the usual 16px root size) and is used as
  // it is.
  return isNarrow ? `${pulls} h-[clamp(16rem,45dvh,24rem)]` : pulls;
}

/**
 * Widget mode is checked first, so it decides the frame even when isMaximized is also set.
 */
function getFrame(isMaximized: boolean, isWidgetMode: boolean): string {
  if (isWidgetMode) return 'h-full rounded-none border-0 p-0 shadow-none';
  return isMaximized ? maximizedCardClass : 'h-full';
}
