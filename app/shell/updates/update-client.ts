/*
 * Typed shape of the updater that updates.ts configures, calls and listens to; the tests hand in
 * an object of their own instead.
 */
import type { UpdateInfo } from './auto-updater';

type Log = (message: unknown) => void;
export type UpdateLogger = Record<'info' | 'warn' | 'error' | 'debug', Log>;

export type UpdateEvents = {
  checking: [];
  available: [info: UpdateInfo];
  unavailable: [];
  progress: [progress: { percent?: number; bytesPerSecond?: number }];
  downloaded: [info: UpdateInfo];
  error: [error: Error];
};

/** Installs whole new versions in the builds that get no repairs. */
export type UpdateClient = {
  logger: UpdateLogger | null;
  autoDownload: boolean;
  autoInstallOnAppQuit: boolean;
  allowPrerelease: boolean;
  checkForUpdates: () => Promise<unknown>;
  quitAndInstall: () => void;
  /**
   * The event name fixes what the listener gets: nothing for 'checking', one object for
   * 'progress'.
   */
  on: <Event extends keyof UpdateEvents>(
    event: Event,
    listener: (...payload: UpdateEvents[Event]) => void,
  ) => unknown;
};
