/*
 * Tries the account in browser windows: links in mails, a change of account, signing out, and the
 * place of buttons while the account loads. Two tests plant texts with the word secret in the
 * browser's storages, let another account in or clear the device, and search the storages for that
 * word. Each openApplication serves as a device of its own, and the windows opened from it are its
 * tabs.
 */
import type { Page } from 'playwright';
import { expect, test } from 'vitest';
import { holdBack, openApplication, readMail } from './application';
import { enter, register } from './signIn';

const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name });

const EMAIL = 'mails@x.example';

test('links in mails open the account or the form for a new password', async () => {
  const { openWindow } = await openApplication();
  const page = await openWindow('/login');
  await button(page, 'No account? Register').click();
  await page.getByRole('textbox', { name: 'Email' }).fill(EMAIL);
  await page.getByLabel('Password', { exact: true }).fill('correct horse');
  await button(page, 'Register').click();
  await page.getByRole('textbox', { name: '8-digit email code' }).waitFor();

  const { link } = await readMail(EMAIL);
  await page.goto(link);
  await page.getByText(EMAIL).waitFor();
  // The link signs in by a token, which must not stay in the address.
  expect(page.url()).not.toContain('token');
  await button(page, 'Close').click();
  expect(new URL(page.url()).pathname).toBe('/');

  // The link has been used by now, so opening it on another device has to fail.
  const other = await (await openApplication()).openWindow(link);
  await other.getByText('Code expired, please try again').waitFor();
  await other.getByRole('textbox', { name: 'Email' }).fill(EMAIL);
  await button(other, 'Forgot password?').click();
  // Waits for this text before reading the mail, so that the mail is the one for the new password.
  await other.getByText('Password reset email sent').waitFor();
  await other.goto((await readMail(EMAIL)).link);
  await other.getByLabel('New password', { exact: true }).fill('battery staple');
  await other.getByLabel('Repeat the new password').fill('battery staple');
  await button(other, 'Save password').click();
  await button(other, 'Back to Tavrin').click();
  await other.getByText(EMAIL).waitFor();
});

const findTask = (page: Page, text: string) => page.getByRole('checkbox', { name: text });
const composer = (page: Page) => page.locator('[data-board-mention=input]').first();

/**
 * Returns only when the task is shown, so callers can go on at once.
 */
async function addTask(page: Page, text: string) {
  await composer(page).fill(text);
  await page.keyboard.press('Enter');
  await findTask(page, text).waitFor();
}

/** Leaves what a shown picture, an interrupted download and a deleted card leave behind. */
const leaveTraces = (page: Page) =>
  page.evaluate(async () => {
    const pictures = await caches.open('tavrin-private-media-v1');
    await pictures.put('https://x.invalid/secret', new Response('Secret picture'));
    // Without a handler for upgrades this creates no store, so the application must have made the
    // database before.
    const request = indexedDB.open('tavrin-sync-downloads', 1);
    await new Promise((resolve) => {
      request.onsuccess = resolve;
    });
    const change = request.result.transaction('checkpoints', 'readwrite');
    change.objectStore('checkpoints').put('Secret download', 'compact-v2:somebody');
    // Waits for the whole transaction, not just the put, so the text is stored before the test
    // goes on.
    await new Promise((resolve) => {
      change.oncomplete = resolve;
    });
    // An open connection would hold up the deletion of the database.
    request.result.close();
    localStorage.setItem('nefo-trash-bin', '["Secret trash"]');
  });

/** Returns every text with "secret" that the browser still stores, in any of its storages. */
const readTraces = (page: Page) =>
  page.evaluate(async () => {
    // Flattening the pairs searches the names as well as the values.
    const texts = [...Object.entries(localStorage), ...Object.entries(sessionStorage)].flat();
    for (const name of await caches.keys()) {
      const cache = await caches.open(name);
      for (const request of await cache.keys()) {
        texts.push(request.url, (await (await cache.match(request))?.text()) ?? '');
      }
    }
    for (const { name = '' } of await indexedDB.databases()) {
      const request = indexedDB.open(name);
      await new Promise((resolve) => {
        request.onsuccess = resolve;
      });
      for (const store of request.result.objectStoreNames) {
        const values = request.result.transaction(store).objectStore(store).getAll();
        await new Promise((resolve) => {
          values.onsuccess = resolve;
        });
        // As JSON, a text is found however deep it lies in a record.
        texts.push(JSON.stringify(values.result));
      }
      request.result.close();
    }
    // Ignores case, so both the address ending in secret and the text Secret picture are found.
    return texts.filter((text) => /secret/i.test(text));
  });

test('when another account signs in, the device keeps nothing of the first in any tab', async () => {
  const [mia, eve] = ['mia@two.example', 'eve@two.example'];
  // Gives Eve an account with a task of her own first. Its text lacks the word secret, as it may
  // stay on the device later.
  const elsewhere = await (await openApplication()).openWindow();
  await addTask(elsewhere, 'Of Eve');
  await register(elsewhere, eve);
  // Waits for a first sync, as the other device gets this task only from the account.
  await elsewhere.waitForFunction(() => localStorage.getItem('nefo-last-sync'));

  const device = await openApplication();
  const first = await device.openWindow();
  await addTask(first, 'Secret task');
  await register(first, mia);
  await first.waitForFunction(() => localStorage.getItem('nefo-last-sync'));
  await leaveTraces(first);
  // The draft is never entered, so it exists only in the field of this tab.
  await composer(first).fill('Secret draft');

  const second = await device.openWindow();
  await enter(second, eve);
  await button(second, 'Use Cloud Only').click();
  await button(second, 'Confirm').click();
  await findTask(second, 'Of Eve').waitFor();

  // Nothing was clicked in the first tab: it has to notice the other account by itself.
  await button(first, 'Use Cloud Only').waitFor();
  expect(await composer(first).count()).toBe(0);
  await button(first, 'Logout').click();
  await findTask(first, 'Of Eve').waitFor();
  // Tabs share localStorage, but each has its own sessionStorage, so both are searched.
  for (const page of [first, second]) expect(await readTraces(page)).toEqual([]);
});

test('a device that was cleared at sign-out keeps nothing of the account', async () => {
  const page = await (await openApplication()).openWindow();
  await addTask(page, 'Secret task');
  await register(page, 'leaving@x.example');
  await page.waitForFunction(() => localStorage.getItem('nefo-last-sync'));
  await leaveTraces(page);
  await page.goto('/login');
  await button(page, 'Logout').click();
  await button(page, 'Clear Local Data').click();
  // Begins to wait before the click, as the page could otherwise load before anyone listens.
  await Promise.all([page.waitForEvent('load'), button(page, 'Confirm').click()]);
  expect(await readTraces(page)).toEqual([]);
});

const phone = (width: number) => ({
  viewport: { width, height: 900 },
  hasTouch: true,
  isMobile: true,
});

// Covers wide and narrow screens signed out, but only the desk signed in.
test.each([
  [false, 'desk', {}],
  [true, 'desk', {}],
  [false, 'phone', phone(430)],
  [false, 'narrow phone', phone(320)],
])(
  'no button moves away when the account arrives, signed in: %s, on a %s',
  async (isSignedIn, _place, screen) => {
    const { openWindow } = await openApplication(screen);
    // Starts at a picture, so that holdBack is set up before the dialog is opened.
    const page = await openWindow('/icon48.png');
    if (isSignedIn) await register(page, 'room@x.example');
    // Not awaited here: the request that it holds comes only with the next goto, so waiting now
    // would never end.
    const account = holdBack(page, 'SyncStack');
    await page.goto('/?panel=data');
    // The dialog itself still moves as it opens.
    const readTop = () =>
      button(page, 'Export').evaluate(
        (element) => element.closest('section')?.parentElement?.offsetTop,
      );
    // Measured while the account part is still held back; continue then lets it arrive, and the
    // same place is expected afterwards.
    const top = await readTop();
    await (await account).continue();
    if (isSignedIn) await page.getByRole('switch', { name: 'Auto-Sync' }).waitFor();
    else await page.getByRole('textbox', { name: 'Email' }).waitFor();
    expect(await readTop()).toBe(top);
  },
);
