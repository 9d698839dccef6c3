/*
 * Starts a video on a board card, hands it to the mini player, drags that twice and then plays a
 * second video in another window. `expectPlaying` reads the state from the button inside the
 * player's frame. The steps build on one another: each needs the video as the former step left it.
 */
import type { Page } from 'playwright';
import { expect, test } from 'vitest';
import { playOutside } from '../dev/playOutside';
import { openApplication } from './application';
import { NOW } from './moment';
import { drawn } from './page/drawn';

const cards = ['first_video', 'other_video'].map((id, index) => ({
  id: index + 1,
  type: 'text',
  content: `https://www.youtube.com/watch?v=${id}`,
  metadata: { title: id, isFetched: true, lastFetchAttemptAt: NOW.getTime() },
  createdAt: NOW.toISOString(),
}));

/** Waits until the player shows the button for this state: "Pause" while it plays. */
const expectPlaying = (page: Page, place: string, isPlaying = true) =>
  page
    .locator(place)
    .frameLocator('iframe')
    .getByRole('button', { name: isPlaying ? 'Pause' : 'Play' })
    .waitFor();

test('a video keeps playing while its mini player is moved, until another window plays one', async () => {
  const { openWindow } = await openApplication({ records: { 'nefo-pasteboard': cards } });
  // The picture provides a context for `playOutside` to work on before the board loads.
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
    // The player follows the pointer from the next frame on. No hand is faster than that.
    await page.evaluate(drawn);
    await page.mouse.move(...to, { steps: 5 });
    await page.mouse.up();
  };
  // Both drags cross the player's frame, which must not take the pointer.
  await drag([200, 30], [400, 130]);
  // The pointer moves by 200 and 100, so a player that began at 16, 16 ends at 216, 116.
  await expect.poll(() => floating.boundingBox()).toMatchObject({ x: 216, y: 116 });
  // Starts 372 right of and 204 below the player's new corner and pulls back by 88 and 64. This
  // drag has to resize: the width must be within 0.5 of 270.
  await drag([588, 320], [500, 256]);
  await expect.poll(async () => (await floating.boundingBox())?.width).toBeCloseTo(270, 0);

  const other = await openWindow('/board');
  await other.locator('#board-item-2').getByRole('button', { name: 'Play', exact: true }).click();
  await expectPlaying(other, '#board-item-2');
  // `false` waits for "Play": the mini player stays, but its video has stopped.
  await expectPlaying(page, '[data-edge-floating-media=video]', false);
});
