/*
 * Closes a window while pictures are still being processed and checks that the next window has
 * them, with the words typed beside them. Large random pictures make the work slow enough to be
 * interrupted. The first test pastes onto the board itself, the second adds pictures to a thought
 * that is still being written.
 */
import { randomBytes } from 'node:crypto';
import { expect, test } from 'vitest';
import { openApplication } from './application';

const permissions = ['clipboard-read', 'clipboard-write'];

test('a pasted picture whose window closes before it is saved is there at the next start, with its thought', async () => {
  const { openWindow } = await openApplication({ permissions });
  const first = await openWindow('/board');
  await first.getByRole('textbox').first().waitFor();
  await first.evaluate(copyPicture);
  await first.keyboard.press('Control+v');
  await first.locator('img[src^="blob:"]').waitFor();
  const readBoard = () => localStorage.getItem('nefo-pasteboard') ?? '[]';
  // Proves that the picture is shown but not yet saved; otherwise the test would not cover the
  // interrupted case.
  expect(await first.evaluate(readBoard)).toBe('[]');
  await first.getByRole('button', { name: 'Add a thought' }).click();
  await first.keyboard.type('From the trip');
  await first.keyboard.press('Control+Enter');
  await first.close({ runBeforeUnload: true });
  // Closing with unload handlers does not wait for the window to be gone, so the test does.
  await expect.poll(() => first.isClosed()).toBe(true);

  const second = await openWindow('/board');
  await second.locator('img[src^="data:image/webp"]').waitFor();
  await second.getByText('From the trip').waitFor();
  // Picture and words must end up in one record, not two.
  expect(JSON.parse(await second.evaluate(readBoard))).toHaveLength(1);
});

test('pictures whose window closes before they are in their thought are there in the next one, with the words', async () => {
  const records = { 'nefo-pasteboard': [{ id: 1, type: 'text', content: 'Tea' }] };
  const { openWindow } = await openApplication({ permissions, records });
  const first = await openWindow('/board');
  await first.evaluate(copyPicture);
  await first.getByRole('button', { name: 'Add a thought' }).click();
  await first.keyboard.type('From the trip');
  await first.keyboard.press('Control+v');
  const files = ['Sea.bmp', 'Hill.bmp'].map((name) => ({
    name,
    mimeType: 'image/bmp',
    buffer: drawNoise(1500),
  }));
  await first.locator('article form input[type="file"]').setInputFiles(files);
  // The disabled button shows that the pictures are still being worked on when the window closes.
  await first.getByRole('button', { name: 'Add images', disabled: true }).waitFor();
  await first.close({ runBeforeUnload: true });
  await expect.poll(() => first.isClosed()).toBe(true);

  const second = await openWindow('/board');
  await second.getByRole('button', { name: 'Add a thought' }).click();
  await second.getByText('From the trip').waitFor();
  const pictures = second.locator('article form img[src^="data:image/webp"]');
  // One pasted picture and two from files.
  await expect.poll(() => pictures.count()).toBe(3);
});

/** The content of a picture file, which needs no compression but its sizes in front. */
function drawNoise(side: number): Buffer {
  const head = Buffer.alloc(54);
  head.write('BM');
  // Pixels start after 54 bytes, and the second header has 40. A side of 1500 gives rows of 4500
  // bytes, a multiple of four as the format demands, so no padding is needed.
  for (const [place, value] of [
    [10, 54],
    [14, 40],
    [18, side],
    [22, side],
  ] as const) {
    head.writeUInt32LE(value, place);
  }
  head.writeUInt16LE(1, 26);
  head.writeUInt16LE(24, 28);
  return Buffer.concat([head, randomBytes(side * side * 3)]);
}

/**
 * Runs inside the page, so it can use nothing from this module.
 */
async function copyPicture() {
  // The browser needs about a second to compress random noise.
  const canvas = new OffscreenCanvas(2500, 2500);
  const pen = canvas.getContext('2d') as OffscreenCanvasRenderingContext2D;
  const picture = pen.createImageData(2500, 2500);
  // The browser fills at most 65,536 bytes per call. The 25,000,000 bytes take 382 calls, the last
  // one shorter, as subarray stops at the end.
  for (let at = 0; at < picture.data.length; at += 65_536) {
    crypto.getRandomValues(picture.data.subarray(at, at + 65_536));
  }
  pen.putImageData(picture, 0, 0);
  const blob = await canvas.convertToBlob({ type: 'image/png' });
  await navigator.clipboard.write([new ClipboardItem({ 'image/png': blob })]);
}
