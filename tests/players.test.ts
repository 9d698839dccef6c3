import type { Page } from 'playwright';
import { expect, test } from 'vitest';
import { playOutside } from '../dev/playOutside';
import { openApplication } from './application';
import { NOW } from './moment';

const cards = ['first_video', 'other_video'].map((id, index) => ({
  id: index + 1,
  type: 'text',
  content: `https://www.youtube.com/watch?v=${id}`,
  metadata: { title: id, isFetched: true, lastFetchAttemptAt: NOW.getTime() },
  createdAt: NOW.toISOString(),
}));

/** What the outside player's button says: it offers to pause while it plays. */
const expectPlaying = (page: Page, place: string, isPlaying = true) =>
  page
    .locator(place)
    .frameLocator('iframe')
    .getByRole('button', { name: isPlaying ? 'Pause' : 'Play' })
    .waitFor();

test('a video goes on over the page while it is dragged, until one plays in another window', async () => {
  const { openWindow } = await openApplication({ records: { 'nefo-pasteboard': cards } });
  const page = await openWindow('/icon48.png');
  await playOutside(page.context());
  await page.goto('/board');
  const card = page.locator('#board-item-1');
  await card.getByRole('button', { name: 'Play', exact: true }).click();
  await expectPlaying(page, '#board-item-1');
  await card.hover();
  await card.getByRole('button', { name: 'Mini Player' }).click();

  const floating = page.locator('[data-edge-floating-media=video]');
  await expectPlaying(page, '[data-edge-floating-media=video]');
  const drag = async (from: [number, number], to: [number, number]) => {
    await page.mouse.move(...from);
    await page.mouse.down();
    // Somebody's hand is never quicker than the next frame.
    await page.waitForTimeout(50);
    await page.mouse.move(...to, { steps: 5 });
    await page.mouse.up();
  };
  // Both lead over the frame, which would take the pointer for itself.
  await drag([200, 30], [400, 130]);
  await expect.poll(() => floating.boundingBox()).toMatchObject({ x: 216, y: 116 });
  await drag([588, 320], [500, 256]);
  await expect.poll(async () => (await floating.boundingBox())?.width).toBeCloseTo(270, 0);

  const other = await openWindow('/board');
  await other.locator('#board-item-2').getByRole('button', { name: 'Play', exact: true }).click();
  await expectPlaying(other, '#board-item-2');
  await expectPlaying(page, '[data-edge-floating-media=video]', false);
});
