import { type ComponentProps, useCallback } from 'react';
import type { PlaySound } from '../../services/useSound';
import type { ModuleId } from '../../ui/moduleProps';
import type { RenderModule } from '../layout/DashboardGrid';
import type { FocusModule } from '../useFocusModule';
import type { Preferences } from '../usePreferences';
import { CalendarCard, preloadCalendar } from './CalendarCard';
import { MountInTurn } from './MountInTurn';
import { TaskListCard } from './TaskListCard';
import { UnbuiltModule } from './UnbuiltModule';

type ModuleRendererOptions = Pick<FocusModule, 'pendingFocus' | 'clearPendingFocus'> &
  Pick<ComponentProps<typeof CalendarCard>, 'actions' | 'toggleModuleMaximize'> & {
    preferences: Preferences;
    playSound: PlaySound;
    isZen: boolean;
  };

/** Gives each module what it needs of the dashboard. The task list comes first, the others in turn. */
export function useModuleRenderer({
  preferences,
  playSound,
  isZen,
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
