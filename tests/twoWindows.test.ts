import { expect, inject, onTestFinished, test } from 'vitest';
import { openApplication } from './application';
import { collide, launchProcesses } from './collisions';
import { NOW } from './moment';

test('three windows that change one list at once lose no change, also when one reloads', async () => {
  const browser = await launchProcesses();
  onTestFinished(() => browser.close());
  const scenario = { size: 20, writes: 4, pause: 60, leaves: 'reloads' } as const;
  const { faults } = await collide(browser, inject('origin'), scenario, 3);
  expect(faults).toEqual([]);
});

test('what a closed window has written joins what another one writes into the same text', async () => {
  const change = { id: 'text', text: '"Green tea"', was: '"Tea"' };
  const changes = [{ id: '1', inside: [change] }];
  const { openWindow } = await openApplication({
    records: {
      'nefo-tasks': [{ id: 1, text: 'Tea', partition: 'all' }],
      'tavrin-left-changes-closed': [{ key: 'nefo-tasks', at: `${NOW.getTime() - 1} a`, changes }],
    },
  });
  // The first window finds what was left.
  const other = await openWindow('/board');
  const page = await openWindow('/brain-dump');
  await page.getByText('Tea', { exact: true }).click();
  await page.getByRole('button', { name: 'Edit task' }).press('Enter');
  await page.keyboard.press('End');
  await page.keyboard.type(' with milk');
  await page.keyboard.press('Enter');
  const read = () => other.evaluate(() => JSON.parse(localStorage.getItem('nefo-tasks') ?? '[]'));
  await expect.poll(read).toMatchObject([{ text: 'Green tea with milk' }]);
  // The windows compare what is stored with what they know for some time.
  await other.waitForTimeout(1500);
  expect(await read()).toMatchObject([{ text: 'Green tea with milk' }]);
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
