/*
 * Runs the real bridge against the fake shell, once for requests and once for pushed messages. The
 * first test follows a call to its recorded payload and back, the second the order in which
 * subscribers join and leave.
 */
import { expect, test, vi } from 'vitest';
import { createFakeShell } from './fakeShell';

test('a page sends a request to the desktop application and gets a copy of the answer', async () => {
  const { bridge, calls } = createFakeShell({
    'fetch-html-content': (url) => `<title>${url}</title>`,
  });
  const options = { headers: { Accept: 'text/html' } };
  await expect(bridge.fetchHtmlContent('https://a.example', options)).resolves.toBe(
    '<title>https://a.example</title>',
  );
  expect(calls).toEqual([['fetch-html-content', 'https://a.example', options]]);

  const { state } = await bridge.settingsUpdateShortcut({ id: 'boardShortcut', shortcut: null });
  expect(await bridge.settingsGetState()).toEqual({ success: true, ...state });
  expect(state.shortcuts.find(({ id }) => id === 'boardShortcut')?.label).toBe('None');
});

test('each subscriber gets the messages of its channel until it unsubscribes', () => {
  const { bridge, push } = createFakeShell();
  // Nobody listens yet, so the bridge holds this message. Only `first` gets it, at the moment it
  // subscribes; `second` comes too late.
  push('desktop:command', { type: 'add-task', text: 'before anybody listens' });
  const [first, second, other] = [vi.fn(), vi.fn(), vi.fn()];
  const endFirst = bridge.onDesktopCommand(first);
  bridge.onDesktopCommand(second);
  bridge.onWidgetCommand(other);
  // A handler that isn't a function still yields a function to call, so this line must not throw.
  bridge.onDesktopCommand(42 as never)();

  push('desktop:command', { type: 'open-sos' });
  endFirst();
  push('desktop:command', { type: 'complete-task', taskId: 0 });

  expect(first.mock.calls).toEqual([
    [{ type: 'add-task', text: 'before anybody listens' }],
    [{ type: 'open-sos' }],
  ]);
  expect(second.mock.calls).toEqual([
    [{ type: 'open-sos' }],
    [{ type: 'complete-task', taskId: 0 }],
  ]);
  expect(other).not.toHaveBeenCalled();
});
