import { whenIdle } from './whenIdle';

const LAUNCH_MS = 600;

/** Holds back whatever the first screen can do without, until that stands and the page is idle. */
export const afterFirstScreen = new Promise<void>((resolve) => {
  setTimeout(whenIdle, LAUNCH_MS, resolve);
});
