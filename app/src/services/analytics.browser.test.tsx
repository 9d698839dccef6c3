/*
 * Checks what the statistics send by replacing fetch and reading the posted bodies. Each openPage
 * creates a separate service with its own key and stands for one page load. These pages share the
 * document and the browser's storage, so a choice or a block stored by one applies to pages opened
 * after it.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { render, renderHook } from 'vitest-browser-react';
import { createAnalytics } from './analytics';
import { useAnalytics } from './useAnalytics';

const address = location.href;
const request = vi.spyOn(window, 'fetch');
let page = 0;

beforeEach(() => {
  request.mockReset().mockImplementation(async () => new Response('{}'));
  // Vitest runs the returned function after each test, which undoes the changes of the address.
  return () => history.replaceState(null, '', address);
});

/** Opens a page with a key of its own, since pages of earlier tests still notice clicks. */
function openPage() {
  const analyticsKey = `page ${++page}`;
  const sent = () =>
    request.mock.calls
      .map(([, options]) => JSON.parse(String(options?.body)))
      .filter(({ key }) => key === analyticsKey);
  return { ...createAnalytics({ analyticsUrl: '/outside/analytics', analyticsKey }), sent };
}

const names = ({ sent }: ReturnType<typeof openPage>) => sent().map(({ event }) => event);

test('events arrive in order, and page addresses are sent without their secrets', async () => {
  history.replaceState(null, '', '/board/7?code=secret#access_token=secret');
  const { track, sent } = openPage();
  track('app_opened', { version: '1.9.4' });
  track('task_completed');
  // The client tracks page_viewed when it is created. Its module loads asynchronously, so both
  // events are already waiting by then and go out first.
  await expect.poll(sent).toMatchObject([
    {
      event: 'app_opened',
      properties: { version: '1.9.4', platform: 'web', timestamp: '2026-09-18T08:24:00.000Z' },
    },
    { event: 'task_completed' },
    { event: 'page_viewed', properties: { page: `${location.origin}/board/7` } },
  ]);
  expect(JSON.stringify(request.mock.calls)).not.toContain('secret');
});

test('on the pages for signing in, events wait until the user leaves them', async () => {
  history.replaceState(null, '', '/reset-password#access_token=secret');
  const page = openPage();
  page.track('app_opened');
  // On these pages init returns before it remembers a start, so a later call can still start the
  // client.
  expect(await page.init()).toBeNull();
  expect(page.sent()).toEqual([]);

  history.replaceState(null, '', '/');
  // The change of address sends nothing by itself. This event makes the service try again, and the
  // one that waited goes out ahead of it.
  page.track('task_completed');
  await expect.poll(() => names(page)).toEqual(['app_opened', 'task_completed', 'page_viewed']);
});

test('after an opt-out nothing is sent any more', async () => {
  const page = openPage();
  await page.init();
  await expect.poll(() => names(page)).toEqual(['page_viewed']);
  // Tracked while still allowed, but sent only in a later turn. The permission is checked again at
  // that point, so the opt-out on the next line still stops it.
  page.track('app_opened');
  page.setAnalyticsEnabled(false);
  page.track('task_completed');
  const nextPage = openPage();
  nextPage.track('app_opened');
  expect(await nextPage.init()).toBeNull();
  expect([names(page), names(nextPage)]).toEqual([['page_viewed'], []]);
});

// The last column lists what a second page in the same tab sends. A failed request or an error
// reply containing "blocked" silences the tab, while a plain 503 doesn't.
test.each([
  ['an unreachable service', () => Promise.reject(new TypeError('Failed to fetch')), []],
  ['a filter', async () => new Response('Request blocked', { status: 403 }), []],
  ['a busy service', async () => new Response('', { status: 503 }), ['app_opened', 'page_viewed']],
])('after %s this tab sends %j', async (_hindrance, answer, events) => {
  request.mockImplementation(answer);
  const page = openPage();
  await page.init();
  await expect.poll(() => names(page)).toEqual(['page_viewed']);
  // The poll ends as soon as the request is made. This turn lets its outcome be handled, so that a
  // block is stored before the next page reads it.
  await new Promise((resolve) => setTimeout(resolve));
  const reloaded = openPage();
  reloaded.track('app_opened');
  await reloaded.init();
  expect(names(reloaded)).toEqual(events);
});

test('a click sends the kind of control, and nothing that the user wrote', async () => {
  const page = openPage();
  await page.init();
  const screen = await render(
    <section data-dashboard-card="brainDump">
      <div data-schedule-text="Secret">
        <input
          type="checkbox"
          className="analytics-task-checkbox"
          aria-label="Secret"
          title="Secret"
        />
      </div>
      <input className="ph-no-capture" defaultValue="Secret" />
    </section>,
  );
  // This field is inside ph-no-capture and must send nothing. It is clicked first, so an event
  // from it would show up before the checkbox's in the list below.
  await screen.getByRole('textbox').click();
  await screen.getByRole('checkbox').click();
  await expect.poll(() => names(page)).toEqual(['page_viewed', 'control_clicked']);
  expect(page.sent()[1].properties).toMatchObject({
    element: 'input',
    name: 'analytics-task-checkbox',
    module: 'brainDump',
  });
  expect(JSON.stringify(page.sent())).not.toContain('Secret');
});

test('the choice can be changed while the service is blocked', async () => {
  // This mark stops sending in the tab but isn't the user's choice, which is kept separately in
  // local storage.
  sessionStorage.setItem('nefo-analytics-blocked', 'true');
  const { result } = await renderHook(useAnalytics);
  expect(result.current.isEnabled).toBe(true);
  result.current.setEnabled(false);
  await expect.poll(() => result.current.isEnabled).toBe(false);
  expect(localStorage.getItem('nefo-send-stats')).toBe('false');
});
