/*
 * Runs the functions of createBoardMedia against windows of a started desktop. openWindows returns
 * two views of the same windows in the same order: the shell's objects, which the functions take,
 * and the Playwright pages, through which the tests fill and inspect them. One test plays and
 * pauses audio across two windows, the other reads positions from embedded video players. The
 * first is a chain in which every toggle starts from the state that the last one left.
 */
import type { Locator, Page } from 'playwright';
import { expect, test } from 'vitest';
import type { ShellPage } from '../../app/shell/runtime/desktopRuntime';
import { createBoardMedia } from '../../app/shell/sites/board-media';
import { buildVideoPlayerUrl } from '../../app/src/records/media/videoLinks';
import { playOutside } from '../../dev/playOutside';
import { openDesktop } from './openDesktop';

// One second of silence. The quote in its address would end a string in a script.
const HEAD = [
  0x46464952, 3036, 0x45564157, 0x20746d66, 16, 0x10001, 3000, 3000, 0x80001, 0x61746164, 3000,
];
/**
 * The 750 words of four bytes fill 3000 bytes, the number that ends the header, so the two must
 * change together.
 */
const WAVE = new Uint32Array([...HEAD, ...new Array(750).fill(0x80808080)]);
const SILENCE = `data:audio/wav;base64,${Buffer.from(WAVE.buffer).toString('base64')}#it's silent`;

/** Opens empty windows, which the test fills. */
async function openWindows(count: number) {
  const { shell, windows } = await openDesktop();
  const opened = Array.from({ length: count }, () =>
    shell.runtime.windows.create({ width: 600, height: 400, page: { allowAutoplay: true } }),
  );
  await Promise.all(opened.map(({ page }) => page.load('about:blank')));
  // Matching by id keeps the order of the created windows and passes over other windows that the
  // desktop has open.
  const pages = opened.map(({ id }) => windows().find((window) => window.id === id)?.page as Page);
  return { opened, pages, ...createBoardMedia(shell.runtime.clock) };
}

test('only media on a board is played and paused, not media in similar frames', async () => {
  const { opened, pages, readBoardMedia, toggleBoardMedia } = await openWindows(2);
  for (const page of pages) {
    await page.setContent('<main><p></p></main><div data-board-media-surface><p></p></div>');
    // The board's frame is added first but stands last on the page, so the two orders differ.
    for (const place of ['div', 'main']) {
      await page.evaluate(
        ([place, audio]) => {
          const frame = document.createElement('iframe');
          frame.srcdoc = `<video></video><audio loop src="${audio}"></audio>`;
          document.querySelector(`${place} p`)?.before(frame);
        },
        [place, SILENCE] as const,
      );
    }
  }
  // The order is board, outside, board, outside: div and main of the first window, then of the
  // second. The arrays expected from read follow it.
  const players = pages.flatMap((page) =>
    ['div', 'main'].map((place) => page.frameLocator(`${place} iframe`).locator('audio')),
  );
  const [first, outside, second] = players as [Locator, Locator, Locator];
  const isPlaying = (audio: HTMLAudioElement) => !audio.paused;
  const read = () => Promise.all(players.map((player) => player.evaluate(isPlaying)));
  for (const player of [first, outside]) {
    await player.evaluate((audio: HTMLAudioElement) => audio.play());
  }
  // Both windows are passed twice but answered for once. The index is 1 because the video without
  // a source counts as 0, though it is not listed itself.
  expect(await readBoardMedia([...opened, ...opened])).toMatchObject([
    { media: [{ index: 1, playing: true }] },
    { media: [{ index: 1, playing: false }] },
  ]);

  const answer = { success: true, available: true };
  const [heard] = await readBoardMedia(opened);
  expect(await toggleBoardMedia(opened)).toEqual({ ...answer, playing: false });
  expect(await read()).toEqual([false, true, false, false]);
  expect(await toggleBoardMedia(opened, heard?.frame.handle)).toEqual({ ...answer, playing: true });
  expect(await read()).toEqual([true, true, false, false]);

  await toggleBoardMedia(opened);
  // Just the second window's audio is made to refuse, so the failure expected below shows that the
  // toggle turns to it, although the first window's audio played last.
  await second.evaluate((audio: HTMLAudioElement) => {
    audio.play = () => Promise.reject(new Error('Not now'));
  });
  const refused = { success: false, available: true, playing: false };
  expect(await toggleBoardMedia(opened)).toEqual(refused);
  for (const page of pages) await page.locator('div iframe').evaluate((frame) => frame.remove());
  const nothing = { success: false, available: false, playing: false };
  expect(await toggleBoardMedia(opened)).toEqual(nothing);
  expect(await outside.evaluate(isPlaying)).toBe(true);
});

test("a video's position is read from the frame of its own player", async () => {
  const { opened, pages, readBilibiliProgress } = await openWindows(1);
  const page = pages[0] as Page;
  const shellPage = opened[0]?.page as ShellPage;
  await playOutside(page.context());
  const embed = (video: string, seconds: number, instance: string) =>
    `<iframe src="${buildVideoPlayerUrl(video, seconds, false, instance).replaceAll('&', '&amp;')}"></iframe>`;
  await page.setContent(`
    ${embed('BV1xx', 10, 'elsewhere')}
    <section data-module="board">${embed('BV1xx', 42, 'card')}${embed('BV1xx', 60, 'preview')}</section>
    <div data-edge-floating-media="video">${embed('av170001', 80, 'floating')}</div>`);
  await page.frameLocator('div iframe').locator('video').waitFor({ state: 'attached' });

  // The first entry expects 42, not the 10 of the frame that stands first on the page, because
  // that one is outside the board. The last one shows that upper and lower case in the id do not
  // matter.
  for (const [video, instance, currentTime] of [
    ['BV1xx', undefined, 42],
    ['BV1xx', 'preview', 60],
    ['AV170001', undefined, 80],
  ] as const) {
    const read = () => readBilibiliProgress(shellPage, video, instance);
    await expect.poll(read).toEqual({ currentTime, duration: 300 });
  }
  // None of these may give a position: a player outside the board, a video that is not on the
  // page, an id with a quote in it, and null, which the cast gets past the type check.
  for (const asked of [['BV1xx', 'elsewhere'], ['BV2xx'], ['BV1xx"'], [null]]) {
    expect(await readBilibiliProgress(shellPage, ...(asked as [string]))).toBeNull();
  }
});
