import type { SyncContext, SyncFailure } from '../known/syncTypes';

/** Ends an operation without a word to the user. */
export const createStop = (reason: SyncFailure) => Object.assign(new Error(reason), { reason });

export const isStop = (error: unknown): error is { reason: SyncFailure } =>
  error instanceof Error && 'reason' in error;

/**
 * Throws as soon as what was downloaded has no place here any more: somebody else has signed in, sync was
 * switched off, or the user has just cleared this device.
 */
export function createPullWatch({ host, coordinator, checkAccount }: SyncContext) {
  const readClearing = () => host.storage.getItem('nefo-sync-local-cleared-at');
  const clearing = readClearing();
  const { signal } = coordinator;

  return async () => {
    const failure = await checkAccount();
    if (signal.aborted) {
      // A long download goes on in the next turn.
      const isLate = (signal.reason as Error).name === 'TimeoutError';
      throw createStop(isLate ? 'turn_ended' : 'account_changed');
    }
    if (failure) throw createStop(failure);
    if (readClearing() !== clearing) throw createStop('local_cleared');
  };
}
