/*
 * Lists what happens at the start and at a quit, as named steps that `startShell` runs. Start
 * steps are awaited one after the other, and many put their result on `shell`, where later steps
 * and parts find it. Quit steps are all called in one go, so each has to do its urgent work before
 * its first wait. A step that throws is logged and the next one still runs, so no step can rely on
 * an earlier one having succeeded.
 */
import { createEdgeDock } from '../dock/create-edge-dock';
import type { DesktopPreferences } from '../files/desktop-preferences';
import { loadIslandWindow, startHaptics } from '../native/start-natives';
import { createNoteSender } from '../notes/start-notes';
import type { Stop } from '../runtime/desktopRuntime';
import { createTaskService, createWriteBridge, startWriteBridge } from '../tasks/start-tasks';
import type { Shell } from './shell';

/** One step of the start or of a quit. The steps run in the order of their list. */
export type Step = { name: string; run: () => unknown };

/**
 * After this time, the main window is shown again in front of the restored widgets, which may stay
 * above all others.
 */
const SHOW_AGAIN_MS = 300;
const FIRST_UPDATE_CHECK_MS = 5000;
const FIRST_SNAPSHOT_MS = 3000;
const TAVRIN_DATA_SNAPSHOT_INTERVAL_MS = 30_000;

export function getStartSteps(shell: Shell): Step[] {
  const { runtime, logDesktop } = shell;
  const { application, clock } = runtime;
  // Shared by the steps below. Both are set by "apply launch preferences", which therefore has to
  // stay before the main window and the widgets.
  let preferences: DesktopPreferences;
  let shouldLaunchHidden = false;

  return [
    {
      name: 'log the start',
      run: () =>
        logDesktop('info', 'Desktop app starting', {
          packaged: application.isPackaged,
          platform: application.platform,
          version: application.version,
        }),
    },
    {
      name: 'apply launch preferences',
      run() {
        preferences = shell.applyLaunchPreferences();
        // All three have to hold. If that step fails, the value stays false and the window is
        // shown.
        shouldLaunchHidden =
          application.isPackaged &&
          application.wasOpenedAtLogin() &&
          Boolean(preferences.openAsHiddenOnLogin);
      },
    },
    { name: 'set the application menu', run: () => shell.setApplicationMenu() },
    { name: 'register session interceptors', run: () => shell.registerSessionInterceptors() },
    {
      name: 'create the main window',
      // Even for a hidden launch the window is created, because the user's data is read through
      // its page.
      run: () => shell.createMainWindow({ showWindow: !shouldLaunchHidden }),
    },
    {
      name: 'load the widget layouts',
      run: () => shell.widgetWindowManager.loadLayoutMemory(),
    },
    {
      name: 'restore widgets',
      run() {
        if (!preferences.restoreWidgets) return;
        // Caught here to log a message of its own; the step then counts as done.
        try {
          shell.widgetWindowManager.restoreWidgets();
        } catch (error) {
          const { message } = error as Error;
          logDesktop('error', 'Failed to restore widgets during startup', { message });
        }
      },
    },
    {
      name: 'show the main window again',
      run() {
        if (shouldLaunchHidden || !shell.mainWindow) return;
        // The step doesn't wait for the timer, so the following ones go on meanwhile.
        clock.after(SHOW_AGAIN_MS, () => {
          // Checked again, since the window may have gone in the meantime. `showMainWindow` would
          // then create a new one.
          if (shell.mainWindow) shell.showMainWindow();
        });
      },
    },
    { name: 'create the tray', run: () => shell.createTray() },
    { name: 'register channels', run: () => shell.registerIpcHandlers() },
    { name: 'deliver waiting commands', run: () => void shell.deliverWaitingCommands() },
    // The next three steps have an effect on macOS only.
    {
      name: 'create the haptics helper',
      run() {
        shell.haptics = startHaptics(shell);
      },
    },
    {
      name: 'load the island placement',
      // The start waits for this, so that the placement is set before the edge dock is created in
      // the next step.
      async run() {
        shell.placeIslandWindow = await loadIslandWindow(shell);
      },
    },
    {
      name: 'create the edge dock',
      run() {
        shell.edgeDock = createEdgeDock(shell);
        shell.edgeDock?.restore();
      },
    },
    {
      name: 'start the snapshot loop',
      run() {
        // What is kept is the function that ends the loop; a quit step calls it.
        shell.tavrinDataSnapshotTimer = startTavrinDataSnapshotLoop(shell);
      },
    },
    {
      name: 'create the task service',
      run() {
        shell.taskService = createTaskService(shell);
      },
    },
    {
      name: 'create the note sender',
      // Comes after the task service, so that `shell.taskService` is already set when the sender
      // is created.
      run() {
        shell.sendDesktopNote = createNoteSender(shell);
      },
    },
    {
      name: 'create the write bridge',
      run() {
        shell.writeBridge = createWriteBridge(shell);
      },
    },
    { name: 'start the write bridge', run: () => void startWriteBridge(shell) },
    {
      name: 'register global shortcuts',
      run() {
        // Taken keys come back as a result and not as an exception, so the step has to log them
        // itself.
        const result = shell.registerGlobalShortcuts();
        if (result.success) return;
        logDesktop('error', 'Failed to register desktop shortcut', result);
        shell.tellTakenShortcuts();
      },
    },
    { name: 'initialize the update client', run: () => shell.initializeAutoUpdater() },
    {
      name: 'check for updates',
      run() {
        const { isPackaged, isStoreBuild } = application;
        // Only a packaged build from outside a store looks for updates, 5 seconds after this step.
        // All others just log why they don't.
        if (isPackaged && !isStoreBuild) {
          clock.after(FIRST_UPDATE_CHECK_MS, () => void shell.checkForAppUpdates());
          return;
        }
        const meta = { packaged: isPackaged, mas: isStoreBuild };
        logDesktop('info', 'Auto-update disabled for current build', meta);
      },
    },
    {
      name: 'listen for activation',
      run() {
        application.on('activate', () => {
          // A click on the edge dock activates the application, too.
          if (!shell.edgeDock?.isHandlingActivation()) shell.showMainWindow();
        });
        application.on('secondStart', () => shell.showMainWindow());
      },
    },
  ];
}

/** No step waits for what it has started, since the process ends when the windows have closed. */
export function getQuitSteps(shell: Shell): Step[] {
  // A quit can come before the start has finished. Parts that a start step creates may then still
  // be null, hence the optional calls.
  return [
    {
      name: 'mark the shell as quitting',
      run() {
        // Has to be first. From here on the main window no longer cancels its closing, storage
        // requests open no new window, and the remaining start steps are skipped.
        shell.isQuitting = true;
      },
    },
    { name: 'log the quit', run: () => shell.logDesktop('info', 'Desktop app quitting') },
    { name: 'dispose of the edge dock', run: () => shell.edgeDock?.dispose() },
    { name: 'dispose of the haptics helper', run: () => shell.haptics?.dispose() },
    {
      name: 'stop the snapshot loop',
      run() {
        // Clearing the field keeps a repeated quit from stopping the loop twice.
        shell.tavrinDataSnapshotTimer?.();
        shell.tavrinDataSnapshotTimer = null;
      },
    },
    { name: 'write the last snapshot', run: () => void shell.writeTavrinDataSnapshot() },
    { name: 'disconnect other servers', run: () => shell.mcpClientManager?.disconnectAll() },
    { name: 'stop the write bridge', run: () => void shell.writeBridge?.stop() },
    { name: 'unregister global shortcuts', run: () => shell.runtime.shortcuts.unregisterAll() },
    { name: 'save the quick-add window', run: () => shell.saveQuickAddWindowState() },
    { name: 'save the main window', run: () => shell.saveMainWindowState() },
  ];
}

/** Writes a snapshot now and then. The first one waits until the page has had time for its first screen. */
function startTavrinDataSnapshotLoop({ runtime, writeTavrinDataSnapshot }: Shell): Stop {
  // Taking the method out of `shell` works here because the loop starts long after all parts were
  // added.
  const write = () => void writeTavrinDataSnapshot();
  const stops = [
    runtime.clock.after(FIRST_SNAPSHOT_MS, write),
    runtime.clock.every(TAVRIN_DATA_SNAPSHOT_INTERVAL_MS, write),
  ];
  // Stops both timers, as a quit within the first 3 seconds finds the first write still pending.
  return () => {
    for (const stop of stops) stop();
  };
}
