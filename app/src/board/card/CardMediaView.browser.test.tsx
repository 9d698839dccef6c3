/*
 * Renders cards with links to music, videos and posts in a real browser and checks what the user
 * sees. Each test builds its props with `createCardProps` and stands in for the board: the setters
 * are mocks, so a card learns that something is floating only when the test hands the recorded
 * value back through `rerender`. The last test only checks that the embed appears beside the text
 * that the user wrote.
 */
import { expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import type { BoardItem } from '../../records/card/boardItem';
import type { BoardCardProps, FloatingMusic, FloatingVideo } from '../cardProps';
import { BoardCard } from './BoardCard';
import { createCardProps } from './testCard';

const show = (
  item: Partial<BoardItem> & { content: string },
  props: Partial<BoardCardProps> = {},
) => render(<BoardCard {...createCardProps(item, props)} />);

const restore = () => page.getByRole('button', { name: 'Restore' });
const float = () => page.getByRole('button', { name: 'Mini Player' });

const VIDEO = 'https://www.youtube.com/watch?v=tavrin-0001';
/**
 * Metadata of a finished lookup. The first test also compares against this very object to tell its
 * two cases apart.
 */
const known = { title: 'Desk setup', icon: '/icon48.png', isFetched: true };

test('a video is shown once its title was found or could not be found', async () => {
  const placeholder = { title: 'YouTube', isFetched: false };
  const { container, rerender } = await show(
    { content: VIDEO, metadata: placeholder },
    { isRefreshingMetadata: true },
  );
  // The text may stand in the card more than once, hence `first()`.
  await expect.element(page.getByText('Reading video details...').first()).toBeVisible();
  await expect.element(float()).not.toBeInTheDocument();
  // A failed lookup keeps the placeholder title but sets `lastFetchAttemptAt`, which ends the
  // waiting, so the line below the video falls back to the link. With `known` it shows the title
  // that was found.
  for (const metadata of [{ ...placeholder, lastFetchAttemptAt: 1 }, known]) {
    const card = { content: VIDEO, metadata };
    await rerender(<BoardCard {...createCardProps(card)} />);
    await expect.element(float()).toBeInTheDocument();
    const title = container.querySelector('.board-video-source');
    expect(title).toHaveTextContent(metadata === known ? 'Desk setup' : VIDEO);
  }
});

test('a video can be started before its title was found', async () => {
  const { container } = await show({ content: VIDEO });
  // Pressing play has to lead to the site's iframe though no title was passed in. The frame may
  // take a moment to mount, hence the poll.
  await page.getByRole('button', { name: 'Play' }).click();
  await expect.poll(() => container.querySelector('iframe')).not.toBeNull();
});

test('a video can be moved into the floating player and back into its card', async () => {
  const setFloatingVideo = vi.fn<(video: FloatingVideo | null) => void>();
  const setIsPausedVideo = vi.fn();
  const card = { content: `Later ${VIDEO}`, metadata: known };
  const props = { setFloatingVideo, setIsPausedVideo, mediaPlayState: true };
  const { rerender } = await show(card, props);
  await expect.element(page.getByText(card.content)).toBeVisible();
  await float().click();
  // `lastCall` is undefined if the button did nothing. `video` is then null, and the next check
  // fails with a readable difference.
  const [video = null] = setFloatingVideo.mock.lastCall ?? [];
  expect(video).toEqual({
    type: 'youtube',
    id: 'tavrin-0001',
    content: card.content,
    shouldPlay: true,
    itemId: 1,
  });
  // The card was playing, so the video moves over running: `shouldPlay` is true and the pause flag
  // is false.
  expect(setIsPausedVideo).toHaveBeenCalledWith(false);
  await rerender(<BoardCard {...createCardProps(card, { ...props, floatingVideo: video })} />);
  await restore().click();
  expect(setFloatingVideo).toHaveBeenLastCalledWith(null);
});

// The heights belong to the notice that takes the player's place: `h-21.5` gives 21.5 × 4 = 86
// pixels for a song, `h-130` gives 130 × 4 = 520 for a playlist.
test.each([
  ['song', 2, 86],
  ['playlist', 0, 520],
])('a card keeps its height while its %s is in the floating player', async (kind, type, height) => {
  const setFloatingMusic = vi.fn<(music: FloatingMusic | null) => void>();
  const content = `https://music.163.com/#/${kind}?id=5`;
  const card = { content: `A remark ${content}`, metadata: { ...known, artist: 'Mina' } };
  const { rerender } = await show(card, { setFloatingMusic });
  await float().click();
  const [music = null] = setFloatingMusic.mock.lastCall ?? [];
  expect(music).toMatchObject({ itemId: 1, id: '5', type, title: 'Desk setup', artist: 'Mina' });
  await expect.element(page.getByText(card.content)).toBeVisible();
  await rerender(
    <BoardCard {...createCardProps(card, { setFloatingMusic, floatingMusic: music })} />,
  );
  const place = page.getByText('Now playing in Mini Player').element();
  expect(place.getBoundingClientRect().height).toBe(height);
  await restore().click();
  expect(setFloatingMusic).toHaveBeenLastCalledWith(null);
});

const PODCAST = 'https://podcasts.apple.com/us/podcast/id5';
// A selector with a comma is met by either element, so those rows pass whichever of the two the
// embed renders.
test.each([
  [PODCAST, 'iframe[height="175"][loading=lazy]'],
  [PODCAST, `a[href="${PODCAST}"]`],
  ['https://open.spotify.com/track/5', 'iframe[src*="/embed/track/5"]'],
  ['https://x.com/tavrin/status/5', 'a[href="https://x.com/i/status/5"]'],
  ['https://www.threads.com/@tavrin/post/5', 'iframe[title="Threads post"], .text-post-media'],
  [
    'https://www.reddit.com/r/tavrin/comments/5/',
    'iframe[title="Reddit thread"], .reddit-embed-bq',
  ],
])('a card with a remark and %s shows both', async (link, selector) => {
  const { container } = await show({ content: `A remark ${link}` });
  await expect.poll(() => container.querySelector(selector)).not.toBeNull();
  expect(container).toHaveTextContent(`A remark ${link}`);
});
