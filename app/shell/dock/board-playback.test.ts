/*
 * Checks how the dock follows and toggles players on the boards of several windows. Each fake
 * player is a plain object with a `playing` flag, which a test can change directly, as if the user
 * had used the player itself. Fake timers drive both the dock's regular look and the delay of the
 * players, so the tests move time forward by hand.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import type { ShellWindow } from '../runtime/desktopRuntime';
import { openDock } from './fake-dock';

beforeEach(() => void vi.useFakeTimers());

const pass = (milliseconds: number) => vi.advanceTimersByTimeAsync(milliseconds);

/** A window whose board holds one frame for each player. A player does what it is told 100 ms later. */
function openBoard(...players: { playing: boolean }[]) {
  const embeds = players.map((player, index) => ({
    handle: player,
    getAddress: () => `https://player.example/${index}`,
    // Without `isForUser`, the script counts as a reading and reports the state at once. With it,
    // the script counts as a press, and the flag flips 100 ms later.
    async run(_script: string, { isForUser = false } = {}) {
      if (!isForUser) return [{ index: 0, source: 'film', playing: player.playing }];
      await new Promise((resolve) => setTimeout(resolve, 100));
      player.playing = !player.playing;
      return true;
    },
  }));
  const page = {
    embeds: () => embeds.map((frame) => [frame]),
    // The sources are the addresses of the frames, so that each embed on the board can be matched
    // with its frame.
    run: async () => embeds.map(({ getAddress }) => ({ source: getAddress(), isOnBoard: true })),
  };
  return { isDestroyed: () => false, page } as unknown as ShellWindow;
}

async function openPlayers(...boards: { playing: boolean }[][]) {
  const windows = boards.map((players) => openBoard(...players));
  // The null stands in the place of a main window that does not exist, which the dock has to skip.
  const play = await openDock({ getMediaWindows: () => [null, ...windows] });
  const press = async () => {
    // The answer is awaited after time has moved on. Awaiting it first would hang, as the fake
    // players finish only when the clock is advanced.
    const answer = play.ask({ action: 'board-media-toggle' });
    await pass(100);
    return answer;
  };
  return { ...play, press };
}

test('the dock notices within a second what really plays in any window', async () => {
  const film = { playing: true };
  const { dock, ask } = await openPlayers([film]);
  const playing = { boardMediaAvailable: true, boardPlaying: true };
  expect(dock.state()).toMatchObject(playing);
  // The page's claim is wrong on purpose. The action just makes sure that the dock is watching,
  // and its `playing` field is not used.
  ask({ action: 'board-playing', playing: false });
  await pass(1000);
  expect(dock.state()).toMatchObject(playing);
  film.playing = false;
  await pass(1000);
  expect(dock.state()).toMatchObject({ ...playing, boardPlaying: false });
});

test('the play button pauses everything that plays, and then resumes the last player', async () => {
  const film = { playing: true };
  const song = { playing: false };
  const other = { playing: false };
  const { dock, press } = await openPlayers([film, song], [other]);
  const read = () => [film, song, other].map(({ playing }) => playing);
  const answer = { success: true, available: true };
  expect(await press()).toEqual({ ...answer, playing: false });
  expect(read()).toEqual([false, false, false]);
  // Several looks pass while nothing plays. The film is still among the players, so it stays the
  // one to resume.
  await pass(3000);
  expect(await press()).toEqual({ ...answer, playing: true });
  expect(read()).toEqual([true, false, false]);

  // The look in the next second finds `other` as the sole playing one and makes it the target.
  // When the film starts again too, `other` still plays and so remains the target, which is why
  // the last press resumes it and not the film.
  other.playing = true;
  film.playing = false;
  await pass(1000);
  film.playing = true;
  await press();
  expect(read()).toEqual([false, false, false]);
  await press();
  expect(read()).toEqual([false, false, true]);
  expect(dock.state()).toMatchObject({ boardPlaying: true, boardMediaBusy: false });
});

test('while the players still follow one press of the play button, another one is refused', async () => {
  const film = { playing: true };
  const { dock, ask, press } = await openPlayers([film]);
  // Not awaited, because the busy flag must be set before the call returns, and a second press has
  // to meet it.
  const first = press();
  expect(dock.state().boardMediaBusy).toBe(true);
  expect(await ask({ action: 'board-media-toggle' })).toEqual({ success: false });
  await first;
  expect(film.playing).toBe(false);
  expect(dock.state()).toMatchObject({ boardMediaBusy: false, boardPlaying: false });
});

test('the play button shows a failure if there is nothing to play, until the board opens', async () => {
  const { dock, ask, press } = await openPlayers([]);
  expect(await press()).toEqual({ success: false, available: false, playing: false });
  expect(dock.state().boardMediaError).toBe(true);
  ask({ action: 'select', module: 'board' });
  expect(dock.state().boardMediaError).toBe(false);
});

test('a player that answers after the dock has ended starts no timer', async () => {
  const { dock, ask } = await openPlayers([{ playing: true }]);
  ask({ action: 'board-media-toggle' });
  // The dock ends while the toggle is still under way. When the player answers, the toggle must
  // return without touching the dock any more, and the regular look must have stopped as well.
  dock.dispose();
  await pass(10_000);
  expect(vi.getTimerCount()).toBe(0);
});
