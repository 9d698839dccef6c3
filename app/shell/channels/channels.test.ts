/*
 * Sends requests to the shell's channel handlers as its pages would, and checks the answers and
 * the commands that reach the dashboard. openShell builds the handlers on a stub shell with two
 * windows, page 1 for the main one and page 2 for the settings. A request goes from ask through
 * the registered listener to a handler, which may send a command to the main window; the stub
 * dashboard then answers on a channel of its own. Each test gets a new shell, so changed stubs
 * don't carry over.
 */
import { expect, test, vi } from 'vitest';
import type { Requests, SettingsState } from '../../src/bridge/requests';
import { DEFAULT_DESKTOP_PREFERENCES, type DesktopPreferences } from '../files/desktop-preferences';
import type { Channels, Sender, ShellWindow } from '../runtime/desktopRuntime';
import { createCommands } from './commands';
import { handleRequests } from './handle-requests';
import { createQuickAddHandlers } from './quick-add';
import { createSettingsHandlers } from './settings';

const OWN = 'file:///app/dist/index.html';

function openShell() {
  const listeners = new Map<string, Parameters<Channels['handle']>[1]>();
  /** What the dashboard answers to each command. */
  let isDone = true;
  // Plays the dashboard: it takes a command and reports the result under the same id. The await
  // puts the answer off until the sender has gone on, as with a real page.
  const send = vi.fn(async (_channel: string, { commandId }: { commandId: string }) => {
    await null;
    void ask('desktop:answer-command', { commandId, isDone });
  });
  // Stands in for every subscription and timer. It ignores its arguments and returns a function to
  // unsubscribe, so no timeout fires in these tests.
  const listen = () => () => {};
  const openWindow = (id: number) => {
    const page: object = { id, send, onLeave: listen };
    return { page, on: listen, isDestroyed: () => false } as Partial<ShellWindow> as ShellWindow;
  };
  const main = openWindow(1);
  const settings = openWindow(2);
  const state = (language: unknown) => ({ language, shortcuts: [] }) as object as SettingsState;
  const shell = {
    settingsWindow: settings,
    dismissQuickAdd: vi.fn(),
    keepQuickAddText: vi.fn(),
    saveQuickAddWindowState: vi.fn(),
    isQuitting: false,
    // Pages 1 and 2 are found here, and any other id belongs to no window.
    findWindow: (pageId: number) => [main, settings].find((window) => window.page.id === pageId),
    isOwnAddress: (address: string) => address === OWN,
    ensureMainWindow: vi.fn(async (): Promise<ShellWindow | null> => main),
    showMainWindow: vi.fn(),
    keepCommand: vi.fn(() => true),
    forgetWaitingCommands: vi.fn(),
    readRendererJsonStorage: vi.fn(),
    readRendererStorageItem: vi.fn(),
    setQuickAddWindowHeight: vi.fn(),
    createSettingsWindow: vi.fn(),
    expectRecording: vi.fn(),
    updateDesktopPreferences: vi.fn(
      (change: Partial<DesktopPreferences>): DesktopPreferences | null => ({
        ...DEFAULT_DESKTOP_PREFERENCES,
        ...change,
      }),
    ),
    getCompleteSettingsState: async (language: unknown) => state(language),
    widgetWindowManager: { setAllPinned: vi.fn() },
    runtime: {
      appearance: { isDark: () => false, onChange: listen },
      channels: {
        handle(channel: string, answer: Parameters<Channels['handle']>[1]) {
          listeners.set(channel, answer);
          return () => {};
        },
      },
      clock: { now: () => 1000, after: listen },
    },
  };
  // The handlers go to the channels, while the remaining functions are passed to quick-add, which
  // sends its commands through them.
  const { handlers, ...commands } = createCommands(shell);
  handleRequests(shell, {
    ...handlers,
    ...createQuickAddHandlers({ ...shell, ...commands }),
    ...createSettingsHandlers(shell),
    'mcp:disconnect': () => ({ success: true, connected: false, servers: [] }),
  });
  // The default sender is the main window's top frame at the shell's own address. A test overrides
  // just the property that it is about.
  const ask = async (channel: keyof Requests, payload?: unknown, sender: Partial<Sender> = {}) =>
    listeners.get(channel)?.({ pageId: 1, address: OWN, isTopFrame: true, ...sender }, payload);
  const failToStore = () => {
    isDone = false;
  };
  return { shell, ask, send, failToStore };
}

// Each case breaks one of the three conditions and leaves the other two intact.
test.each<[string, Partial<Sender>]>([
  ['a page that the shell has not opened', { pageId: 9 }],
  ['a page within its own', { isTopFrame: false }],
  ['a page of another site', { address: 'https://a.example/' }],
])('%s is not answered', async (_case, sender) => {
  const { ask } = openShell();
  await expect(ask('quick-add:cancel', undefined, sender)).rejects.toThrow('unknown_sender');
});

test('only the settings window may see and start other programs', async () => {
  const { ask } = openShell();
  const settings = { pageId: 2 };
  const name = { name: 'a' };
  const refused = { error: 'unauthorized' };
  expect(await ask('mcp:disconnect', name)).toMatchObject(refused);
  // The same request as before, now from page 2, so only the sender makes the difference.
  expect(await ask('mcp:disconnect', name, settings)).toMatchObject({ success: true });
  expect(await ask('cloud-task-api:manage', 'status')).toMatchObject({ error: 'unauthorized' });
  // The settings window is allowed here, yet 'delete' is refused even for it.
  const deleted = await ask('cloud-task-api:manage', 'delete', settings);
  expect(deleted).toMatchObject({ error: 'unauthorized' });
});

// A string as the outcome is the expected error, an object the expected command. Text is trimmed,
// and date or time marks alone count as empty, with the full-width ＠ too. Task id 0 is valid, so
// only a missing id may be refused, not every falsy one.
test.each<[keyof Requests, unknown, unknown]>([
  [
    'quick-add:submit',
    { text: ' Tea ', taskId: 'a' },
    { type: 'add-task', text: 'Tea', taskId: 'a' },
  ],
  ['quick-add:submit', { text: ' ' }, 'empty_text'],
  ['quick-add:submit', { text: '＠明天 @14:30' }, 'empty_text'],
  ['quick-add:complete', { taskId: 0 }, { type: 'complete-task', taskId: 0 }],
  ['quick-add:complete', { taskId: null }, 'missing_task_id'],
])('%s with %j', async (channel, payload, outcome) => {
  const { ask, send, shell, failToStore } = openShell();
  const answer = await ask(channel, payload);
  if (typeof outcome === 'string') {
    expect(answer).toEqual({ success: false, error: outcome });
    expect(send).not.toHaveBeenCalled();
    return;
  }
  expect(answer).toEqual({ success: true });
  // The id starts with the clock's fixed 1000, followed by one to six varying characters.
  const commandId = expect.stringMatching(/^1000-[a-z\d]{1,6}$/);
  expect(send).toHaveBeenCalledWith('desktop:command', { ...Object(outcome), commandId });

  failToStore();
  const isThought = channel === 'quick-add:submit';
  // A new thought that the dashboard can't store is kept for later and counts as a success. A
  // completion is reported as not saved.
  const failure = isThought
    ? { success: true, isWaiting: true }
    : { success: false, error: 'not_saved' };
  expect(await ask(channel, payload)).toEqual(failure);
  shell.ensureMainWindow.mockResolvedValue(null);
  expect(await ask(channel, payload)).toEqual({ success: false, error: 'app_not_ready' });
  // Only the submission that failed to store was kept, without its command id. With no main
  // window, nothing is kept.
  expect(shell.keepCommand.mock.calls).toEqual(isThought ? [[outcome, { isShown: true }]] : []);
});

test('the settings keep only preferences that they know, and report if these can’t be saved', async () => {
  const { ask, shell } = openShell();
  const payload = { mcpAllowWrite: false, minimizeToTray: 1, boardShortcut: 'A', language: 'zh' };
  const state = { language: 'zh', shortcuts: [] };
  expect(await ask('settings:update-preferences', payload)).toEqual({ success: true, ...state });
  // The 1 is dropped because it isn't a boolean, and boardShortcut isn't accepted here. 'zh' is
  // stored as 'zh-CN', while the answer above repeats the 'zh' that the stub state was given.
  const change = { mcpAllowWrite: false, language: 'zh-CN' };
  expect(shell.updateDesktopPreferences).toHaveBeenCalledWith(change);

  // Null means that the preferences couldn't be saved. The answer must still carry the full state.
  shell.updateDesktopPreferences.mockReturnValue(null);
  const refused = await ask('settings:update-preferences', payload);
  expect(refused).toMatchObject({ success: false, ...state });
});

test('a widget can open the storage map, for which the main window comes to the front', async () => {
  const { ask, send, shell } = openShell();
  expect(await ask('widget:open-main', { view: 'storage-map' })).toEqual({ success: true });
  expect(shell.ensureMainWindow).toHaveBeenCalledWith({ showWindow: true });
  // The request may be answered before the command goes out, so the test polls for it.
  await expect.poll(() => send.mock.lastCall?.[1]).toMatchObject({ type: 'open-storage-map' });
});
