/*
 * Tests the public pages as a reader meets them: their links, their text without scripts, the
 * choice of language, embedding, reloads after a release, and the demos. Several tests open a
 * picture first, which gives them a page where they can set up routes or a clock before the page
 * under test loads. Held or invented answers then let them decide the order of events.
 */
import { expect, inject, test } from 'vitest';
import about from '../../app/src/content/locales/zh-CN/about_page.json' with { type: 'json' };
import { readModulePath } from '../../app/src/dashboard/standalone/modulePath';
import { openApplication } from '../application';
import { PAGES } from './sitePages';

const ENGLISH = { locale: 'en-GB' };

test('every link within the site leads to an existing page', async () => {
  const origin = inject('origin');
  // Holds the promises of the texts, so that each path is fetched once however many links lead to
  // it.
  const known = new Map<string, Promise<string>>();
  const read = (path: string) => {
    const text = known.get(path) ?? fetch(origin + path).then((answer) => answer.text());
    known.set(path, text);
    return text;
  };
  // The server answers an unknown path with the dashboard, so this text serves as the sign of a
  // missing page.
  const dashboard = await read('/');
  const broken = new Set<string>();
  for (const page of [...PAGES, '/cloud-api']) {
    const markup = await read(page);
    for (const [, address = ''] of markup.matchAll(/<a[^>]* href="([^"]+)"/g)) {
      const {
        origin: site,
        pathname,
        hash,
      } = new URL(address.replaceAll('&amp;', '&'), origin + page);
      // Links to other sites are not followed.
      if (site !== origin) continue;
      const isApplication = pathname === '/' || readModulePath(pathname);
      const target = pathname === page ? markup : await read(pathname);
      // With a hash, the target must contain that id. Without one, it must differ from the
      // dashboard. Paths of the application are exempt, as they rightly show the dashboard.
      const isThere = hash ? target.includes(`id="${hash.slice(1)}"`) : target !== dashboard;
      if (!isApplication && !isThere) broken.add(`${page}: ${address}`);
    }
  }
  expect([...broken]).toEqual([]);
});

test('the site can be read completely without scripts', async () => {
  const { openWindow } = await openApplication({ javaScriptEnabled: false, locale: 'zh-CN' });
  const page = await openWindow('/product');
  // A trial click presses nothing, but waits until the text is visible and uncovered. Text that is
  // merely in the markup would not pass.
  await page.getByRole('heading', { name: '急救模式' }).click({ trial: true });
  await page.goto('/product/hormone-radar');
  await page.getByText('收尾，少开新头').click({ trial: true });
  await page.goto('/privacy');
  await page.getByRole('cell', { name: '周期记录' }).first().click({ trial: true });
});

test('English readers never see another language, and a chosen one applies to every window', async () => {
  const { openWindow } = await openApplication(ENGLISH);
  const page = await openWindow('/icon48.png');
  // Each request for a language file waits here until the test calls its entry, in the order of
  // the requests.
  const held: (() => void)[] = [];
  await page.route('**/locales/*.json', async (route) => {
    await new Promise<void>((resolve) => void held.push(resolve));
    await route.continue();
  });
  await page.goto('/about');
  const heading = page.getByRole('heading', { level: 1 });
  const english = await heading.textContent();
  // `\w` covers only Latin letters, digits and the underscore, so a Chinese heading fails. The
  // file is still held at this point or has just been asked for.
  expect(english).toMatch(/^[\w\s’.,]+$/);
  await expect.poll(() => held.length).toBe(1);
  held[0]?.();

  const [chinese, back] = ['CN', 'EN'].map((name) => page.getByRole('button', { name }));
  await chinese?.click();
  await expect.poll(() => held.length).toBe(2);
  // The last click counts, even if the file for an earlier one arrives later.
  await back?.click();
  // The Chinese file arrives only now, after English was chosen again, and must not change the
  // heading.
  held[1]?.();
  await expect.poll(() => back?.getAttribute('aria-pressed')).toBe('true');
  expect(await heading.textContent()).toBe(english);
  expect(await page.evaluate(() => localStorage.getItem('nefo-language'))).toBe('en');

  // Nobody would release further requests of this page.
  await page.unroute('**/locales/*.json');
  const other = await openWindow('/terms');
  await other.getByRole('button', { name: 'CN' }).click();
  // This heading is in the first window, while the click was in the other one.
  await expect.poll(() => heading.textContent()).toBe(about.hero.title);
  await other.goto('/cloud-api');
  await other.getByRole('heading', { name: 'TAVRIN 云端 API' }).waitFor();
});

test('an embedding page fits a frame to its module, and ignores messages of other frames', async () => {
  const { openWindow } = await openApplication();
  const page = await openWindow('/icon48.png');
  const host = `
    <iframe data-tavrin-embed src="/embed/clock.html"></iframe>
    <iframe data-tavrin-embed data-tavrin-resize="false" title="Board" src="/embed/board/"></iframe>
    <iframe data-tavrin-embed src="/embed/clock/settings"></iframe>
    <script src="/embed.js"></script>`;
  // Matches `/host` and everything below `/embed/`, but not `/embed.js`, which comes from the
  // server. The frames stay empty, so only the test sends messages from them.
  await page.route(/\/(host$|embed\/)/, (route) =>
    route.fulfill({
      body: route.request().url().endsWith('host') ? host : '',
      contentType: 'text/html',
    }),
  );
  await page.goto('/host');
  // The markup gives the first frame no title, so this one shows that the script has run.
  await page.waitForFunction(() => document.querySelector('iframe')?.title === 'TAVRIN');
  const say = (index: number, message: object) =>
    page.frames()[index + 1]?.evaluate((data) => {
      window.parent.postMessage({ source: 'tavrin-embed', version: 1, ...data }, '*');
    }, message);
  // Adds the index of the frame to the page's title for each resize event.
  await page.evaluate(() => {
    addEventListener('tavrin:resize', ({ target }) => {
      document.title += [...document.querySelectorAll('iframe')].indexOf(target as never);
    });
  });
  const frames = page.locator('iframe');
  const heights = () => frames.evaluateAll((all) => all.map(({ style }) => style.height));

  // Heights are rounded up and kept from 320 to 1600: 500.2 gives 501, 100 gives 320 and 2000
  // gives 1600. The text `'900'` is ignored, so 1600 remains.
  for (const [height, shown] of [
    [500.2, '501px'],
    [100, '320px'],
    [2000, '1600px'],
    ['900', '1600px'],
  ]) {
    await say(0, { event: 'resize', height });
    await expect.poll(heights).toEqual([shown, '', '']);
  }
  await say(0, { event: 'resize', height: 700, version: '1' });
  await say(2, { event: 'resize', height: 700 });
  await say(1, { event: 'resize', height: 700 });
  // The second frame reports its event but keeps its height, as it has
  // `data-tavrin-resize="false"`. No 2 appears: the message of the third frame is dropped. The
  // text `'1'` as version does not set 700 either.
  await expect.poll(() => page.title()).toBe('00001');
  expect(await heights()).toEqual(['1600px', '', '']);
});

test('a new release reloads a page, but not while the user types in its module', async () => {
  const { openWindow } = await openApplication(ENGLISH);
  const page = await openWindow('/icon48.png');
  // Has to come before the page loads, so that the page's timers run on this clock.
  await page.clock.install();
  let version = '1';
  let told = 0;
  await page.route('**/version.json*', async (route) => {
    await route.fulfill({ json: { version } });
    told++;
  });
  await page.goto('/product/brain-dump');
  await page.evaluate(() => {
    // Records the reload and prevents it, since the record would be lost with the page.
    navigation.addEventListener('navigate', (event) => {
      document.body.dataset.reloaded = event.navigationType;
      event.preventDefault();
    });
  });
  const wasReloaded = async () => {
    // Runs the timers of ten seconds at once, so that a delayed reload would show.
    await page.clock.runFor(10_000);
    return page.evaluate(() => document.body.dataset.reloaded === 'reload');
  };
  // The page looks for a new release when it becomes visible, but only once its texts have loaded.
  const look = async () => {
    // Repeats the event until one more answer has been given, since the page ignores it at first.
    const before = told;
    await expect
      .poll(async () => {
        await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
        return told;
      })
      .toBeGreaterThan(before);
  };
  // The page sees version 1 first, so that 2 is a change.
  await look();
  version = '2';
  await page.locator('[data-live]').scrollIntoViewIfNeeded();
  await page.frameLocator('[data-live] iframe').getByRole('textbox').fill('Call Mina');
  await look();
  expect(await wasReloaded()).toBe(false);

  // Seen from the page, the focused element is the frame. Leaving it is enough for the reload,
  // without another look: it was only put off.
  await page.evaluate(() => (document.activeElement as HTMLElement).blur());
  expect(await wasReloaded()).toBe(true);
});

test('the demos on the site work', async () => {
  const { openWindow } = await openApplication(ENGLISH);
  const page = await openWindow('/product/hormone-radar');
  await page.getByRole('button', { name: '14', exact: true }).click();
  await page.locator('#radar-title', { hasText: 'Summer' }).waitFor();
  await page.getByText('Around ovulation').click({ trial: true });
  await page.getByRole('button', { name: 'CN' }).click();
  await page.locator('#radar-title', { hasText: '夏季' }).waitFor();
  await page.getByRole('button', { name: 'EN' }).click();

  await page.goto('/product/energy-menu');
  const roll = page.locator('#roll-btn');
  await roll.click();
  // The button is locked while it rolls, and the result stays empty until the end.
  expect(await roll.isDisabled()).toBe(true);
  await page.locator('#result-text:not(:empty)').waitFor();
  expect(await roll.textContent()).toMatch(/^[A-Z][\w\s]+$/);

  await page.goto('/product/board');
  await page.getByRole('button', { name: 'Topics' }).click();
  await page.getByText('Topic Ideas').waitFor();

  await page.goto('/product/breath-orb');
  await page.getByRole('button', { name: '4-7-8' }).click();
  await page.locator('#content-478 h3').click({ trial: true });

  await page.goto('/product/brain-dump');
  await page.getByRole('textbox').fill('Call Mina');
  await page.keyboard.press('Enter');
  await page.reload();
  await page.getByRole('listitem').getByText('Call Mina').waitFor();
  // Not sent with Enter, unlike the first thought. Both have to reach the real module.
  await page.getByRole('textbox').fill('Mail the');
  await page.getByRole('link', { name: 'Open this module' }).first().click();
  // The real list has them as a text that can still be sent, or deleted.
  const field = page.getByRole('textbox', { name: 'Capture a thought' });
  await expect
    .poll(() => field.evaluate((editor: HTMLTextAreaElement) => editor.value))
    .toBe('Call Mina\nMail the');

  await page.goto('/product#module-noise');
  await page.locator('#module-noise').click({ trial: true });
});
