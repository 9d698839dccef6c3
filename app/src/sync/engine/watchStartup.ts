import { quietStorage } from '../../storage/quietStorage';
import type { StartupAnswer } from '../known/syncTypes';
import type { SyncEngine } from './createSyncEngine';
import { evaluateStartup, isImportWaiting } from './evaluateStartup';
import { isRetryableSyncError } from './isRetryableSyncError';

/** Something else changed while the page decided. */
const AGAIN_MS = 500;
/** As long as a change waits that could not be sent. */
const LATER_MS = 30_000;

/** Brings the data of this device and the account's together once the page is shown and online. */
export function watchStartup(
  { coordinateStartup }: Pick<SyncEngine, 'coordinateStartup'>,
  hasJustSignedIn?: boolean,
) {
  let isAlive = true;
  let isDeferred = false;
  let running: Promise<StartupAnswer> | undefined;
  let timer: ReturnType<typeof setTimeout> | undefined;

  document.addEventListener('visibilitychange', resume);
  window.addEventListener('online', resume);
  start();

  return {
    /** Starts at once, for a user who presses the sync button while an import still waits for its sync. */
    start,
    stop() {
      isAlive = false;
      clearTimeout(timer);
      document.removeEventListener('visibilitychange', resume);
      window.removeEventListener('online', resume);
    },
  };

  function resume() {
    if (isDeferred || isImportWaiting(quietStorage)) start();
  }

  function start() {
    running ??= run().finally(() => {
      running = undefined;
    });
    return running;
  }

  async function run(): Promise<StartupAnswer> {
    clearTimeout(timer);
    isDeferred = isAway();
    if (isDeferred) return;
    let isFirst = true;
    try {
      const answer = await coordinateStartup(async (startup) => {
        // Other windows may have had their turns for long.
        if (isFirst) isDeferred = isAway();
        isFirst = false;
        return isAlive && !isDeferred
          ? evaluateStartup(startup, () => isAlive, hasJustSignedIn)
          : undefined;
      });
      if (answer && 'retry' in answer) startIn(AGAIN_MS);
      else if (answer && !answer.success && answer.reason !== 'account_changed') startIn(LATER_MS);
      return answer;
    } catch (error) {
      console.error('[Sync] Evaluate sync prompt failed:', error);
      isDeferred = true;
      if (isRetryableSyncError(error)) startIn(LATER_MS);
      return { success: false, reason: 'download_error' };
    }
  }

  function startIn(milliseconds: number) {
    if (isAlive) timer = setTimeout(start, milliseconds);
  }
}

const isAway = () => document.hidden || !navigator.onLine;
