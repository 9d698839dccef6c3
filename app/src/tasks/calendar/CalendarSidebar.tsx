/*
 * Shows the selected day as a heading with its weekday and cycle phase, then groups of tasks that
 * fold, then a field for new tasks. It keeps no list or open row of its own: the groups, the open
 * key and the callbacks come from the caller, and edits go out through changes. The day as text
 * marks the element for other code to find and also restarts the rows of the day's group when it
 * changes.
 */
import type { PointerEvent, Ref, TouchEvent } from 'react';
import { useTranslation } from 'react-i18next';
import type { CycleSettings } from '../../records/cycle/cycleSettings';
import { getCyclePhaseInfo } from '../../records/cycle/getCyclePhaseInfo';
import { CollapsibleSection } from '../../ui/CollapsibleSection';
import { ScrollArea } from '../../ui/ScrollArea';
import { dateOnlyFromDate } from '../../utils/dateUtils';
import { isPhaseShown } from './cells/phaseTint';
import type { CalendarChanges } from './changes/useCalendarChanges';
import { QuickAdd } from './QuickAdd';
import { TaskGroupRows } from './rows/TaskGroupRows';
import type { SidebarGroup } from './sidebarGroups';
import { useScrollingFinger } from './view/useScrollingFinger';

type CalendarSidebarProps = {
  /**
   * Arrives as an ordinary prop and ends up on the aside element, so the caller can reach the
   * whole list.
   */
  ref: Ref<HTMLElement>;
  selected: Date;
  groups: readonly SidebarGroup[];
  cycleData: Partial<CycleSettings> | null | undefined;
  /** The open row, by the key of its item (`getCalendarItemKey`), since a task may stand in two groups. */
  expandedKey: string | null;
  /**
   * Takes the key of the row to open, or null for none. All groups share this one callback and one
   * key, so opening a row in one group closes the row that was open in another.
   */
  onExpand: (key: string | null) => void;
  changes: CalendarChanges;
  /**
   * Exposes only a focus method, so the caller can put the caret in the field without holding the
   * element itself.
   */
  quickAdd: Ref<{ focus: () => void }>;
  onAdd: (text: string) => boolean;
  onWritten: (isWritten: boolean) => void;
  isMaximized: boolean;
  /** Handlers that may start a drag. */
  pressMouse: (event: PointerEvent) => void;
  touch: (event: TouchEvent) => void;
};

/** The list beside the calendar: what is due on the selected day, and tasks that can be put on a day. */
export function CalendarSidebar({
  ref,
  selected,
  groups,
  cycleData,
  expandedKey,
  onExpand,
  changes,
  quickAdd,
  onAdd,
  onWritten,
  isMaximized,
  pressMouse,
  touch,
}: CalendarSidebarProps) {
  const { t } = useTranslation();
  const selectedDay = dateOnlyFromDate(selected);
  // These props are spread on the aside before the two drag handlers. If both ever contain the
  // same handler name, the later one replaces the earlier one instead of running along with it.
  const finger = useScrollingFinger();
  return (
    <aside
      ref={ref}
      data-calendar-sidebar={selectedDay}
      {...finger}
      onPointerDownCapture={pressMouse}
      onTouchStartCapture={touch}
      className={`flex min-h-45 min-w-0 touch-pan-y touch-pinch-zoom flex-2 flex-col gap-2 ${
        isMaximized ? '@3xl:w-64 @3xl:flex-none @4xl:w-80' : ''
      }`}
    >
      <h3 className="flex flex-wrap items-baseline gap-x-2 font-semibold text-body">
        {t('calendar.dateDisplay', { month: selected.getMonth() + 1, day: selected.getDate() })}
        <span className="font-normal text-muted text-note">
          {selected.toLocaleDateString(t('common.locale'), { weekday: 'long' })}
        </span>
        <PhaseChip date={selected} cycleData={cycleData} />
      </h3>
      {/* If the window is low, the calendar around this list scrolls too. */}
      <ScrollArea axis="managed" className="-mx-1 min-h-0 grow px-1">
        {groups.map(({ id, items }) => (
          <CollapsibleSection
            key={id}
            data-sidebar-group={id}
            title={t(`calendar.sidebar.${id}`)}
            trailing={<span className="text-muted tabular-nums">{items.length}</span>}
            defaultOpen={id === 'day'}
          >
            {/* The key changes with the day, so that its list starts with the first rows. */}
            <TaskGroupRows
              key={id === 'day' ? selectedDay : id}
              items={items}
              expandedKey={expandedKey}
              onExpand={onExpand}
              selectedDay={selectedDay}
              changes={changes}
            />
          </CollapsibleSection>
        ))}
      </ScrollArea>
      <div className="sticky bottom-0 bg-surface">
        <QuickAdd ref={quickAdd} onAdd={onAdd} onWritten={onWritten} />
      </div>
    </aside>
  );
}

type PhaseChipProps = Pick<CalendarSidebarProps, 'cycleData'> & { date: Date };

/**
 * Renders nothing when the settings do not call for a phase or when no phase can be worked out for
 * the date, so the heading can include it without a check of its own.
 */
function PhaseChip({ date, cycleData }: PhaseChipProps) {
  const { t } = useTranslation();
  // This check stands after useTranslation, because hooks have to run in the same order at each
  // render. It also rules out null and undefined settings, which the destructuring below could not
  // take.
  if (!isPhaseShown(cycleData)) return null;
  const { startDate, cycleLength, periodLength, hasPMS, hasPCOS, irregular } = cycleData;
  // The arguments go by position, and t stands between hasPCOS and irregular, unlike in the
  // destructuring above. Swapping two of the flags would give a wrong phase without an error.
  const info = getCyclePhaseInfo(
    date,
    startDate,
    cycleLength,
    periodLength,
    hasPMS,
    hasPCOS,
    t,
    irregular,
  );
  // The color is looked up by phaseKey, while the text shown is info.phase, so a translated name
  // does not affect the color.
  return (
    info && (
      <span
        className={`rounded-full px-2 py-0.5 font-medium text-hint ${PHASE_COLORS[info.phaseKey]}`}
      >
        {info.phase}
      </span>
    )
  );
}

/**
 * The keys have to match the values of phaseKey; one without an entry would put the word undefined
 * in the class list. The class names are written out in full because Tailwind finds them by
 * scanning the source text, and names put together at run time would get no styles.
 */
const PHASE_COLORS = {
  menstrual: 'bg-rose-50 text-rose-700 dark:bg-rose-900/30 dark:text-rose-300',
  follicular: 'bg-emerald-50 text-emerald-700 dark:bg-emerald-900/30 dark:text-emerald-300',
  ovulatory: 'bg-amber-50 text-amber-700 dark:bg-amber-900/30 dark:text-amber-300',
  luteal_stable: 'bg-indigo-50 text-indigo-700 dark:bg-indigo-900/30 dark:text-indigo-300',
  luteal_pms: 'bg-purple-50 text-purple-700 dark:bg-purple-900/30 dark:text-purple-300',
  unknown: 'bg-slate-100 text-slate-600 dark:bg-slate-700 dark:text-slate-300',
};
