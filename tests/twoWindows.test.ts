import { expect, inject, onTestFinished, test } from 'vitest';
import { openApplication } from './application';
import { collide, launchProcesses } from './collisions';

test('three windows that change one list at once lose no change, also when one reloads', async () => {
  const browser = await launchProcesses();
  onTestFinished(() => browser.close());
  const scenario = { size: 20, writes: 4, pause: 60, leaves: 'reloads' } as const;
  const { faults } = await collide(browser, inject('origin'), scenario, 3);
  expect(faults).toEqual([]);
});

test('half-written tasks and steps are kept when their window closes', async () => {
  const tasks = ['Pack', 'Call Mina'].map((text, id) => ({ id, text, partition: 'all' }));
  const { openWindow } = await openApplication({ records: { 'nefo-tasks': tasks } });
  const openPage = async () => {
    const page = await openWindow('/brain-dump');
    return {
      page,
      thought: page.getByRole('textbox', { name: 'Capture a thought' }),
      step: page.getByRole('textbox', { name: 'Break it down...' }),
      open: (text: string) => page.getByRole('button', { name: text, exact: true }).press('Enter'),
    };
  };

  const first = await openPage();
  await first.open('Pack');
  await first.step.pressSequentially('The other sh');
  await first.open('Call Mina');
  await expect.poll(() => first.step.textContent()).toBe('');
  await first.thought.pressSequentially('Ask Ada wh');
  await first.page.close({ runBeforeUnload: true });
  await expect.poll(() => first.page.isClosed()).toBe(true);

  const next = await openPage();
  await expect.poll(() => next.thought.textContent()).toContain('Ask Ada wh');
  await next.open('Pack');
  await expect.poll(() => next.step.textContent()).toContain('The other sh');
});
