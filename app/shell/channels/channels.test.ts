import { expect, test, vi } from 'vitest';
import type { Requests } from '../../src/bridge/requests';
import type { Shell } from '../main/shell';
import type { Channels, Sender } from '../runtime/desktopRuntime';
import { createChannels } from './channels';

const OWN = 'file:///app/dist/index.html';

function openShell() {
  const handlers = new Map<string, Parameters<Channels['handle']>[1]>();
  /** The dashboard answers each command like this. */
  let isDone = true;
  const send = vi.fn(async (_channel: string, { commandId }: { commandId: string }) => {
    await null;
    void ask('desktop:answer-command', { commandId, isDone });
  });
  const listen = () => () => {};
  const main = { page: { id: 1, send, onLeave: listen }, on: listen, isDestroyed: () => false };
  const settings = { ...main, page: { id: 2, send } };
  const shell = {
    mainWindow: main,
    settingsWindow: settings,
    files: {},
    keepCommand: vi.fn(() => true),
    findWindow: (pageId: number) => [main, settings].find((window) => window.page.id === pageId),
    isOwnAddress: (address: string) => address === OWN,
    ensureMainWindow: vi.fn(async (): Promise<typeof main | null> => main),
    updateDesktopPreferences: vi.fn((change: object): object | null => change),
    widgetWindowManager: { setAllPinned: vi.fn() },
    getCompleteSettingsState: async (language: string) => ({ language, shortcuts: [] }),
    runtime: {
      channels: { handle: (name: string, answer: never) => void handlers.set(name, answer) },
      clock: { now: () => 1000, after: listen },
      network: {},
      notifications: {},
    },
  };
  const parts = createChannels(shell as unknown as Shell);
  Object.assign(shell, parts);
  parts.registerIpcHandlers();
  const ask = async (channel: keyof Requests, payload?: unknown, sender: Partial<Sender> = {}) =>
    handlers.get(channel)?.({ pageId: 1, address: OWN, isTopFrame: true, ...sender }, payload);
  const failToStore = () => {
    isDone = false;
  };
  return { shell, ask, send, failToStore };
}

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
  expect(await ask('mcp:connect', { name: 'a' })).toMatchObject({ error: 'unauthorized' });
  const unknown = await ask('mcp:connect', { name: 'a' }, settings);
  expect(unknown).toMatchObject({ error: 'server_not_found' });
  expect(await ask('cloud-task-api:manage', 'status')).toMatchObject({ error: 'unauthorized' });
  const deleted = await ask('cloud-task-api:manage', 'delete', settings);
  expect(deleted).toMatchObject({ error: 'unauthorized' });
});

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
  const commandId = expect.stringMatching(/^1000-[a-z\d]{1,6}$/);
  expect(send).toHaveBeenCalledWith('desktop:command', { ...Object(outcome), commandId });

  failToStore();
  const isThought = channel === 'quick-add:submit';
  const failure = isThought
    ? { success: true, isWaiting: true }
    : { success: false, error: 'not_saved' };
  expect(await ask(channel, payload)).toEqual(failure);
  shell.ensureMainWindow.mockResolvedValue(null);
  expect(await ask(channel, payload)).toEqual({ success: false, error: 'app_not_ready' });
  expect(shell.keepCommand.mock.calls).toEqual(isThought ? [[outcome, { isShown: true }]] : []);
});

test('settings take what they know, and say when it could not be saved', async () => {
  const { ask, shell } = openShell();
  const payload = { mcpAllowWrite: false, minimizeToTray: 1, boardShortcut: 'A', language: 'zh' };
  const state = { language: 'zh', shortcuts: [] };
  expect(await ask('settings:update-preferences', payload)).toEqual({ success: true, ...state });
  const change = { mcpAllowWrite: false, language: 'zh-CN' };
  expect(shell.updateDesktopPreferences).toHaveBeenCalledWith(change);

  shell.updateDesktopPreferences.mockReturnValue(null);
  const refused = await ask('settings:update-preferences', payload);
  expect(refused).toMatchObject({ success: false, ...state });
});

test('a widget leads to the storage map in the main window, which comes to the front', async () => {
  const { ask, send, shell } = openShell();
  expect(await ask('widget:open-main', { view: 'storage-map' })).toEqual({ success: true });
  expect(shell.ensureMainWindow).toHaveBeenCalledWith({ showWindow: true });
  await expect.poll(() => send.mock.lastCall?.[1]).toMatchObject({ type: 'open-storage-map' });
});
