/*
 * Pastes a picture in one browser profile, waits for its upload, then signs in to the same account
 * from a second profile and waits until the board there draws it. The two functions below run
 * inside the page, one reading the stored card and the other looking at the images.
 */
import { expect, test } from 'vitest';
import { openApplication } from './application';
import { register, signIn } from './signIn';

const readContent = () => JSON.parse(localStorage.getItem('nefo-pasteboard') ?? '[]')[0]?.content;
/**
 * A blob address alone does not prove a picture: naturalWidth stays 0 until the image has loaded
 * and decoded.
 */
const isShown = () =>
  [...document.images].some(({ src, naturalWidth }) => src.startsWith('blob:') && naturalWidth > 0);

test('a picture that is pasted on one device shows on the other', async () => {
  const email = `${crypto.randomUUID()}@x.example`;
  const desk = await openApplication({ permissions: ['clipboard-read', 'clipboard-write'] });
  const here = await desk.openWindow();
  await register(here, email);

  await here.evaluate(async () => {
    const canvas = Object.assign(document.createElement('canvas'), { width: 40, height: 30 });
    canvas.getContext('2d')?.fillRect(0, 0, 40, 30);
    const blob = new Promise<Blob>((resolve) => canvas.toBlob((blob) => resolve(blob as Blob)));
    await navigator.clipboard.write([new ClipboardItem({ 'image/png': blob })]);
  });
  await here.keyboard.press('Control+v');
  // Polls because the content takes this form, two ids and a file ending, some time after the
  // paste.
  await expect.poll(() => here.evaluate(readContent)).toMatch(/^[\da-f-]{36}\/[\da-f-]{36}\.\w+$/);
  await here.getByRole('button', { name: 'Data Synced' }).click();
  await here.getByText(/^Uploaded/).waitFor();

  const there = await (await openApplication()).openWindow();
  await signIn(there, email);
  await there.waitForFunction(readContent);
  await there.goto('/board');
  await there.waitForFunction(isShown);
});
