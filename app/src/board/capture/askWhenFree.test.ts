/*
 * Checks the limit and the order of the queue by holding each request open until the test settles
 * its promise.
 */
import { expect, test } from 'vitest';
import { askWhenFree } from './askWhenFree';

test('six requests run at a time, and the next one is an urgent one if there is any', async () => {
  const started: number[] = [];
  const end: (() => void)[] = [];
  let urgent = 0;
  const turns = Array.from({ length: 8 }, (_, id) =>
    askWhenFree(
      () => id === urgent,
      () => {
        started.push(id);
        return new Promise<void>((resolve, reject) => end.push(id === 0 ? reject : resolve));
      },
    ).catch(() => {}),
  );
  await expect.poll(() => started).toEqual([0, 1, 2, 3, 4, 5]);
  // Request 6 came before 7, but `isUrgent` is asked only when room is made, so 7 overtakes it.
  urgent = 7;
  // A request that fails also makes room for the next one.
  end[0]?.();
  await expect.poll(() => started).toHaveLength(7);
  end[1]?.();
  await expect.poll(() => started).toEqual([0, 1, 2, 3, 4, 5, 7, 6]);
  for (const finish of end) finish();
  await Promise.all(turns);
});
