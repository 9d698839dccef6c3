/*
 * Follows a focus timer command from the button to the page's answer, through a fake dock whose
 * ask function plays the page's requests. Fake timers drive both the command's id and its
 * five-second limit, so the tests can name exact values and stop one millisecond before the limit.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { openDock } from './fake-dock';

beforeEach(() => void vi.useFakeTimers());

const pass = (milliseconds: number) => vi.advanceTimersByTimeAsync(milliseconds);

async function openTimer() {
  const play = await openDock();
  play.panel.page.send.mockClear();
  // Keeps only the commands, since state updates are sent to the same page through the same mock.
  const getCommands = () =>
    play.panel.page.send.mock.calls.flatMap(([channel, command]) =>
      channel === 'desktop:command' ? [command] : [],
    );
  return { ...play, getCommands };
}

test('the focus timer gets one command at a time, whichever module is open', async () => {
  const { dock, ask, getCommands } = await openTimer();
  ask({ action: 'select', module: 'board' });
  ask({ action: 'focus-controls-ready' });
  const pressedAt = Date.now();
  expect(ask({ action: 'focus-toggle' })).toEqual({ success: true });
  expect(ask({ action: 'focus-toggle' })).toEqual({ success: false });
  // The id joins the time of the press and a counter. The refused second press did not raise the
  // counter.
  const commandId = `edge-focus-${pressedAt}-1`;
  expect(getCommands()).toEqual([
    { type: 'toggle-focus-timer', commandId, expiresAt: pressedAt + 5000 },
  ]);

  ask({ action: 'focus-command-applied', id: 'stale', success: true });
  expect(dock.state()).toMatchObject({ focusCommandPending: true, active: 'board' });
  ask({ action: 'focus-command-applied', id: commandId, success: true });
  const settled = { focusCommandPending: false, focusControlError: false };
  expect(dock.state()).toMatchObject({ ...settled, active: 'board' });
  ask({ action: 'focus-command-applied', id: commandId, success: false });
  // With nothing pending, the pending id is null as well, so without its own null check this
  // answer would match and set the error.
  ask({ action: 'focus-command-applied', id: null as never, success: false });
  // The full limit passes to show that the answer has also cancelled the timeout.
  await pass(5000);
  expect(dock.state()).toMatchObject(settled);
});

test('a command waits until the focus timer is ready, and fails after five seconds without an answer', async () => {
  const { dock, panel, ask, getCommands } = await openTimer();
  ask({ action: 'focus-controls-ready' });
  // Once the page has left, its earlier ready message no longer counts, so the next command is
  // held back.
  panel.pageEvents.emit('leave');
  ask({ action: 'focus-toggle' });
  expect(getCommands()).toEqual([]);
  ask({ action: 'focus-controls-ready' });
  expect(getCommands()).toHaveLength(1);
  // The limit runs from the press, not from the delivery. No fake time has passed between the two
  // here.
  await pass(4999);
  expect(dock.state().focusCommandPending).toBe(true);
  await pass(1);
  const failed = { focusCommandPending: false, focusControlError: true };
  expect(dock.state()).toMatchObject(failed);
  expect(panel.page.send).toHaveBeenLastCalledWith('edge-dock:state', dock.state());

  expect(ask({ action: 'focus-toggle' })).toEqual({ success: true });
  expect(dock.state().focusControlError).toBe(false);
  const { commandId } = getCommands()[1] as { commandId: string };
  ask({ action: 'focus-command-applied', id: commandId, success: false });
  expect(dock.state()).toMatchObject(failed);

  // Nothing is pending at this point, so the refusal comes from the disabled dock alone.
  dock.setEnabled(false);
  expect(ask({ action: 'focus-toggle' })).toEqual({ success: false });
});
