import { useDesktopCommands } from './dashboard/commands/useDesktopCommands';
import { ImportSuccessToast } from './dashboard/ImportSuccessToast';
import { DashboardGrid } from './dashboard/layout/DashboardGrid';
import { MaximizedModule } from './dashboard/layout/MaximizedModule';
import { useDashboardLayout } from './dashboard/layout/useDashboardLayout';
import { useMaximizedModule } from './dashboard/layout/useMaximizedModule';
import { DashboardTasks } from './dashboard/modules/DashboardTasks';
import { useModuleRenderer } from './dashboard/modules/useModuleRenderer';
import { useDashboardKeys } from './dashboard/useDashboardKeys';
import { useFocusModule } from './dashboard/useFocusModule';
import { useLevel } from './dashboard/useLevel';
import { usePreferences } from './dashboard/usePreferences';
import { useStartUp } from './dashboard/useStartUp';
import { useZenMode } from './dashboard/useZenMode';
import { useTheme } from './hooks/useTheme';
import { analytics } from './services/analytics';
import { useIdleImport } from './services/useIdleImport';
import { useSound } from './services/useSound';
import { SyncToast } from './sync/SyncToast';
import { useTaskActions } from './tasks/useTaskActions';
import { useTaskLists } from './tasks/useTaskLists';

/** The dashboard: every module that the user wants to see, and what belongs to all of them. */
export function App() {
  const preferences = usePreferences();
  const { darkMode, isMuted, xpMultiplier, shortcuts } = preferences;
  useTheme(darkMode);
  useStartUp(preferences);
  const playSound = useSound(isMuted);

  const lists = useTaskLists();
  const actions = useTaskActions({
    ...lists,
    playSound,
    onComplete: ({ subtasks }) =>
      analytics.track('task_completed', {
        xp_gained: Math.round(10 * xpMultiplier),
        has_subtasks: Boolean(subtasks?.length),
      }),
  });
  useLevel({ ...lists, xpMultiplier, onLevelUp: () => playSound('levelup') });

  const { isZen, switchZen } = useZenMode();
  const dashboard = useDashboardLayout({ playSound });
  const { maximizedId, windowRef, toggleModuleMaximize } = useMaximizedModule();
  const focus = useFocusModule({ ...dashboard, switchZen, maximizedId, toggleModuleMaximize });
  useDesktopCommands({ ...focus, ...actions });
  useDashboardKeys({
    shortcuts,
    focusModule: focus.focusModule,
    leaveView() {
      if (maximizedId) toggleModuleMaximize(maximizedId);
      else switchZen(false);
      return maximizedId !== null || isZen;
    },
  });

  const renderModule = useModuleRenderer({
    ...{ preferences, playSound, isZen, toggleModuleMaximize, actions },
    ...focus,
  });
  const reloadPrompt = useIdleImport(() => import('./dashboard/update/ReloadPrompt'));

  return (
    <DashboardTasks value={lists}>
      <main className="mx-auto max-w-4xl px-4 pt-6 pb-32 md:px-6 md:pt-20">
        <h1 className="mb-8 font-extrabold text-brand">Tavrin</h1>
        <DashboardGrid {...dashboard} {...{ playSound, isZen, maximizedId, renderModule }} />
      </main>
      <MaximizedModule {...{ maximizedId, windowRef, renderModule }} />
      <ImportSuccessToast playSound={playSound} />
      <SyncToast />
      {reloadPrompt && <reloadPrompt.default />}
    </DashboardTasks>
  );
}
