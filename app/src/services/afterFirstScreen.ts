import { whenIdle } from './whenIdle';

const LAUNCH_MS = 600;

/** Resolves once the first screen is shown and the page is idle. Everything else loads after this. */
export const afterFirstScreen = new Promise<void>((resolve) => {
  setTimeout(whenIdle, LAUNCH_MS, resolve);
});
