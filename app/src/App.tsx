/*
 * Puts the dashboard together. `App` owns the task lists and gives them to `DashboardTasks`, while
 * `Dashboard` gets their setters alone and can sit out a change of tasks. `Dashboard` collects
 * preferences, layout, zen mode, the maximized module and the timer from hooks and joins them in
 * the desktop commands, the keys and the module renderer, so the hooks whose results are passed on
 * must run first. Dialogs and less urgent parts have their own chunks, which are loaded after the
 * first screen or when the browser is idle.
 */
import { memo, useEffect, useState } from 'react';
import { getDesktopBridge } from './bridge/pageHost';
import { Header } from './dashboard/chrome/Header';
import { Navigation } from './dashboard/chrome/Navigation';
import { TitleBarStrip } from './dashboard/chrome/TitleBarStrip';
import { useReducedEffects } from './dashboard/chrome/useReducedEffects';
import { useDesktopCommands } from './dashboard/commands/useDesktopCommands';
import { DashboardLevel } from './dashboard/DashboardLevel';
import { DialogBoundary } from './dashboard/DialogBoundary';
import { LevelUps } from './dashboard/LevelUps';
import { DashboardGrid } from './dashboard/layout/DashboardGrid';
import { MaximizedModule } from './dashboard/layout/MaximizedModule';
import { useDashboardLayout } from './dashboard/layout/useDashboardLayout';
import { useMaximizedModule } from './dashboard/layout/useMaximizedModule';
import { DashboardTasks } from './dashboard/modules/DashboardTasks';
import { useModuleRenderer } from './dashboard/modules/useModuleRenderer';
import { useDashboardKeys } from './dashboard/useDashboardKeys';
import { usePreferences } from './dashboard/usePreferences';
import { useReframerPreference } from './dashboard/useReframerPreference';
import { useShowModule } from './dashboard/useShowModule';
import { useStartUp } from './dashboard/useStartUp';
import { useTimerCard } from './dashboard/useTimerCard';
import { useZenMode } from './dashboard/useZenMode';
import { useStableFunctions } from './hooks/useStableFunctions';
import { useTheme } from './hooks/useTheme';
import { afterFirstScreen } from './services/afterFirstScreen';
import { analytics, isAccountPage } from './services/analytics';
import { lazyWithRetry } from './services/lazyWithRetry';
import { type DataTab, listenForDataTab } from './services/openDataTab';
import { useIdleImport } from './services/useIdleImport';
import { useSound } from './services/useSound';
import { SyncToast } from './sync/SyncToast';
import type { TaskListSetters } from './tasks/createStoredTaskLists';
import { useTaskActions } from './tasks/useTaskActions';
import { useTaskLists } from './tasks/useTaskLists';
import { Boundary } from './ui/Boundary';

const HelpModal = lazyWithRetry(() => import('./dashboard/settings/HelpModal'), 'help-modal', null);
// The dialog is rendered when the user opens it. Loading its code after the first screen spares
// that first opening the wait, without delaying the start.
afterFirstScreen().then(HelpModal.preload);

const DataManager = lazyWithRetry(() => import('./sync/data/DataManager'), 'data-modal', null);
afterFirstScreen().then(DataManager.preload);

const StuckMode = lazyWithRetry(() => import('./tools/stuck/StuckMode'), 'stuck-mode', null);
afterFirstScreen().then(StuckMode.preload);

/**
 * The empty block takes up room in the header while the code loads, with other heights for other
 * screens.
 */
const CognitiveReframer = lazyWithRetry(
  () => import('./tools/reframer/CognitiveReframer'),
  'cognitive-reframer',
  <div className="mt-3 h-8 max-sm:h-13 coarse:h-24" />,
  'late',
);

/**
 * Named because it is used twice, by the lazy component and by the idle import below. Both get the
 * same module, since the browser loads it once.
 */
const importZenVeil = () => import('./dashboard/chrome/ZenVeil');
const ZenVeil = lazyWithRetry(importZenVeil, 'zen-veil', null);
const importLayoutTools = () => import('./dashboard/chrome/LayoutTools');
const LayoutTools = lazyWithRetry(importLayoutTools, 'layout-popover', null);

/** Holds the tasks for all that show them. */
export function App() {
  const lists = useTaskLists();
  // `memo` compares props one by one. As long as these three stay the same functions, `Dashboard`
  // is not rendered again, even though `lists` is a new object after a change.
  const { setTasks, setArchivedTasks, setCancelledTasks } = lists;
  return (
    <DashboardTasks value={lists}>
      <Dashboard {...{ setTasks, setArchivedTasks, setCancelledTasks }} />
    </DashboardTasks>
  );
}

/**
 * Every module that the user wants to see, and what belongs to all of them. It need not render
 * whenever a task changes.
 */
const Dashboard = memo(function Dashboard(setters: TaskListSetters) {
  const preferences = usePreferences();
  const { darkMode, isMuted, xpMultiplier, shortcuts, autoHideNav } = preferences;
  useTheme(darkMode);
  useStartUp(preferences);
  const playSound = useSound(isMuted);

  const actions = useTaskActions({
    ...setters,
    playSound,
    // Ten points times the multiplier, rounded: 1.25 gives 12.5, which is reported as 13.
    onComplete: ({ subtasks }) =>
      analytics.track('task_completed', {
        xp_gained: Math.round(10 * xpMultiplier),
        has_subtasks: Boolean(subtasks?.length),
      }),
  });

  const { isZen, switchZen } = useZenMode();
  const dashboard = useDashboardLayout({ playSound });
  const { shownLayout, isLayoutEditing } = dashboard;
  const { maximizedId, windowRef, toggleModuleMaximize } = useMaximizedModule();
  // Bringing a module into sight can mean changing the layout, leaving zen mode or giving up the
  // maximized module, so this hook needs the results of all three hooks above. Its functions then
  // serve commands, keys and modules alike.
  const modules = useShowModule({ ...dashboard, switchZen, maximizedId, toggleModuleMaximize });
  const { timerProps, toggleTimer, commandTimer } = useTimerCard({ preferences, switchZen });
  const [isStuck, setStuck] = useState(false);
  const { openStuckMode } = useStableFunctions({ openStuckMode: () => setStuck(true) });
  // The preference takes the entry out of the header and the navigation. The desktop command below
  // gets `openStuckMode` either way.
  const onStuck = preferences.showStuckSOS ? openStuckMode : undefined;
  useDesktopCommands({ ...modules, ...actions, commandTimer, openStuckMode });
  useDashboardKeys({
    shortcuts,
    focusModule: modules.focusModule,
    toggleTimer,
    // Leaves one layer for each call: a maximized module first, and zen mode with the next call.
    // `maximizedId` and `isZen` are the values of this render, so the result tells whether
    // something was open before the call, although the switch has been made by then.
    leaveView() {
      if (maximizedId) toggleModuleMaximize(maximizedId);
      else switchZen(false);
      return maximizedId !== null || isZen;
    },
  });

  const renderModule = useModuleRenderer({
    ...{ preferences, playSound, isZen, toggleModuleMaximize, actions },
    ...{ isLayoutEditing, timerProps },
    ...modules,
  });
  // Empty until all six imports have arrived, because `Promise.all` waits for the last one. What
  // depends on `late` therefore appears together.
  const late = useIdleImport(async () => {
    const [contents, status, toast, update] = await Promise.all([
      import('./dashboard/chrome/DashboardTOC'),
      import('./dashboard/chrome/SyncStatusButton'),
      import('./dashboard/ImportSuccessToast'),
      import('./dashboard/update/ReloadPrompt'),
      // Whoever needs one of these sooner does not wait for the others.
      importZenVeil(),
      importLayoutTools(),
    ]);
    // The first two modules have named exports and can be spread. The other two have a default
    // export each, which would overwrite one another under the name `default`.
    return {
      ...contents,
      ...status,
      ImportSuccessToast: toast.default,
      ReloadPrompt: update.default,
    };
  });

  const hasReducedEffects = useReducedEffects();
  const [showReframer, setShowReframer] = useReframerPreference();
  // Null keeps the dialog out of the tree until it is first opened. After that, closing sets
  // false, and it stays rendered with `isOpen` off.
  const [isHelpOpen, setHelpOpen] = useState<boolean | null>(null);
  /** Null until the dialog is first opened, and false once it is closed. */
  const [dataTab, setDataTab] = useState<DataTab | false | null>(readDataTab);
  // The state setter stays the same function, so listening once is enough. What `listenForDataTab`
  // returns becomes the clean-up of the effect.
  useEffect(() => listenForDataTab(setDataTab), []);
  const [isLayoutPopoverOpen, setLayoutPopoverOpen] = useState(false);
  const closeStuckMode = () => setStuck(false);
  const closeHelp = () => setHelpOpen(false);
  // On an account page, `readDataTab` would open the dialog again after a reload, so the address
  // goes back to `/`. Replacing the entry, instead of adding one, keeps the Back button from
  // leading to the old address.
  const closeData = () => {
    setDataTab(false);
    // The next reload is about the account only if its client has not read the link yet.
    if (isAccountPage() && !location.hash) history.replaceState(history.state, '', '/');
  };

  // The zen veil and the layout tools do not depend on `late` alone: whoever needs one earlier
  // makes it render at once, and its lazy component then waits for its own code.
  return (
    <>
      <div className="min-h-dvh overflow-x-clip bg-page pb-28">
        {(late || isZen) && <ZenVeil {...{ isZen, shownLayout }} onExit={() => switchZen(false)} />}
        <TitleBarStrip />
        <main
          className={`mx-auto max-w-4xl px-4 pb-32 md:px-6 ${
            isLayoutEditing ? 'pt-24' : isZen ? 'pt-14 md:pt-20' : 'pt-6 md:pt-20'
          }`}
        >
          <Header isHidden={isZen || isLayoutEditing} onStuck={onStuck}>
            {showReframer && (
              <Boundary>
                <CognitiveReframer />
              </Boundary>
            )}
          </Header>
          <DashboardGrid {...dashboard} {...{ playSound, isZen, maximizedId, renderModule }} />
        </main>
        {late && !getDesktopBridge() && !isZen && !isLayoutEditing && !maximizedId && (
          <Boundary>
            <late.DashboardTOC items={shownLayout} />
          </Boundary>
        )}
        {!isLayoutEditing && (
          <Navigation
            {...{ isZen, isMuted, isLayoutPopoverOpen, setLayoutPopoverOpen, onStuck }}
            syncStatus={late && <late.SyncStatusButton onDecide={() => setDataTab('sync')} />}
            level={
              <Boundary>
                <DashboardLevel xpMultiplier={xpMultiplier} />
              </Boundary>
            }
            autoHide={autoHideNav}
            switchZen={hasReducedEffects ? undefined : switchZen}
            setMuted={preferences.setMuted}
            onHelp={() => setHelpOpen(true)}
          />
        )}
      </div>
      <MaximizedModule {...{ maximizedId, windowRef, renderModule }} />
      {(late || isLayoutEditing || isLayoutPopoverOpen) && (
        <DialogBoundary
          title="nav.layout"
          isOpen={isLayoutEditing || isLayoutPopoverOpen}
          onClose={() => {
            // Either state can be what holds this open, so both are reset. With one of them left
            // on, `isOpen` would stay true.
            setLayoutPopoverOpen(false);
            dashboard.setIsLayoutEditing(false);
          }}
        >
          <LayoutTools
            {...{ dashboard, playSound }}
            isPopoverOpen={isLayoutPopoverOpen}
            onPopoverClose={() => setLayoutPopoverOpen(false)}
            align={autoHideNav ? 'left' : 'center'}
          />
        </DialogBoundary>
      )}
      {isStuck && (
        <DialogBoundary title="nav.sos" isOpen onClose={closeStuckMode}>
          <StuckMode onClose={closeStuckMode} />
        </DialogBoundary>
      )}
      <Boundary>
        <LevelUps {...{ xpMultiplier, playSound }} />
      </Boundary>
      {isHelpOpen !== null && (
        <DialogBoundary title="settings.title" isOpen={isHelpOpen} onClose={closeHelp}>
          <HelpModal
            {...preferences}
            {...{ showReframer, setShowReframer }}
            isOpen={isHelpOpen}
            onClose={closeHelp}
            setShowDataModal={() => setDataTab('sync')}
          />
        </DialogBoundary>
      )}
      {dataTab !== null && (
        <DialogBoundary title="data.management" isOpen={Boolean(dataTab)} onClose={closeData}>
          <DataManager
            isOpen={Boolean(dataTab)}
            firstTab={dataTab || undefined}
            playSound={playSound}
            compressImages={preferences.compressImages}
            setCompressImages={preferences.setCompressImages}
            onClose={closeData}
          />
        </DialogBoundary>
      )}
      <SyncToast />
      {late && <late.ImportSuccessToast playSound={playSound} />}
      <Boundary>{late && <late.ReloadPrompt />}</Boundary>
    </>
  );
});

/**
 * The tab to begin with, read once as the first state. `?panel=trash` gives `trash`, `?panel=data`
 * gives `sync`, and an account page gives `sync` unless its panel names the storage or the trash.
 * Otherwise null, so no dialog is rendered.
 */
function readDataTab(): DataTab | null {
  const panel = new URLSearchParams(location.search).get('panel');
  if (panel === 'storage' || panel === 'trash') return panel;
  return isAccountPage() || panel === 'data' ? 'sync' : null;
}
