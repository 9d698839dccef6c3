import { expect, inject, onTestFinished, test } from 'vitest';
import { collide, launchProcesses } from './collisions';

test('three windows that write one list at once lose nothing of each other, also when one reloads', async () => {
  const browser = await launchProcesses();
  onTestFinished(() => browser.close());
  const scenario = { size: 20, writes: 4, pause: 60, leaves: 'reloads' } as const;
  const { faults } = await collide(browser, inject('origin'), scenario, 3);
  expect(faults).toEqual([]);
});
