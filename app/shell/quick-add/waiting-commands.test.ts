/*
 * Plays hours of retries on a clock moved by hand, with a delivery that refuses one command until
 * there is room.
 */
import { setImmediate } from 'node:timers/promises';
import { expect, test, vi } from 'vitest';
import type { DesktopCommand } from '../../src/bridge/pushes';
import type { Result } from '../../src/bridge/requests';
import { createPlayedClock } from '../runtime/chromium/playedClock';
import { createWaitingCommands } from './waiting-commands';

const add = (text: string): DesktopCommand => ({ type: 'add-task', text });
const tea = add('Tea');
const milk = add('Milk');
const bread = add('Bread');

test('a command for which there is no room delays no other one, and is sent less and less often', async () => {
  const { clock, pass, hold } = createPlayedClock(() => setImmediate());
  hold();
  let hasRoom = false;
  const deliverCommand = vi.fn(
    async (command: DesktopCommand): Promise<Result> =>
      hasRoom || command !== tea ? { success: true } : { success: false, error: 'not_saved' },
  );
  // The path leads through this test file as if it were a folder, so every write fails and
  // commands wait in memory only.
  const files = { waitingCommands: `${import.meta.filename}/is-no-folder.json` };
  const shell = { runtime: { clock }, files, deliverCommand, isQuitting: false };
  const { keepCommand, forgetWaitingCommands } = createWaitingCommands(shell);
  vi.spyOn(console, 'error').mockReturnValue();

  expect(keepCommand(tea)).toBe(true);
  await pass(0);
  expect(keepCommand(milk)).toBe(true);
  // No file can hold this command, and the page still shows it.
  expect(keepCommand(bread, { isShown: true })).toBe(false);
  // The pauses double from 5 seconds up to 600, which gives about eleven retries in this hour. A
  // steady 5 seconds would give 720.
  await pass(3_600_000);
  const delivered = deliverCommand.mock.calls.map(([command]) => command);
  expect(delivered.filter((command) => command !== tea)).toEqual([milk]);
  expect(delivered.length).toBeGreaterThan(10);
  expect(delivered.length).toBeLessThan(20);

  hasRoom = true;
  // No pause is longer than this, so the waiting command is surely tried once more and leaves the
  // list.
  await pass(600_000);
  deliverCommand.mockClear();
  await pass(3_600_000);
  expect(deliverCommand).not.toHaveBeenCalled();

  hasRoom = false;
  keepCommand(tea);
  await pass(0);
  // A retry is still due at this point, but it finds an empty list and sends nothing.
  forgetWaitingCommands();
  deliverCommand.mockClear();
  await pass(3_600_000);
  expect(deliverCommand).not.toHaveBeenCalled();
});
