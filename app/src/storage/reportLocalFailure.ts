import { isLackOfRoom } from '../utils/putText';
import { hasRoom } from './hasRoom';

export type SyncToastDetail = {
  /**
   * `signed_out`: the session has ended, and not by a sign-out in this window. `damaged`: something stored could not be
   * read.
   */
  kind: 'success' | 'error' | 'no_change' | 'signed_out' | 'damaged';
  direction?: 'pull' | 'push';
  count?: number;
  /** What was transferred, by area. */
  categories?: readonly { id: string; count: number }[];
  reason?: string;
  /** Set when a change could not be saved on this device. */
  scope?: 'local';
  /** Whether it could not be saved because storage is full. */
  isFull?: boolean;
};

declare global {
  interface WindowEventMap {
    'nefo-sync-toast': CustomEvent<SyncToastDetail | null>;
  }
}

/** In characters. Storage with less room counts as full: one more change may not fit. */
const CHANGE_ROOM = 4096;

let caught: unknown[] | null = null;

/** Tells the user that something could not be saved on this device. */
export function reportLocalFailure(error: unknown) {
  if (caught) return void caught.push(error);
  const reason = error instanceof Error ? error.message : String(error);
  const detail: SyncToastDetail = {
    kind: 'error',
    scope: 'local',
    reason,
    isFull: isStorageFull(error),
  };
  window.dispatchEvent(new CustomEvent('nefo-sync-toast', { detail }));
}

/** Runs `act`, and answers what the user would have been told of meanwhile. */
export function catchLocalFailures<Result>(act: () => Result) {
  const failures: unknown[] = [];
  caught = failures;
  try {
    return { result: act(), failures };
  } finally {
    caught = null;
  }
}

/** An error that is only a code does not tell whether there was room, so that is tried out. */
export const isStorageFull = (error: unknown): boolean =>
  isLackOfRoom(error) || (typeof error === 'string' && !hasRoom(CHANGE_ROOM));
