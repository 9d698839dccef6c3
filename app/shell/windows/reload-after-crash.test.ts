/*
 * Plays crashes against reloadAfterCrash on a clock that the test moves by hand, and notes the
 * second of each load.
 */
import { expect, test } from 'vitest';
import { createPlayedClock } from '../runtime/chromium/playedClock';
import { createPageEvents } from '../runtime/createPageEvents';
import type { ShellWindow } from '../runtime/desktopRuntime';
import { reloadAfterCrash } from './reload-after-crash';

test('a page that crashes at each load is loaded again less and less often, until its window closes', async () => {
  const { clock, pass, hold } = createPlayedClock(async () => {});
  hold();
  const { emit, subscriptions } = createPageEvents();
  const start = clock.now();
  const loads: number[] = [];
  let crashesAfter = 0;
  let isClosed = false;
  function reload() {
    loads.push((clock.now() - start) / 1000);
    clock.after(crashesAfter, () => emit('crash'));
  }
  const window = { page: { reload, ...subscriptions }, isDestroyed: () => isClosed };
  reloadAfterCrash(window as unknown as ShellWindow, clock);

  // The rest starts at 0, then is 1 s, and doubles until 60 s caps it: 31 + 32 = 63, then 63 + 60
  // = 123.
  emit('crash');
  await pass(200_000);
  expect(loads).toEqual([0, 1, 3, 7, 15, 31, 63, 123, 183]);

  // A page that has worked for a while is loaded again at once.
  crashesAfter = 20_000;
  await pass(85_000);
  expect(loads.slice(9)).toEqual([243, 263, 283]);
  // The load at 283 s crashes at 303 s, but the window is closed by then, so no thirteenth load
  // follows.
  isClosed = true;
  await pass(100_000);
  expect(loads).toHaveLength(12);
});
