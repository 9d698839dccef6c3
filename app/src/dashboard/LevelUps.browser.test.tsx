/*
 * Renders the component over a stored list of done tasks, then lengthens the list and expects one
 * celebration.
 */
import { expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import { writeStorageList } from '../storage/writeStorageList';
import { LevelUps } from './LevelUps';

test('a new level is celebrated, but not the level at the start', async () => {
  const finish = (count: number) =>
    writeStorageList(
      'nefo-archived-tasks',
      Array.from({ length: count }, (_, id) => ({ id, text: 'Done', done: true })),
    );
  finish(20);
  const playSound = Object.assign(vi.fn(), { stopAll() {} });
  await render(<LevelUps playSound={playSound} xpMultiplier={0.6} />);
  finish(31);
  await expect.element(page.getByText('Congratulations on reaching Lv.3')).toBeVisible();
  // A single call shows that the 20 tasks present at the start made no sound, only the step to 31.
  expect(playSound.mock.calls).toEqual([['levelup']]);
});
