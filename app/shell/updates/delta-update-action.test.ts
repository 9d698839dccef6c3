/*
 * Plays through the update action with a stub client, scripted dialog answers and spies for
 * quitting and progress. The tests look at what the user is told, and at whether the application
 * hands over and quits exactly when it should. No network, files or windows are involved.
 */
import { expect, test, vi } from 'vitest';
import type { createDeltaUpdater, DeltaUpdate } from './desktop-delta-updater';
import { createDeltaUpdateAction } from './desktop-delta-updater';

/**
 * 1,250,000 bytes are 1.25 MB, which the dialog rounds to 1.3.
 */
const UPDATE = { manifest: { compressed: { size: 1_250_000 } } } as DeltaUpdate;
const ROLLBACK = {
  status: 'installed',
  backup: '/backup.app',
  payloadDirectory: '/patch',
} as const;

/**
 * `answers` holds the indexes of the buttons pressed, one for each dialog in turn, and 0 once they
 * run out. `parts` replaces methods of the client.
 */
function open(answers: number[], parts: Partial<ReturnType<typeof createDeltaUpdater>> = {}) {
  const client = {
    check: vi.fn(async () => UPDATE),
    prepare: vi.fn(async (update: DeltaUpdate) => ({ ...update, executable: '/helper' })),
    previous: vi.fn(async () => null),
    pruneHistory: vi.fn(async () => {}),
    handoff: vi.fn(async () => {}),
    ...parts,
  };
  const dialog = vi.fn(async (_box: object) => ({ response: answers.shift() ?? 0 }));
  const quit = vi.fn();
  const progress = vi.fn();
  const act = createDeltaUpdateAction({ client, dialog, quit, progress, locale: () => 'en' });
  return { ...client, act, dialog, quit, progress };
}
const fail = (message: string) => async () => {
  throw new Error(message);
};

test('two requests for an update run one, and without a request only old files are removed', async () => {
  const { act, dialog, quit, progress, check, prepare, handoff, pruneHistory } = open([0]);
  expect(await act()).toEqual({ success: true, skipped: true });
  // This has to be checked before the requests below, since a requested run cleans up as well.
  expect(pruneHistory).toHaveBeenCalledOnce();
  expect(check).not.toHaveBeenCalled();

  // Both calls are made before either is awaited, so the second finds the first still running and
  // shares its result.
  const asked = [act({ userInitiated: true }), act({ userInitiated: true })];
  expect(await Promise.all(asked)).toEqual([{ success: true }, { success: true }]);
  // The list has one entry, so this also proves that only one dialog was shown.
  expect(dialog.mock.calls).toMatchObject([
    [{ detail: 'Download 1.3 MB and restart.', buttons: ['Update and restart', 'Later'] }],
  ]);
  expect(prepare).toHaveBeenCalledOnce();
  expect(handoff).toHaveBeenCalledExactlyOnceWith({ ...UPDATE, executable: '/helper' });
  expect(quit).toHaveBeenCalledOnce();
  expect(progress).toHaveBeenLastCalledWith(-1);
});

test('an update that can’t be prepared changes nothing, and says so', async () => {
  // The 0 accepts the update. The error box that follows finds no answer left and gets 0 too.
  const { act, dialog, quit, handoff } = open([0], { prepare: fail('Delta checksum mismatch') });
  const answer = await act({ userInitiated: true });
  expect(answer).toEqual({ success: false, error: 'Delta checksum mismatch' });
  expect(dialog).toHaveBeenLastCalledWith(
    expect.objectContaining({ type: 'error', message: 'Update did not finish' }),
  );
  expect(handoff).not.toHaveBeenCalled();
  expect(quit).not.toHaveBeenCalled();
});

// After a failed check the box offers Done at 0 and the undo at 1. The second answer goes to the
// confirmation, where 0 cancels and 1 undoes.
test.each([
  ['undoes the last repair', [1, 1], 1],
  ['keeps it when the user thinks better of it', [1, 0], 0],
])('without a network the application still %s', async (_what, answers, times) => {
  vi.spyOn(console, 'warn').mockReturnValue();
  const { act, quit, handoff } = open(answers, {
    check: fail('offline'),
    previous: async () => ROLLBACK,
  });
  // The result speaks of the check, so it is the same whether or not the repair is undone.
  expect(await act({ userInitiated: true })).toEqual({ success: false });
  expect(vi.mocked(handoff).mock.calls).toEqual(Array(times).fill([ROLLBACK, { rollback: true }]));
  expect(quit).toHaveBeenCalledTimes(times);
});
