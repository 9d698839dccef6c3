import { expect, inject, test } from 'vitest';
import { collide, launchProcesses } from './collisions';

test.each([
  ['a short list', { size: 5, writes: 4, pause: 60 }],
  ['a long list, and one window reloads', { size: 500, writes: 1, pause: 0, leaves: 'reloads' }],
] as const)(
  'three windows that write %s at once lose nothing of each other',
  async (_list, scenario) => {
    const browser = await launchProcesses();
    const { faults } = await collide(browser, inject('origin'), scenario, 4);
    await browser.close();
    expect(faults.flat()).toEqual([]);
  },
);
