/*
 * Drives the board as a person does, in windows of one browser profile and on an emulated phone.
 * The first test carries three pasted cards through tagging, archiving, deletion, undo and a
 * reload, and the later ones start from prepared records to check accessibility, touch and layout.
 * The two helpers at the end do the pasting and the choosing from a card's menu.
 */
import type { Page } from 'playwright';
import { expect, test } from 'vitest';
import { findAccessibilityFaults } from './accessibility';
import { openApplication } from './application';
import { isLoaded } from './page/isLoaded';

const LINK = 'http://localhost/plan';

test('pasted cards can be tagged, archived and restored, and every window shows it', async () => {
  // Pasting goes through the real clipboard, which the page may not read or write without these
  // permissions.
  const { openWindow } = await openApplication({
    permissions: ['clipboard-read', 'clipboard-write'],
  });
  const page = await openWindow('/board');
  await page.getByText('Drag or paste to play instantly').waitFor();
  // Offline, the page cannot look up the title of the link.
  await page.context().setOffline(true);
  await paste(page, LINK);
  await paste(page, 'Paint the kitchen green');
  await paste(page, null);
  // The picture has no text to search for, so its card is found by the alternative text of its
  // image.
  const picture = page.getByRole('article').filter({ has: page.locator('img[alt="image.png"]') });
  await picture.waitFor();
  await page.context().setOffline(false);

  await page.getByRole('button', { name: 'New Tag' }).click();
  await page.keyboard.type('Home');
  await page.keyboard.press('Enter');
  await page.getByRole('tab', { name: 'All' }).click();
  const note = page.getByRole('article').filter({ hasText: 'Paint the kitchen green' });
  await choose(page, note, 'Move to Workspace');
  await page.getByRole('dialog').getByRole('button', { name: 'Home' }).click();
  await choose(page, picture, 'Archive');
  // Waiting for the card to go shows that the action has taken effect before the next one starts.
  await picture.waitFor({ state: 'detached' });
  await choose(page, note, 'Delete');
  await note.waitFor({ state: 'detached' });
  // Undoes the deletion, which was the last action, and not the archiving before it: the picture
  // stays away.
  await page.keyboard.press('Control+z');
  await note.waitFor();

  const other = await openWindow('/');
  const board = other.locator('[data-dashboard-card=pasteboard]');
  await board.getByRole('tab', { name: 'Home' }).click();
  await board.getByText('Paint the kitchen green').waitFor();
  // Under All this window shows two cards, the link and the note. The count falls to 1 because the
  // Home tab chosen in the other window applies here too.
  await expect.poll(() => page.getByRole('article').count()).toBe(1);
  await board.getByRole('button', { name: 'History' }).click();
  await board.locator('img[alt="image.png"]').waitFor();

  await page.reload();
  // The button is already pressed after the reload, as the other window left it. This click turns
  // the history off, so the archived picture is not among the two cards counted below.
  await page.getByRole('button', { name: 'History', pressed: true }).click();
  await page.getByRole('tab', { name: 'All' }).click();
  await page.getByRole('link', { name: 'localhost' }).waitFor();
  expect(await page.getByRole('article').count()).toBe(2);
});

test.each([
  ['/board', 'light'],
  ['/board', 'dark'],
  ['/board/3', 'light'],
])('%s passes the accessibility check in the %s theme', async (path, theme) => {
  const createdAt = '2026-09-17T08:00:00.000Z';
  // The given fields are spread last, so card 4 can replace the type text with image.
  const card = (id: number, fields: object) => ({ id, type: 'text', createdAt, ...fields });
  const records = {
    'nefo-darkmode-v3': theme,
    'nefo-pasteboard-tabs': ['Home'],
    'nefo-pasteboard': [
      card(1, { content: '# Shopping\n- [x] Oats\n- [ ] Lemons', partition: 'Home', pinned: true }),
      card(2, { content: LINK, metadata: { title: 'The plan', domain: 'localhost' } }),
      card(3, { content: 'Say no once', thoughts: [{ id: 'a', content: 'Or twice', createdAt }] }),
      card(4, { type: 'image', content: 'data:image/gif;base64,R0lGODlhAQABAAAAACw=' }),
      card(5, { content: 'Old', archivedAt: createdAt }),
    ],
  };
  const { openWindow } = await openApplication({ records });
  const page = await openWindow(path);
  await page.getByText('Say no once').waitFor();
  await page.waitForFunction(isLoaded);
  await page.locator('[data-board-media-surface]').hover();
  expect(await findAccessibilityFaults(page)).toEqual([]);
});

const PHONE = {
  isMobile: true,
  hasTouch: true,
  viewport: { width: 390, height: 800 },
  records: { 'nefo-pasteboard': [{ id: 1, type: 'text', content: 'Birthday of Ann' }] },
};

test('on a phone, a tap on the text of a card does not reach the button below it', async () => {
  const { openWindow } = await openApplication(PHONE);
  const page = await openWindow('/board');
  await page.getByRole('button', { name: 'Add a thought' }).waitFor();
  await page.getByText('Birthday of Ann').tap({ position: { x: 20, y: 12 } });
  // The button's field would take the focus a moment later.
  await page.waitForTimeout(500);
  // The card itself must hold the focus. Had the tap gone through to the button, its field would
  // have taken the focus away.
  expect(await page.locator('article:focus').count()).toBe(1);
});

test('the layout panel fits the width of a phone', async () => {
  const { openWindow } = await openApplication(PHONE);
  const page = await openWindow('/board');
  // Cards have a button called More as well, so the first one in the document is taken.
  await page.getByRole('button', { name: 'More' }).first().tap();
  await page.getByRole('menuitem', { name: 'Layout' }).tap();
  const panel = page.getByRole('dialog', { name: 'Layout' });
  // The scroll width exceeds the client width as soon as something sticks out sideways, so 0 means
  // that everything fits.
  expect(await panel.evaluate((box) => box.scrollWidth - box.clientWidth)).toBe(0);
});

/** Pastes the text with the keyboard, or a small picture if the text is null. */
async function paste(page: Page, text: string | null) {
  // The function runs in the page and gets the text as an argument, since it cannot reach
  // variables of the test. An empty text would paste the picture too.
  await page.evaluate(async (text) => {
    if (text) return navigator.clipboard.writeText(text);
    const canvas = new OffscreenCanvas(20, 20);
    canvas.getContext('2d')?.fillRect(5, 5, 10, 10);
    const picture = await canvas.convertToBlob({ type: 'image/png' });
    await navigator.clipboard.write([new ClipboardItem({ 'image/png': picture })]);
  }, text);
  await page.keyboard.press('Control+v');
}

async function choose(page: Page, card: ReturnType<Page['getByRole']>, entry: string) {
  await card.hover();
  await card.getByRole('button', { name: 'More' }).click();
  // The exact match keeps an entry from being confused with a longer one that contains its name.
  await page.getByRole('menuitem', { name: entry, exact: true }).click();
}
