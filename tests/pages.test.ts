/*
 * Opens the built application in real browser windows and checks how its pages load, fail and
 * react to input. Most tests first open an icon: it gives the window the application's origin
 * while none of its code runs, so that routes, listeners and init scripts are in place before the
 * real navigation. Scripts are then aborted or held back by name to fix the moment of a failure or
 * of an action. Stored records and a second window show what survives.
 */
import { readFile } from 'node:fs/promises';
import type { Page } from 'playwright';
import { expect, test } from 'vitest';
import { findAccessibilityFaults } from './accessibility';
import { holdBack, openApplication } from './application';
import { isLoaded } from './page/isLoaded';

test('a module on its own page shows the same records without loading the dashboard’s code', async () => {
  const { openWindow } = await openApplication();
  const dashboard = await openWindow();
  // The address of the dashboard's own script, which the module's page must not request.
  const code = await dashboard
    .locator('script[src*="/assets/"]')
    .evaluate((script: HTMLScriptElement) => script.src);

  const page = await openWindow('/icon48.png');
  const asked: string[] = [];
  page.on('request', (request) => void asked.push(request.url()));
  await page.goto('/brain-dump');
  await page.getByRole('textbox').fill('Water the plants');
  await page.keyboard.press('Enter');

  await dashboard.getByRole('checkbox', { name: 'Water the plants' }).waitFor();
  // Makes sure that scripts were recorded at all, since the next check would also pass with an
  // empty list.
  expect(asked.filter((url) => url.endsWith('.js'))).not.toEqual([]);
  expect(asked).not.toContain(code);
});

test('a page whose module fails to load reloads once, then offers help, and keeps all records', async () => {
  const { openWindow } = await openApplication({ records: { 'nefo-tasks': [{ id: 1 }] } });
  const page = await openWindow('/icon48.png');
  let starts = 0;
  page.on('domcontentloaded', () => starts++);
  await page.route('**/BrainDump*.js', (route) => route.abort());
  await page.goto('/brain-dump');
  // A trial click waits until the button can be pressed, but does not press it, so no reload by
  // hand is counted.
  await page.getByRole('button', { name: 'Reload' }).click({ trial: true });
  // One start for the navigation and one for the automatic reload.
  expect(starts).toBe(2);

  await page.unroute('**/BrainDump*.js');
  // The page marks its automatic reload in session storage. The mark must outlast the failure, and
  // the reset must remove it without touching the tasks.
  const isMarked = () =>
    page.evaluate(() => Object.keys(sessionStorage).some((key) => key.startsWith('nefo-lazy-')));
  expect(await isMarked()).toBe(true);
  await page.getByRole('button', { name: 'Reset Cache' }).click();
  await page.waitForURL('/');
  expect(await isMarked()).toBe(false);
  expect(await page.evaluate(() => localStorage.getItem('nefo-tasks'))).toBe('[{"id":1}]');
});

test('a page that is reset because of one module keeps half a sentence in another, for itself alone', async () => {
  // The mark stands for a device whose data was deleted once.
  const { openWindow } = await openApplication({ records: { 'tavrin-cleared': 1 } });
  const page = await openWindow('/icon48.png');
  await page.route('**/CalendarModule*.js', (route) => route.abort());
  await page.goto('/');
  const reset = page.getByRole('button', { name: 'Reset Cache' });
  // Waits for the failed module's button without resetting yet, since the text has to be typed
  // first.
  await reset.click({ trial: true });
  const field = (window: Page) => window.getByRole('textbox', { name: /^Enter to send/ });
  await field(page).fill('Water the');
  // An open page copies its drafts for the case that it crashes.
  await page.waitForFunction(() =>
    Object.keys(localStorage).some((key) => key.startsWith('nefo-open-page-')),
  );
  // The copy in storage now lags behind the field. Only the full sentence after the reset proves
  // that the latest text was kept, not the older copy.
  await field(page).fill('Water the plants');
  await page.unroute('**/CalendarModule*.js');
  await reset.click();
  await reset.waitFor({ state: 'detached' });
  await expect.poll(() => field(page).innerText()).toBe('Water the plants');
  // A new window must start empty, although it shares local storage with the first.
  expect(await field(await openWindow()).innerText()).toBe('');
});

// Each case brings its own way to break the page, applied before the navigation. In the last, a
// number stands where the page expects a function, so calling it throws.
test.each<[string, string, (page: Page) => Promise<unknown>]>([
  [
    'the data dialog',
    '/?panel=data',
    (page) => page.route('**/DataManager*.js', (route) => route.abort()),
  ],
  ['a module', '/', (page) => page.route('**/CalendarModule*.js', (route) => route.abort())],
  [
    'the whole page',
    '/',
    (page) =>
      page.addInitScript(() => Object.assign(window, { desktopBridge: { onDesktopCommand: 7 } })),
  ],
])('if %s fails, a backup can still be saved', async (_, path, breakIt) => {
  const { openWindow } = await openApplication({ records: { 'nefo-tasks': [{ id: 1 }] } });
  const page = await openWindow('/icon48.png');
  await breakIt(page);
  await page.goto(path);
  // The wait begins before the click and is awaited after it, or a fast download could be missed.
  const download = page.waitForEvent('download');
  await page.getByRole('button', { name: 'Save Backup' }).click();
  const backup = await readFile(await (await download).path(), 'utf8');
  expect(JSON.parse(backup)['nefo-tasks']).toEqual([{ id: 1 }]);
});

test.each(['/', '/brain-dump'])('on %s, a link opens an accessible dialog', async (path) => {
  const { openWindow } = await openApplication({
    records: {
      'nefo-tasks': [{ id: 1, text: 'Pack [Bags](tavrin://board/7)' }],
      'nefo-pasteboard': [{ id: 7, type: 'text', title: 'Bags', content: 'Passport' }],
    },
  });
  const page = await openWindow(path);
  await page.getByTestId('brain-dump-task-1').getByRole('link', { name: 'Bags' }).click();
  await page.getByRole('dialog').getByText('Passport').waitFor();
  expect(await findAccessibilityFaults(page)).toEqual([]);
  // The dialog must open in place: the address still ends with the path that was opened.
  expect(page.url()).toMatch(new RegExp(`${path}$`));
});

const PHONE = { isMobile: true, hasTouch: true, viewport: { width: 390, height: 800 } };

test('on a phone, the Back button closes what fills the screen, and only then leaves the page', async () => {
  const { openWindow } = await openApplication(PHONE);
  // Puts a page into the history before the dashboard, so that the last Back has somewhere to go.
  const page = await openWindow('/changelog');
  await page.goto('/');
  await page.getByRole('button', { name: 'Brain Dump', exact: true }).first().tap();
  const composers = page.getByRole('textbox', { name: 'Capture a thought' });
  await composers.last().tap();
  await page.keyboard.type('Call An');
  await page.goBack();
  // Back closes the large view and leaves one field. The next letter is typed without a tap, so
  // "Call Ann" appears only if that field has both the draft and the focus.
  await expect.poll(() => composers.count()).toBe(1);
  await page.keyboard.type('n');
  await expect.poll(() => composers.textContent()).toBe('Call Ann');

  const help = page.getByRole('dialog', { name: 'Help & Settings' });
  const openHelp = async () => {
    await page.getByRole('button', { name: 'Help' }).tap();
    await help.waitFor();
  };
  await openHelp();
  await help.getByRole('button', { name: 'Data Management' }).tap();
  const data = page.getByRole('dialog', { name: 'Storage & Backups' });
  await data.waitFor();
  // With two dialogs open, one Back may close only the upper one.
  await page.goBack();
  await data.waitFor({ state: 'detached' });
  await help.waitFor();
  // Reloads while the help is open, to check that Back still closes help opened after the reload.
  await page.reload();
  await openHelp();
  await page.goBack();
  await help.waitFor({ state: 'detached' });
  await openHelp();
  await help.getByRole('button', { name: 'Close' }).tap();
  await help.waitFor({ state: 'detached' });
  // The help was closed by its button this time. A history entry left over from it would use up
  // this Back and keep the page on the dashboard.
  await page.goBack();
  await page.waitForURL('**/changelog');
});

test('tools that otherwise show on hover are always visible on a touch screen', async () => {
  const { openWindow } = await openApplication(PHONE);
  const page = await openWindow();
  await page.locator('[data-dashboard-card=timer] .quiet').first().waitFor();
  const tools = await page
    .locator('.quiet')
    .evaluateAll((all) => all.map((tool) => getComputedStyle(tool).opacity));
  // The set reduces equal values to one, so this fails for a hidden tool and also if no tool was
  // found.
  expect([...new Set(tools)]).toEqual(['1']);
});

test('the wheel scrolls the dashboard with the pointer over any module', async () => {
  const { openWindow } = await openApplication({ viewport: { width: 1280, height: 600 } });
  const page = await openWindow();
  const cards = page.locator('[data-dashboard-card]');
  await cards.first().waitFor();
  for (const card of await cards.all()) {
    // Centering the card first keeps the pointer on it and settles the scroll position before it
    // is read.
    await card.evaluate((element) => element.scrollIntoView({ block: 'center' }));
    await card.hover();
    const start = await page.evaluate(() => scrollY);
    // At the end of the page, only scrolling up is possible.
    const step = await page.evaluate(() => (scrollY > 300 ? -300 : 300));
    await page.mouse.wheel(0, step);
    await expect.poll(() => page.evaluate(() => scrollY)).not.toBe(start);
  }
});

test('on small screens, too, the field for new tasks can be pressed as the page opens', async () => {
  const { openWindow } = await openApplication();
  const page = await openWindow();
  // The form around the field, which is replaced as soon as the code for links has loaded.
  const composer = page.locator('form', { has: page.getByPlaceholder('Capture a thought') });
  for (const height of [600, 720, 790]) {
    await page.setViewportSize({ width: 1280, height });
    // Asks which element lies on top at the middle of the form. A form below the window's edge
    // fails as well, because no element is found there.
    const isOnTop = await composer.evaluate((form) => {
      const { x, y, width, height } = form.getBoundingClientRect();
      return form.contains(document.elementFromPoint(x + width / 2, y + height / 2));
    });
    // A soft check lets the remaining heights run after a failure.
    expect.soft(isOnTop, `${height} px high`).toBe(true);
  }
});

test('a text field that gets the focus is not covered by the navigation', async () => {
  const { openWindow } = await openApplication({ viewport: { width: 700, height: 600 } });
  const page = await openWindow();
  const bar = await page.getByRole('navigation', { name: 'Tavrin' }).boundingBox();
  // Places the field's lower edge 40 px above the window's: at a height of 600, an edge at 900
  // scrolls by 340 to 560. The edge is measured again right after the focus, when the page must
  // have moved it above the bar.
  const lowerEdge = await page.getByPlaceholder('Capture a thought').evaluate((composer) => {
    const bottom = () => composer.getBoundingClientRect().bottom;
    scrollBy({ top: bottom() - innerHeight + 40, behavior: 'instant' });
    composer.focus();
    return bottom();
  });
  expect(lowerEdge).toBeLessThan(bar?.y ?? 0);
});

test('a task can be dragged and a link chosen while the code for it is still loading', async () => {
  const { openWindow } = await openApplication({
    records: {
      'nefo-tasks': ['Milk', 'Tea', 'Jam'].map((text, id) => ({ id, text })),
      'nefo-pasteboard': [{ id: 7, type: 'text', content: 'Bags' }],
    },
  });
  const page = await openWindow('/icon48.png');
  // Both scripts must be held back before the page asks for them.
  const drags = holdBack(page, 'TaskListDrags');
  const picker = holdBack(page, 'ReferencePicker');
  await page.goto('/');

  const task = (text: string) => page.locator('[data-braindump-task-id]', { hasText: text });
  await task('Milk').hover();
  await page.mouse.down();
  await task('Tea').hover();
  // The drag code arrives only now, with the button already down and the pointer on another task,
  // so it has to take over a drag that has begun.
  await (await drags).continue();
  await page.locator('[data-braindump-list]').waitFor();
  // Force skips the check that this task itself would receive the pointer, which need not hold
  // during a drag.
  await task('Jam').hover({ force: true });
  await page.mouse.up();
  // An empty text matches every task, so this reads the whole list: Milk has moved from the first
  // place to the last.
  await expect.poll(() => task('').allTextContents()).toEqual(['Tea', 'Jam', 'Milk']);

  await page.getByRole('textbox').first().click();
  await page.keyboard.type('[[Bag');
  // This Enter is pressed before the picker's code is there and must still choose the link. The
  // Enter after the link appears adds the task.
  await page.keyboard.press('Enter');
  await (await picker).continue();
  await page.getByRole('textbox').first().getByRole('link', { name: 'Bags' }).waitFor();
  await page.keyboard.press('Enter');
  await task('Bags').getByRole('link').waitFor();
});

test('a module that never finishes loading does not delay the others', async () => {
  const { openWindow } = await openApplication();
  const page = await openWindow('/icon48.png');
  // The held request is never continued, so this module stays in its loading state to the end.
  holdBack(page, 'FocusPill');
  await page.goto('/');
  await page.locator('[data-calendar-module]').waitFor();
  expect(await page.locator('[data-dashboard-card=timer] [data-loading]').count()).toBe(1);
});

test('a widget page shows its module or offers a reload, and in a browser opens the dashboard', async () => {
  const { openWindow } = await openApplication();
  const page = await openWindow('/widget.html?type=calendar&id=1');
  // Without a desktop bridge, the widget page gives way to the dashboard.
  await page.waitForURL('/');

  // The init script runs before the page's own scripts at each later navigation, so the next pages
  // find a bridge.
  await page.addInitScript(() => Object.assign(window, { desktopBridge: {} }));
  await page.goto('/widget.html?type=calendar&id=1');
  await page.locator('[data-calendar-module]').waitFor();

  await page.route('**/BrainDump*.js', (route) => route.abort());
  await page.goto('/widget.html?type=brainDump&id=1');
  await page.getByRole('button', { name: 'Reload' }).waitFor();
});

test('the help links to the changelog, which shows the same dates in every time zone', async () => {
  const { openWindow } = await openApplication({ timezoneId: 'America/Los_Angeles' });
  const dashboard = await openWindow();
  await dashboard.getByRole('button', { name: 'Help' }).click();
  const opened = dashboard.waitForEvent('popup');
  await dashboard.getByRole('link', { name: 'Changelog' }).click();

  const page = await opened;
  const latest = page.locator('time').first();
  // Number drops a leading zero: "2026-09-08" must be shown with " 8, 2026" at its end. Los
  // Angeles is behind UTC, so a date read as midnight UTC and shown in local time would be a day
  // early.
  const [year, , day] = String(await latest.getAttribute('datetime')).split('-');
  expect(await latest.textContent()).toMatch(new RegExp(` ${Number(day)}, ${year}$`));
  expect(await page.title()).toBe('Changelog · Tavrin');

  await page.goto('/changelog/');
  await expect.poll(() => page.title()).toBe('Changelog · Tavrin');
});

test('the dashboard opens at an unknown address, and from a file', async () => {
  const { openWindow } = await openApplication();
  const file = new URL('../.cache/tests/index.html', import.meta.url);
  for (const address of ['/clock/unknown', file.href]) {
    const page = await openWindow(address);
    await page.getByRole('textbox').waitFor();
  }
});

test.each(['/calendar', '/embed/clock?theme=dark', '/changelog'])(
  '%s passes the accessibility check',
  async (path) => {
    const { openWindow } = await openApplication();
    const page = await openWindow(path);
    // Parts that load later would otherwise escape the check.
    await page.waitForFunction(isLoaded);
    expect(await findAccessibilityFaults(page)).toEqual([]);
  },
);
