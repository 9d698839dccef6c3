import { type ComponentProps, useCallback } from 'react';
import { lazyWithRetry } from '../../services/lazyWithRetry';
import type { PlaySound } from '../../services/useSound';
import type { ModuleId } from '../../ui/moduleProps';
import type { RenderModule } from '../layout/DashboardGrid';
import type { FocusModule } from '../useFocusModule';
import type { Preferences } from '../usePreferences';
import type { TimerCard } from '../useTimerCard';
import { CalendarCard, preloadCalendar } from './CalendarCard';
import { MountInTurn } from './MountInTurn';
import { TaskListCard } from './TaskListCard';
import { UnbuiltModule } from './UnbuiltModule';

const BreathCard = lazyWithRetry(() => import('./BreathCard'), 'breath-orb');
const EnergyMenuCard = lazyWithRetry(() => import('./EnergyMenuCard'), 'neuro-menu');
const NoiseStrip = lazyWithRetry(() => import('../../tools/noise/NoiseStrip'), 'noise-strip');
const FocusPill = lazyWithRetry(() => import('../../tools/timer/FocusPill'), 'focus-pill');

type ModuleRendererOptions = Pick<FocusModule, 'pendingFocus' | 'clearPendingFocus'> &
  Pick<ComponentProps<typeof CalendarCard>, 'actions' | 'toggleModuleMaximize'> & {
    preferences: Preferences;
    playSound: PlaySound;
    isZen: boolean;
    isLayoutEditing: boolean;
    timerProps: TimerCard['timerProps'];
  };

/** Gives each module what it needs of the dashboard. The task list comes first, the others in turn. */
export function useModuleRenderer({
  preferences,
  playSound,
  isZen,
  isLayoutEditing,
  timerProps,
  pendingFocus,
  clearPendingFocus,
  toggleModuleMaximize,
  actions,
}: ModuleRendererOptions): RenderModule {
  const { xpMultiplier, copyFormat, copyDatePrefix, shortcuts } = preferences;

  return useCallback(
    (id: ModuleId, isMaximized = false) => {
      if (id === 'brainDump') {
        return (
          <TaskListCard
            {...{ playSound, isZen, isMaximized, toggleModuleMaximize }}
            {...{ xpMultiplier, copyFormat, copyDatePrefix, shortcuts }}
            pendingFocus={pendingFocus === id}
            onFocusApplied={clearPendingFocus}
          />
        );
      }
      if (id === 'timer') {
        return (
          <MountInTurn preload={FocusPill.preload}>
            <FocusPill {...{ playSound, isZen, isLayoutEditing }} {...timerProps} />
          </MountInTurn>
        );
      }
      if (id === 'breath') {
        return (
          <MountInTurn preload={BreathCard.preload}>
            <BreathCard />
          </MountInTurn>
        );
      }
      if (id === 'noise') {
        return (
          <MountInTurn preload={NoiseStrip.preload}>
            <NoiseStrip playSound={playSound} />
          </MountInTurn>
        );
      }
      if (id === 'neuroMenu') {
        const menu = (
          <EnergyMenuCard {...{ playSound, isMaximized, toggleModuleMaximize, actions }} />
        );
        if (isMaximized) return menu;
        return <MountInTurn preload={EnergyMenuCard.preload}>{menu}</MountInTurn>;
      }
      const isCalendar = id === 'calendar';
      const module = isCalendar ? (
        <CalendarCard {...{ isMaximized, toggleModuleMaximize, actions }} />
      ) : (
        <UnbuiltModule id={id} />
      );
      if (isMaximized) return module;
      return <MountInTurn preload={isCalendar ? preloadCalendar : undefined}>{module}</MountInTurn>;
    },
    [
      playSound,
      isZen,
      isLayoutEditing,
      timerProps,
      pendingFocus,
      clearPendingFocus,
      toggleModuleMaximize,
      actions,
      xpMultiplier,
      copyFormat,
      copyDatePrefix,
      shortcuts,
    ],
  );
}
