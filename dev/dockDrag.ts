/*
 * Replays one drag of the dock in steps of 16 ms and saves the whole screen after each step.
 * `record` moves the mouse, lets `passFrame` advance the shell and the animations, and only then
 * draws, so a picture shows the result of its own step. Real time does not matter, however slow
 * the drawing is.
 */
import { mkdir, rm, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import type { Page } from 'playwright';
import { build } from 'vite';
import { type Desktop, startDesktop } from '../app/shell/runtime/startDesktop';
import { drawScreen } from './drawScreen';
import { takeMouse } from './screenMouse';

const FOLDER = '.cache/look/drag';
const FRAME_MS = 16;

/** Takes a picture of each frame while the dock is dragged from the side to the top of the screen. */
export default async function recordDrag() {
  await build({ logLevel: 'warn' });
  const desktop = await startDesktop();
  const mouse = takeMouse(desktop);
  const main = await desktop.window('index.html');
  const paper = await main.page.context().newPage();
  await paper.setViewportSize({ width: 1440, height: 900 });
  await rm(FOLDER, { recursive: true, force: true });
  await mkdir(FOLDER, { recursive: true });
  let frames = 0;

  // `part` ends at exactly 1, so the last step reaches the goal. Without `move`, only time passes.
  async function record(count: number, move = async (_part: number) => {}) {
    for (let frame = 1; frame <= count; frame++) {
      await move(frame / count);
      await passFrame(desktop);
      // The names count from 0, so the 70 pictures are `0000.png` to `1104.png` (69 × 16). The
      // padding keeps them in order when sorted by name.
      const file = join(FOLDER, `${String(frames++ * FRAME_MS).padStart(4, '0')}.png`);
      await writeFile(file, await drawScreen(desktop, paper));
    }
  }

  await desktop.chooseInTray('Sidebar');
  await desktop.pass(5000);
  // This is three pixels from the right edge of the 1440 pixels that are drawn.
  await mouse.move({ x: 1437, y: 450 });
  const rail = await desktop.window('surface=rail');
  const grip = rail.page.locator('.edge-grip');
  await grip.hover();
  const { x, y, width, height } = (await grip.boundingBox()) ?? { x: 0, y: 0, width: 0, height: 0 };
  // The box is measured within the page, so the window's place is added. A grip at 10 with width
  // 20, in a window at 1400, has its middle at 1420.
  const start = { x: rail.bounds.x + x + width / 2, y: rail.bounds.y + y + height / 2 };
  await mouse.move(start);
  const letGo = desktop.holdTime();
  await mouse.press();
  await record(30, (part) =>
    mouse.move({ x: start.x + (720 - start.x) * part, y: start.y + (20 - start.y) * part }),
  );
  await mouse.lift();
  // These 640 ms show what happens after the button is released.
  await record(40);
  letGo();
  console.log(`${frames} pictures in ${FOLDER}, named by their milliseconds`);
  await desktop.quit();
}

/** Moves the shell's clock and the pages' animations on together, however long a picture takes. */
async function passFrame(desktop: Desktop) {
  await desktop.pass(FRAME_MS);
  await Promise.all(desktop.windows().map(({ page }) => moveAnimations(page)));
}

const moveAnimations = (page: Page) =>
  page.evaluate((milliseconds) => {
    for (const animation of document.getAnimations()) {
      // An animation that the browser has started goes back to 0 and is paused, so that only these
      // steps move it. In later steps it is already paused and just gains 16 ms.
      if (animation.playState === 'running') {
        animation.pause();
        animation.currentTime = 0;
      }
      animation.currentTime = Number(animation.currentTime) + milliseconds;
      const end = Number(animation.effect?.getComputedTiming().endTime);
      // A paused animation does not end by itself. One of 40 ms ends in the third step, at 48. An
      // endless one has an infinite end and never gets here.
      if (Number(animation.currentTime) >= end) animation.finish();
    }
  }, FRAME_MS);
