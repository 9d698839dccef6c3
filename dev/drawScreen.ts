/*
 * Takes a picture of each shown window and lays them out on `paper`, whose viewport sets the size
 * of the result.
 */
import type { Page } from 'playwright';
import type { Desktop } from '../app/shell/runtime/startDesktop';
import { listShown } from './screenWindows';

/** Draws all windows at their places on an empty page of the screen's size. */
export async function drawScreen(desktop: Desktop, paper: Page): Promise<Buffer> {
  const pictures = await Promise.all(
    listShown(desktop).map(async ({ page, bounds: { x, y, width, height } }) => {
      // Transparent parts stay transparent, so windows further back show through. `Promise.all`
      // keeps the order of `listShown`, so later pictures cover earlier ones.
      const picture = await page.screenshot({ omitBackground: true });
      const place = `left: ${x}px; top: ${y}px; width: ${width}px; height: ${height}px`;
      return `<img style="position: absolute; ${place}" src="data:image/png;base64,${picture.toString('base64')}">`;
    }),
  );
  await paper.setContent(`<body style="margin: 0; background: #8aa0b4">${pictures.join('')}`);
  return paper.screenshot();
}
