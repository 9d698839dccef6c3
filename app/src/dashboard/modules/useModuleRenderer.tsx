/*
 * Builds the function with which the dashboard grid turns a module's id into its element. The
 * element is wrapped in a `ModuleBoundary` and, unless it must show at once, in a `MountInTurn`,
 * which waits for its turn and calls the module's preload. Task lists are not among the options:
 * the modules that need them read the context, so a changed task does not change the render
 * function.
 */
import { type ComponentProps, useCallback } from 'react';
import type { ModuleId } from '../../records/layout/layoutItems';
import { lazyWithRetry } from '../../services/lazyWithRetry';
import type { PlaySound } from '../../services/useSound';
import type { RenderModule } from '../layout/DashboardGrid';
import type { Preferences } from '../usePreferences';
import type { ShowModule } from '../useShowModule';
import type { TimerCard } from '../useTimerCard';
import { CalendarCard, preloadCalendar } from './CalendarCard';
import { ModuleBoundary } from './ModuleBoundary';
import { MountInTurn } from './MountInTurn';
import { TaskListCard } from './TaskListCard';

/**
 * These modules are split from the main bundle. `TaskListCard` and `CalendarCard` are imported
 * directly, because they are thin and load their own large parts lazily.
 */
const PasteBoardCard = lazyWithRetry(() => import('./PasteBoardCard'), 'paste-board');
const BreathCard = lazyWithRetry(() => import('./BreathCard'), 'breath-orb');
const CycleCard = lazyWithRetry(() => import('./CycleCard'), 'cycle-tracker');
const EnergyMenuCard = lazyWithRetry(() => import('./EnergyMenuCard'), 'neuro-menu');
const NoiseStrip = lazyWithRetry(() => import('../../tools/noise/NoiseStrip'), 'noise-strip');
const FocusPill = lazyWithRetry(() => import('../../tools/timer/FocusPill'), 'focus-pill');

/**
 * What `MountInTurn` runs before it mounts a module. It passes the task lists, which
 * `preloadCalendar` needs to read its items ahead. The task list has no entry, as its code starts
 * to load when `TaskListCard` is imported. A module without an entry just waits for its turn.
 */
const PRELOADS: Partial<Record<ModuleId, ComponentProps<typeof MountInTurn>['preload']>> = {
  timer: FocusPill.preload,
  noise: NoiseStrip.preload,
  breath: BreathCard.preload,
  cycle: CycleCard.preload,
  neuroMenu: EnergyMenuCard.preload,
  calendar: preloadCalendar,
  pasteboard: PasteBoardCard.preload,
};

type ModuleRendererOptions = Pick<
  ShowModule,
  'pendingFocus' | 'clearPendingFocus' | 'leaveBoardRef'
> &
  Pick<ComponentProps<typeof CalendarCard>, 'actions' | 'toggleModuleMaximize'> & {
    preferences: Preferences;
    playSound: PlaySound;
    isZen: boolean;
    isLayoutEditing: boolean;
    timerProps: TimerCard['timerProps'];
  };

/** Returns the function that renders a module. The task list comes first, the others one by one. */
export function useModuleRenderer({
  preferences,
  playSound,
  isZen,
  isLayoutEditing,
  timerProps,
  pendingFocus,
  clearPendingFocus,
  leaveBoardRef,
  toggleModuleMaximize,
  actions,
}: ModuleRendererOptions): RenderModule {
  // Taken apart here so that the callback depends on the single values. A new `preferences` object
  // with equal values then keeps the same render function.
  const { xpMultiplier, copyFormat, copyDatePrefix, shortcuts } = preferences;
  const { darkMode, compressImages, copyWithNote } = preferences;

  // A new identity of this function makes the grid's modules render again, so whatever the
  // callback reads must be in the list below, and the objects and functions among it should be
  // stable.
  return useCallback(
    (id: ModuleId, isMaximized = false) => {
      // Elements for all ids are created on each call, but just the one picked by `[id]` is
      // rendered, and creating an element does not run its component. `pendingFocus === id` relies
      // on that: in the element that is used, `id` is the module's own. The board gets no
      // `isMaximized`, because it keeps its full screen in its own state.
      const module = {
        brainDump: (
          <TaskListCard
            playSound={playSound}
            isZen={isZen}
            isMaximized={isMaximized}
            toggleModuleMaximize={toggleModuleMaximize}
            xpMultiplier={xpMultiplier}
            copyFormat={copyFormat}
            copyDatePrefix={copyDatePrefix}
            shortcuts={shortcuts}
            pendingFocus={pendingFocus === id}
            onFocusApplied={clearPendingFocus}
          />
        ),
        timer: (
          <FocusPill
            playSound={playSound}
            isZen={isZen}
            isLayoutEditing={isLayoutEditing}
            {...timerProps}
          />
        ),
        noise: <NoiseStrip playSound={playSound} />,
        breath: <BreathCard />,
        cycle: <CycleCard />,
        neuroMenu: (
          <EnergyMenuCard
            playSound={playSound}
            isMaximized={isMaximized}
            toggleModuleMaximize={toggleModuleMaximize}
            actions={actions}
          />
        ),
        pasteboard: (
          <PasteBoardCard
            playSound={playSound}
            isLayoutEditing={isLayoutEditing}
            darkMode={darkMode}
            compressImages={compressImages}
            copyWithNote={copyWithNote}
            shortcuts={shortcuts}
            leaveBoardRef={leaveBoardRef}
            pendingFocus={pendingFocus === id}
            onFocusApplied={clearPendingFocus}
          />
        ),
        calendar: (
          <CalendarCard
            isMaximized={isMaximized}
            toggleModuleMaximize={toggleModuleMaximize}
            actions={actions}
          />
        ),
      }[id];
      // A maximized module is what the user is looking at, and the queue of the others begins with
      // the task list, so neither may wait. For example, `timer` in the grid goes through
      // `MountInTurn`, but `timer` maximized renders directly.
      const isFirst = isMaximized || id === 'brainDump';
      return (
        <ModuleBoundary id={id} isMaximized={isMaximized}>
          {isFirst ? module : <MountInTurn preload={PRELOADS[id]}>{module}</MountInTurn>}
        </ModuleBoundary>
      );
    },
    [
      playSound,
      isZen,
      isLayoutEditing,
      timerProps,
      pendingFocus,
      clearPendingFocus,
      leaveBoardRef,
      toggleModuleMaximize,
      actions,
      xpMultiplier,
      copyFormat,
      copyDatePrefix,
      shortcuts,
      darkMode,
      compressImages,
      copyWithNote,
    ],
  );
}
