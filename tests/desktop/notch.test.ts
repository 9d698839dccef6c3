/*
 * Follows the island on a display with a notch, from resting around it to showing a module, and
 * then onto a display without one.
 */
import { expect, test } from 'vitest';
import { openDesktop } from './openDesktop';

const LAPTOP = {
  id: 1,
  bounds: { x: 0, y: 0, width: 1440, height: 900 },
  workArea: { x: 0, y: 38, width: 1440, height: 862 },
};

test('the island surrounds the notch, and the trackpad ticks when a module opens', async () => {
  const desktop = await openDesktop({
    displays: [{ ...LAPTOP, notch: { width: 186, height: 38 } }],
  });
  await desktop.chooseInTray('Dynamic Island');
  const island = await desktop.window('surface=panel');
  expect(island.bounds).toEqual({ x: 480, y: 0, width: 480, height: 900 });
  const state = () => desktop.shell.edgeDock?.state();
  await expect.poll(state).toMatchObject({ islandSurfaceWidth: 186, islandSurfaceHeight: 38 });
  // The window is 480 by 900 but shows just 186 by 38 at rest, so clicks have to pass through the
  // remainder.
  expect(island.clickThrough).toBe(true);

  // The notch spans 627 to 813 around the middle at 720, and 0 to 38 down, so this point lies on
  // the island.
  desktop.movePointer({ x: 720, y: 20 });
  await expect.poll(() => island.clickThrough).toBe(false);
  await island.page.evaluate(() =>
    window.desktopBridge?.edgeDockAction?.({ action: 'peek', module: 'board' }),
  );
  await expect.poll(desktop.ticks).toBe(1);
  await expect.poll(state).toMatchObject({ islandSurfaceWidth: 480, islandSurfaceHeight: 598 });

  // The laptop's lid is closed. The only screen left has no notch.
  desktop.setDisplays([{ ...LAPTOP, id: 2 }]);
  await expect.poll(state).toMatchObject({ islandInset: 0, islandWidth: 224 });
});
