/*
 * Runs createUpdates against a shell and a client made of mocks, and emits the client's events by
 * hand. The shell is a packaged Windows build unless a test overrides that, so checks go through
 * the client; 'darwin' with the arm64 set here leads to the repairs instead. What the user would
 * see is read from the questions that reach `ask`.
 */
import { expect, test, vi } from 'vitest';
import { DEFAULT_DESKTOP_PREFERENCES } from '../files/desktop-preferences';
import { createEvents } from '../runtime/createEvents';
import type { Question, ShellWindow } from '../runtime/desktopRuntime';
import type { UpdateClient, UpdateEvents } from './update-client';
import { createUpdates } from './updates';

function open(application: { platform?: NodeJS.Platform; isPackaged?: boolean } = {}) {
  const { on, emit } = createEvents<UpdateEvents>();
  const client = {
    on,
    checkForUpdates: vi.fn(async () => 'found'),
    quitAndInstall: vi.fn(),
  } as unknown as UpdateClient;
  // Answers 1, the index of the button that installs, so a downloaded update is accepted at once.
  const ask = vi.fn(async (_question: Question, _window?: unknown) => 1);
  // Needs no isMinimized: the message box stops asking at the first answer that rules the window
  // out.
  const window: Partial<ShellWindow> = { isDestroyed: () => false, isVisible: () => false };
  const shell = {
    isQuitting: false,
    mainWindow: window as ShellWindow,
    logDesktop: vi.fn(),
    readDesktopPreferences: () => DEFAULT_DESKTOP_PREFERENCES,
    runtime: {
      application: {
        platform: 'win32' as const,
        arch: 'arm64',
        locale: 'en-US',
        version: '1.9.4',
        isPackaged: true,
        isStoreBuild: false,
        on: vi.fn(),
        quit: vi.fn(),
        ...application,
      },
      clock: {
        // Runs the task at once, so that no test has to wait for a timer.
        after(_milliseconds: number, run: () => void) {
          run();
          return () => {};
        },
      },
      folders: { data: '/data', application: '/gone' },
      dialogs: { ask },
      network: { fetch },
    },
  };
  const createClient = vi.fn(() => client);
  const updates = createUpdates(shell, createClient);
  updates.initializeAutoUpdater();
  const titles = () => ask.mock.calls.map(([{ title }]) => title);
  return { ...updates, shell, client, createClient, emit, ask, titles };
}

test('a user who asks during an automatic check is told what it finds', async () => {
  const { checkForAppUpdates, client, emit, titles } = open();
  // Not awaited, so this check is still running when the user asks below.
  const automatic = checkForAppUpdates();
  emit('available', { version: '1.9.5' });
  expect(titles()).toEqual([]);

  // Raises the flag for user requests before its first await. The same event that was only logged
  // above therefore opens a box now.
  const asked = checkForAppUpdates({ userInitiated: true });
  emit('available', { version: '1.9.5' });
  expect(await asked).toEqual({ success: true, result: 'found' });
  expect(await automatic).toEqual({ success: true, result: 'found' });
  // The second call joined the running check instead of starting its own.
  expect(client.checkForUpdates).toHaveBeenCalledOnce();
  expect(titles()).toEqual(['Checking for updates…', 'Update found']);
});

test('a failed check is reported only if the user has asked for it', async () => {
  const { checkForAppUpdates, client, ask } = open();
  vi.mocked(client.checkForUpdates).mockRejectedValue(new Error('offline'));
  expect(await checkForAppUpdates()).toMatchObject({ success: false });
  expect(ask).not.toHaveBeenCalled();
  await checkForAppUpdates({ userInitiated: true });
  // The first question comes from the second check, as the automatic one asked nothing. The
  // error's text follows after a blank line.
  expect(ask.mock.calls[0]?.[0].detail).toMatch(/try again in a bit\.\n\noffline$/);
});

test('a new version is installed on a click, in front of no hidden window', async () => {
  const { client, emit, ask, shell } = open();
  vi.mocked(client.quitAndInstall).mockImplementation(() => {
    // Otherwise, the windows would hide instead of closing.
    expect(shell.isQuitting).toBe(true);
  });
  emit('downloaded', { version: '1.9.5', releaseNotes: 'Fixes' });
  // The listener awaits the answer to its question, so the installation starts only after `emit`
  // has returned.
  await expect.poll(() => client.quitAndInstall).toHaveBeenCalledOnce();
  const [question, window] = ask.mock.calls[0] ?? [];
  expect(question?.detail).toMatch(/^Tavrin v1\.9\.5 .*\n\nFixes$/);
  expect(window).toBeUndefined();
});

test('a development run never looks for updates, and says so if asked', async () => {
  const { checkForAppUpdates, client, titles } = open({ isPackaged: false });
  expect(await checkForAppUpdates()).toEqual({ success: false, skipped: true });
  expect(titles()).toEqual([]);
  // Only the request of a user gets an explanation; the automatic check above was skipped
  // silently.
  await checkForAppUpdates({ userInitiated: true });
  expect(titles()).toEqual(['Auto-update is unavailable here']);
  expect(client.checkForUpdates).not.toHaveBeenCalled();
});

test('a build for macOS without a place for its repairs runs all the same', async () => {
  const { checkForAppUpdates, createClient, titles } = open({ platform: 'darwin' });
  expect(await checkForAppUpdates()).toMatchObject({ success: false });
  expect(titles()).toEqual([]);
  await checkForAppUpdates({ userInitiated: true });
  expect(titles()).toEqual(['Update check failed']);
  // Not even initializeAutoUpdater, which `open` calls, creates a client in a build that gets
  // repairs.
  expect(createClient).not.toHaveBeenCalled();
});
