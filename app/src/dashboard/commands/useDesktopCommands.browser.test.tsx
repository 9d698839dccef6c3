/*
 * Sends commands through a fake desktop shell to the mounted hook and checks what reaches storage,
 * the targets and the shell. Task actions are the real ones, so adding and completing tasks is
 * tested down to local storage, while the card and timer targets are mocks.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { render } from 'vitest-browser-react';
import { fillStorage } from '../../../../tests/page/fillStorage';
import { createFakeShell } from '../../bridge/fakeShell';
import type { DesktopCommand } from '../../bridge/pushes';
import { useTaskActions } from '../../tasks/useTaskActions';
import { useTaskLists } from '../../tasks/useTaskLists';
import { useDesktopCommands } from './useDesktopCommands';

const targets = {
  focusModule: vi.fn(),
  showModule: vi.fn(),
  revealModule: vi.fn(),
  commandTimer: vi.fn(),
  openStuckMode: vi.fn(),
};

/**
 * Set again on each render, so that a test can call the newest actions outside the component.
 */
let actions: ReturnType<typeof useTaskActions>;

function Receiver() {
  actions = useTaskActions({ ...useTaskLists(), playSound() {} });
  useDesktopCommands({ ...actions, ...targets });
  return null;
}

const shell = createFakeShell();
// The bridge has to be in place before the render, since the hook subscribes once, when it mounts.
beforeEach(async () => {
  vi.clearAllMocks();
  vi.stubGlobal('desktopBridge', shell.bridge);
  await render(<Receiver />);
});

/** Other versions of the desktop application may send anything. */
const push = (command: unknown) => shell.push('desktop:command', command as DesktopCommand);
const storedTasks = () => JSON.parse(localStorage.getItem('nefo-tasks') ?? '[]');

test.each([
  ['交报告 @明天', { taskId: 123 }, { id: 123, text: '交报告', dueDate: '2026-09-19' }],
  ['开会 @明天 @14:30', {}, { text: '开会', dueDate: '2026-09-19T12:30:00.000Z' }],
  [
    'Ask @Mina',
    { options: { dueDate: '2026-09-22' } },
    { text: 'Ask @Mina', dueDate: '2026-09-22' },
  ],
  [
    'Rent @tomorrow',
    { options: { dueDate: '2026-09-22', id: 5 }, taskId: 0 },
    { id: 0, dueDate: '2026-09-19' },
  ],
  ['@明天', {}, null],
  [undefined, {}, null],
])('the command to add "%s" adds a task with its date', (text, extra, expected) => {
  push({ type: 'add-task', text, ...extra });
  if (expected) expect(storedTasks()).toMatchObject([{ done: false, ...expected }]);
  else expect(storedTasks()).toEqual([]);
});

test('a command completes a task, and invalid commands change nothing', () => {
  push({ type: 'add-task', text: 'Milk', taskId: 0 });
  // `toString` exists on every plain object, so it would catch a lookup of handlers by type that
  // also finds inherited names.
  for (const command of [null, 'add-task', { type: 'complete-task' }, { type: 'toString' }])
    push(command);
  expect(storedTasks()).toMatchObject([{ done: false }]);
  push({ type: 'complete-task', taskId: 0 });
  expect(storedTasks()).toMatchObject([{ done: true }]);
});

test('each command is answered with whether it was stored, and a repeated one changes nothing', () => {
  const send = (commandId: string, command: object) => push({ ...command, commandId });
  const milk = { type: 'add-task', text: 'Milk', taskId: 7 };
  send('first', milk);
  send('again', milk);
  expect(storedTasks()).toHaveLength(1);
  const tea = { type: 'add-task', text: 'Tea', taskId: 6 };
  send('tea', tea);
  // This takes the tea out of the stored list. The repeated command must not bring it back, so the
  // length stays 1.
  actions.completeTask(6);
  send('tea again', tea);
  expect(storedTasks()).toHaveLength(1);
  fillStorage();
  // Long enough not to fit into the filled storage. Task 8 is therefore never stored, and
  // completing it below counts as done because there is nothing to change.
  send('too much', { type: 'add-task', text: 'Tea'.repeat(99), taskId: 8 });
  send('done', { type: 'complete-task', taskId: 7 });
  send('unknown', { type: 'complete-task', taskId: 8 });
  // The tests share the shell, but the ones before send no `commandId` and so get no answers that
  // would show up here.
  expect(shell.calls.map(([, answer]) => answer)).toEqual([
    { commandId: 'first', isDone: true },
    { commandId: 'again', isDone: true },
    { commandId: 'tea', isDone: true },
    { commandId: 'tea again', isDone: true },
    { commandId: 'too much', isDone: false },
    { commandId: 'done', isDone: false },
    { commandId: 'unknown', isDone: true },
  ]);
});

test('commands for the timer have whole seconds and keep their id', () => {
  push({ type: 'toggle-focus-timer', commandId: 'a' });
  push({ type: 'start-focus-timer', commandId: 'b', seconds: 90.4 });
  // 0.2 rounds to 0, and the last two become NaN, so none of the five reaches the timer.
  for (const seconds of [0, -5, 0.2, 'soon', undefined])
    push({ type: 'start-focus-timer', seconds });
  expect(targets.commandTimer.mock.calls).toEqual([
    [{ id: 'a', action: 'toggle' }],
    [{ id: 'b', action: 'start', seconds: 90 }],
  ]);
  // Only the two valid commands reveal the card; an invalid one must not move the page either.
  expect(targets.revealModule.mock.calls).toEqual([['timer'], ['timer']]);
});
