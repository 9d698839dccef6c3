/*
 * Runs the update checks and turns the client's events into log entries and message boxes. A
 * packaged build that gets repairs hands its checks to the delta updates; the other eligible
 * builds share one client, which is created on first need and listened to once. Beside it stand
 * the running check and a flag that tells whether a user waits for the outcome. The event
 * listeners read this flag when an event arrives, so a user who joins an automatic check still
 * hears its result.
 */
import type { Shell, UpdateResult, UpdatesPart } from '../main/shell';
import type { Application, Clock } from '../runtime/desktopRuntime';
import { getDesktopUiStrings, interpolateDesktopMessage } from '../texts/desktop-locale';
import {
  createAutoUpdateLogMeta,
  extractReleaseNotesText,
  formatAutoUpdateVersion,
  shouldEnableAutoUpdates,
} from './auto-updater';
import { createDeltaUpdates, type DeltaUpdatesDeps } from './delta-updates';
import { createFullUpdater, type FullUpdaterDeps } from './full-updater';
import { createMessageBox, type MessageBoxDeps } from './message-box';
import type { UpdateClient, UpdateLogger } from './update-client';

/**
 * Index into texts.downloadedButtons, so the button that installs has to stay second in the texts
 * of each language. Index 0 is the answer of a cancelled question.
 */
const INSTALL_NOW = 1;

type Deps = Pick<Shell, 'logDesktop'> &
  MessageBoxDeps &
  DeltaUpdatesDeps &
  FullUpdaterDeps & {
    runtime: {
      application: Pick<Application, 'isPackaged' | 'isStoreBuild'>;
      clock: Pick<Clock, 'after'>;
    };
  };

/**
 * Looks for updates: repairs on macOS with Apple's processors, and whole new versions in all other
 * builds.
 */
export function createUpdates(
  shell: Deps,
  createClient: (shell: FullUpdaterDeps) => UpdateClient = createFullUpdater,
): UpdatesPart {
  const { logDesktop, runtime } = shell;
  const { application, clock } = runtime;
  // A Mac with another architecture, such as x64, uses the client like Windows does.
  const getsRepairs = application.platform === 'darwin' && application.arch === 'arm64';
  const texts = getDesktopUiStrings(application.locale).updates;
  const showAutoUpdateMessageBox = createMessageBox(shell);
  const checkForDeltaUpdates = createDeltaUpdates(shell, showAutoUpdateMessageBox);

  // Stays null in builds that get repairs.
  let client: UpdateClient | null = null;
  // Set only while a check runs, so that a second caller gets the same promise.
  let autoUpdateCheckPromise: Promise<UpdateResult> | null = null;
  // Whether a user has asked for the running check, or joined it.
  let manualUpdateCheckPending = false;

  function initializeAutoUpdater() {
    // Each check calls this again. Without the guard, a second client would be created and
    // listened to, too.
    if (getsRepairs || client) return;
    client = createClient(shell);
    client.logger = createAutoUpdaterLogger();
    // A found version is loaded without a question; the user first gets a choice when the download
    // is complete.
    client.autoDownload = true;
    client.autoInstallOnAppQuit = true;
    client.allowPrerelease = false;
    listen(client);
  }

  // The parameter hides the outer variable, which TypeScript would take for possibly null inside
  // the callbacks.
  function listen(client: UpdateClient) {
    client.on('checking', () => logDesktop('info', 'Auto-update: checking for updates'));
    client.on('available', (info) => {
      logDesktop('info', 'Auto-update: update available', createAutoUpdateLogMeta(info));
      const detail = withVersion(texts.availableMessage, info.version);
      if (manualUpdateCheckPending) void tell(texts.availableTitle, detail);
    });
    client.on('unavailable', () => {
      const { version } = application;
      logDesktop('info', 'Auto-update: no update available', { version });
      const detail = withVersion(texts.unavailableMessage, version);
      if (manualUpdateCheckPending) void tell(texts.unavailableTitle, detail);
    });
    client.on('progress', ({ percent = 0, bytesPerSecond = 0 }) =>
      logDesktop('info', 'Auto-update: download progress', {
        percent: Math.round(percent),
        bytesPerSecond,
      }),
    );
    // Asks even after an automatic check, since here the user has something to decide.
    client.on('downloaded', async (info) => {
      logDesktop('info', 'Auto-update: update downloaded', createAutoUpdateLogMeta(info));
      const message = withVersion(texts.downloadedMessage, info.version);
      const notes = extractReleaseNotesText(info.releaseNotes);
      const { response } = await showAutoUpdateMessageBox({
        type: 'info',
        title: texts.downloadedTitle,
        message: texts.downloadedTitle,
        detail: joinParagraphs(message, notes),
        buttons: texts.downloadedButtons,
        defaultId: INSTALL_NOW,
        cancelId: 0,
      });
      if (response !== INSTALL_NOW) return;
      const { version = null } = info;
      logDesktop('info', 'Auto-update: quitAndInstall requested by user', { version });
      // The delay of zero lets this listener finish before the application starts to quit.
      clock.after(0, () => {
        // Otherwise, closing windows would only hide, and keep the application from quitting.
        shell.isQuitting = true;
        client.quitAndInstall();
      });
    });
    // Only logs. A failed check is reported by checkWithClient, and a box here could show the same
    // failure twice.
    client.on('error', ({ message }) =>
      logDesktop('error', 'Auto-update emitted error', { message }),
    );
  }

  function createAutoUpdaterLogger(): UpdateLogger {
    // Debug messages are logged at the level 'info' and can be told apart by the name in their
    // text.
    const log = (level: 'info' | 'warn' | 'error', name: string) => (message: unknown) =>
      logDesktop(level, `[Auto Update] ${name}`, { message });
    return {
      info: log('info', 'info'),
      warn: log('warn', 'warn'),
      error: log('error', 'error'),
      debug: log('info', 'debug'),
    };
  }

  async function checkForAppUpdates({ userInitiated = false } = {}): Promise<UpdateResult> {
    const { isPackaged, isStoreBuild } = application;
    // Repairs use neither the client nor the shared flag and promise. An unpackaged run on the
    // same kind of Mac goes on to the test below.
    if (isPackaged && getsRepairs) return checkForRepairs({ userInitiated });
    if (!shouldEnableAutoUpdates({ isPackaged, isMas: isStoreBuild })) {
      const meta = { packaged: isPackaged, mas: isStoreBuild, userInitiated };
      logDesktop('info', 'Skipping auto-update check because this build is not eligible', meta);
      if (userInitiated) await tell(texts.notSupportedTitle, texts.notSupportedMessage);
      return { success: false, skipped: true };
    }
    // Has to come before the test for a running check, so that a user who joins one is told its
    // result. An automatic call never lowers the flag.
    manualUpdateCheckPending ||= userInitiated;
    // Kept in a constant because the check may end, and clear the shared variable, while the user
    // still reads the message below.
    const running = autoUpdateCheckPromise;
    if (running) {
      if (userInitiated) await tell(texts.checking);
      return running;
    }
    // Clears both after success and failure; otherwise no further check could start, and later
    // automatic ones would speak up.
    autoUpdateCheckPromise = checkWithClient().finally(() => {
      autoUpdateCheckPromise = null;
      manualUpdateCheckPending = false;
    });
    return autoUpdateCheckPromise;
  }

  async function checkWithClient(): Promise<UpdateResult> {
    try {
      // Stands inside the try, so that a client that cannot be created counts as a failed check.
      initializeAutoUpdater();
      return { success: true, result: await client?.checkForUpdates() };
    } catch (error) {
      const { message } = error as Error;
      logDesktop('error', 'Auto-update check failed', { message });
      if (manualUpdateCheckPending) await tellFailure(message);
      return { success: false, error };
    }
  }

  async function checkForRepairs(options: { userInitiated: boolean }): Promise<UpdateResult> {
    try {
      // The await matters: without it, a rejection would pass by the catch below.
      return await checkForDeltaUpdates(options);
    } catch (error) {
      const { message } = error as Error;
      logDesktop('info', 'This build knows no place for its updates', { message });
      if (options.userInitiated) await tellFailure(message);
      return { success: false, error: message };
    }
  }

  /** Repeats the title in the message, since macOS shows no titles. */
  const tell = (title: string, detail?: string, type: 'info' | 'error' = 'info') =>
    showAutoUpdateMessageBox({ type, title, message: title, detail });

  const tellFailure = (message = '') =>
    tell(texts.errorTitle, joinParagraphs(texts.errorMessage, message), 'error');

  return { initializeAutoUpdater, checkForAppUpdates };
}

const withVersion = (template: string, version: unknown) =>
  interpolateDesktopMessage(template, { version: formatAutoUpdateVersion(version) });

/**
 * Trimming removes the gap that an empty last text leaves: 'A' and '' give 'A'.
 */
const joinParagraphs = (...texts: string[]) => texts.join('\n\n').trim();
