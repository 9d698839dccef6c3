/*
 * Checks that texts of a language load apart from the first screen. The first test holds back two
 * scripts to fix the order of loading, lets the second one fail, and expects it to be fetched
 * again when another window changes the stored language. The second test never answers requests
 * for the remaining texts and searches the page for names of texts shown in place of the words.
 */
import type { Page } from 'playwright';
import { expect, test } from 'vitest';
import { holdBack, openApplication } from './application';

test('the other language loads after the first screen, and again at the switch if that failed', async () => {
  const { openWindow } = await openApplication();
  const elsewhere = await openWindow('/icon48.png');
  const page = await openWindow('/icon48.png');
  await page.clock.install();
  const screen = holdBack(page, 'task-list-');
  const texts = holdBack(page, 'zhCN-');
  await page.goto('/', { waitUntil: 'commit' });
  await page.locator('[data-loading]').first().waitFor();
  // The race ends with undefined only if five seconds of page time pass before the texts are
  // requested, because the first screen is still held back.
  expect(await Promise.race([texts, page.clock.runFor(5000)])).toBeUndefined();
  await (await screen).continue();
  await (await texts).abort();
  // Without this, the new attempt at the switch would be caught as well.
  await page.unroute('**/zhCN-*.js');

  // A write raises a storage event only in other windows of the same origin, so the change is made
  // elsewhere.
  await elsewhere.evaluate(() => localStorage.setItem('nefo-language', 'zh-CN'));
  await page.locator('html[lang=zh-CN]').getByText('大脑是用来想事情的').waitFor();
});

test.each(['en', 'zh-CN'])(
  'in %s, the first screen is complete before the remaining texts have loaded',
  async (locale) => {
    const tasks = [
      { id: 1, text: 'Buy milk', dueDate: '2026-09-19' },
      { id: 2, text: 'Buy tea', done: true, completedAt: '2026-09-18T08:00:00.000Z' },
    ];
    const { openWindow } = await openApplication({ locale, records: { 'nefo-tasks': tasks } });
    const page = await openWindow('/icon48.png');
    await page.route('**/{en,zhCN}-*.js', () => new Promise(() => {}));
    for (const [path, shown] of [
      ['/', 'text=Buy tea'],
      ['/calendar', 'h1'],
      ['/changelog', 'h1'],
    ] as const) {
      await page.goto(path);
      await page.locator(shown).waitFor();
      expect(await findTextNames(page)).toEqual([]);
    }
  },
);

/**
 * Collects text nodes and attribute values, then keeps those made of letters with dots between
 * them: "tasks.add" counts as a name, "Buy tea" does not.
 */
async function findTextNames(page: Page) {
  const texts = await page.locator('body *').evaluateAll((elements) =>
    elements.flatMap((element) => [
      ...[...element.childNodes].map((node) => node.nodeValue),
      // The site's header keeps the names of its texts in this attribute, for a change of language.
      ...[...element.attributes].map(({ name, value }) => name !== 'data-i18n' && value),
    ]),
  );
  return texts.filter((text) => /^[a-z]+(\.[a-z]+)+$/i.test(text ? text.trim() : ''));
}
