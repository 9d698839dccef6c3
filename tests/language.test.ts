import { expect, test } from 'vitest';
import { openApplication } from './application';

test('the other language waits for the first screen, and when it did not arrive for the switch', async () => {
  const { openWindow } = await openApplication();
  const elsewhere = await openWindow('/icon48.png');
  const profile = elsewhere.context();
  const sent: string[] = [];
  await profile.route('**/BrainDump-*.js', async (route) => {
    await new Promise((resolve) => setTimeout(resolve, 1000));
    sent.push('screen');
    await route.continue();
  });
  await profile.route(
    '**/zhCN-*.js',
    async (route) => {
      sent.push('language');
      await route.abort();
    },
    { times: 1 },
  );

  const failure = profile.waitForEvent('requestfailed');
  const page = await openWindow();
  await failure;
  expect(sent.join()).toMatch(/^(screen,)+language$/);

  await elsewhere.evaluate(() => localStorage.setItem('nefo-language', 'zh-CN'));
  await page.locator('html[lang=zh-CN]').getByText('大脑是用来想事情的').waitFor();
});
