import { expect, test } from 'vitest';
import { openApplication } from './application';
import { NOW } from './moment';

test('only one window announces the end of the timer, though all notice it at the same time', async () => {
  const { openWindow } = await openApplication();
  const openTimer = async () => {
    const page = await openWindow('/icon48.png');
    await page.context().clock.setSystemTime(NOW);
    await page.addInitScript(() => {
      const showNativeTimerCompleteNotification = async () => document.body.classList.add('told');
      Object.assign(window, { desktopBridge: { showNativeTimerCompleteNotification } });
    });
    await page.goto('/embed/clock');
    return page;
  };
  const windows = [await openTimer(), await openTimer(), await openTimer()];
  await windows[0]?.evaluate(() => {
    localStorage.setItem('nefo-timer-endtime', String(Date.now() + 3000));
    localStorage.setItem('nefo-timer-active', 'true');
    window.dispatchEvent(new StorageEvent('storage', { key: null }));
  });

  const told = windows.map(async (page) => {
    await page.getByRole('button', { name: 'Confirm' }).waitFor();
    // Windows announce it one after the other, so by its own turn all before it have had theirs.
    await page.evaluate(() => navigator.locks.request('nefo-timer-end', () => {}));
    return page.locator('.told').count();
  });
  expect((await Promise.all(told)).sort()).toEqual([0, 0, 1]);
});
