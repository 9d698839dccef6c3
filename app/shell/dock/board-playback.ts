import type { BoardMediaToggleResult } from '../../src/bridge/edgeDock';
import type { ShellWindow } from '../runtime/desktopRuntime';
import { type BoardMediaPlayer, createBoardMedia, isPlaying } from '../sites/board-media';
import type { EdgeDock } from './edge-dock';

const LOOK_EVERY_MS = 1000;

/** Watches what plays on the boards of all windows, and pauses or resumes it by the dock's one button. */
export function createBoardPlayback(dock: EdgeDock) {
  const { options, current, timers, hover, frames } = dock;
  const { readBoardMedia, toggleBoardMedia } = createBoardMedia(options.clock);
  /** The frame that plays or has played last. After a pause, the button resumes this one. */
  let boardMediaTarget: unknown;
  let boardMediaRevision = 0;
  let isLooking = false;

  const boardPlaybackWindows = (): ShellWindow[] =>
    [dock.find('panel'), ...options.getMediaWindows()].filter((window) => window != null);

  function monitorBoardMedia() {
    if (current.disposed || timers.isRunning('boardMediaTimer')) return;
    timers.every('boardMediaTimer', LOOK_EVERY_MS, look);
    void look();
  }

  async function look() {
    if (isLooking || current.boardMediaBusy || !current.enabled) return;
    const revision = boardMediaRevision;
    isLooking = true;
    const players = await readBoardMedia(boardPlaybackWindows());
    isLooking = false;
    // The user has pressed the button while the players were read, so the result is out of date.
    if (current.disposed || revision !== boardMediaRevision) return;
    rememberBoardPlayer(players);
    setBoardPlaying(players.some(isPlaying), players.length > 0);
  }

  async function toggleBoardPlayback(): Promise<BoardMediaToggleResult | { success: false }> {
    if (current.boardMediaBusy || !current.enabled || !dock.find('panel')) {
      return { success: false };
    }
    hover.cancelHoverPreview();
    boardMediaRevision++;
    current.boardMediaBusy = true;
    current.boardMediaError = false;
    dock.notify();
    const windows = boardPlaybackWindows();
    rememberBoardPlayer(await readBoardMedia(windows));
    const result = await toggleBoardMedia(windows, boardMediaTarget);
    current.boardMediaBusy = false;
    if (current.disposed) return result;
    current.boardMediaError = !result.success;
    setBoardPlaying(result.playing, result.available);
    return result;
  }

  function rememberBoardPlayer(players: readonly BoardMediaPlayer[]) {
    const playing = players.filter(isPlaying);
    const candidates = (playing.length ? playing : players).map(({ frame }) => frame.handle);
    if (!candidates.includes(boardMediaTarget)) boardMediaTarget = candidates.at(-1);
  }

  function setBoardPlaying(playing: boolean, available: boolean) {
    const hasChanged = available !== current.boardMediaAvailable;
    current.boardPlaying = playing;
    current.boardMediaAvailable = available;
    // The island is wider while it shows the play button, which it does only if there is something
    // to play.
    if (hasChanged && current.enabled && current.side === 'top') frames.layout();
    dock.notify();
  }

  return { monitorBoardMedia, toggleBoardPlayback };
}
