import { expect, test } from 'vitest';
import { openApplication } from './application';

test('a pasted picture whose window closes before it is saved is there at the next start, with its thought', async () => {
  const permissions = ['clipboard-read', 'clipboard-write'];
  const { openWindow } = await openApplication({ permissions });
  const first = await openWindow('/board');
  await first.getByRole('textbox').first().waitFor();
  await first.evaluate(async () => {
    // The browser needs about a second to compress random noise.
    const canvas = new OffscreenCanvas(2500, 2500);
    const pen = canvas.getContext('2d') as OffscreenCanvasRenderingContext2D;
    const picture = pen.createImageData(2500, 2500);
    for (let at = 0; at < picture.data.length; at += 65_536) {
      crypto.getRandomValues(picture.data.subarray(at, at + 65_536));
    }
    pen.putImageData(picture, 0, 0);
    const blob = await canvas.convertToBlob({ type: 'image/png' });
    await navigator.clipboard.write([new ClipboardItem({ 'image/png': blob })]);
  });
  await first.keyboard.press('Control+v');
  await first.locator('img[src^="blob:"]').waitFor();
  const readBoard = () => localStorage.getItem('nefo-pasteboard') ?? '[]';
  expect(await first.evaluate(readBoard)).toBe('[]');
  await first.getByRole('button', { name: 'Add a thought' }).click();
  await first.keyboard.type('From the trip');
  await first.keyboard.press('Control+Enter');
  await first.close({ runBeforeUnload: true });
  await expect.poll(() => first.isClosed()).toBe(true);

  const second = await openWindow('/board');
  await second.locator('img[src^="data:image/webp"]').waitFor();
  await second.getByText('From the trip').waitFor();
  expect(JSON.parse(await second.evaluate(readBoard))).toHaveLength(1);
});
