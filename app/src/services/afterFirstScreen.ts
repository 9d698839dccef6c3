import { whenIdle } from './whenIdle';

const LAUNCH_MS = 600;

const launched = new Promise<void>((resolve) => {
  setTimeout(resolve, LAUNCH_MS);
});

/**
 * Resolves once the first screen is shown and the page is idle. Everything else loads after this. Each caller
 * gets a turn of its own, because the page would stand still if all parts began to load at once.
 */
export async function afterFirstScreen() {
  await launched;
  await new Promise<void>(whenIdle);
}
