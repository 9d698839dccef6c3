/*
 * Runs the embeds and the YouTube player in a real browser and judges them by the one iframe in
 * the document. The tests cover the frame's size, its removal far out of sight, its reload after a
 * lost connection, and the posts that site scripts draw. Messages from the player come either from
 * clicks inside the frame or from `say`, which imitates them. Many steps depend on the state left
 * by the step before, so their order matters.
 */
import { type ReactNode, StrictMode } from 'react';
import { expect, onTestFinished, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import type { AudioEmbed } from '../../records/media/audioEmbeds';
import { RedditEmbed } from './RedditEmbed';
import { SpotifyEmbed } from './SpotifyEmbed';
import { ThreadsEmbed } from './ThreadsEmbed';
import { TweetEmbed } from './TweetEmbed';
import { EMBED_RECLAIM_DELAY_MS } from './useUnloadAway';
import { YouTubePlayer } from './YouTubePlayer';

const track: AudioEmbed = {
  provider: 'Spotify',
  type: 'track',
  url: 'https://open.spotify.com/embed/track/1',
  height: 86,
};
/**
 * The address must differ from the song's, since the component remembers by address which list has
 * grown.
 */
const playlist: AudioEmbed = {
  ...track,
  type: 'playlist',
  url: track.url.replace('track', 'list'),
};

/** A scrolling list with the tested element and much empty space below it. */
function List({ width = 300, children }: { width?: number; children: ReactNode }) {
  // The fixed height makes this element scroll rather than the page, and the 9000 below leave room
  // to move the tested element far away.
  return (
    <div data-testid="list" style={{ width, height: 400, overflowY: 'auto' }}>
      {children}
      <div style={{ height: 9000 }} />
    </div>
  );
}

const frame = () => document.querySelector('iframe');
const scroll = (top: number) => page.getByTestId('list').element().scrollTo({ top });
const inFrame = (name: string) =>
  page.frameLocator(page.getByTitle('Spotify')).getByRole('button', { name }).click();
/** Sends a message as if it came from the page in the frame. */
const say = (data: object, origin = 'https://open.spotify.com') =>
  window.dispatchEvent(
    new MessageEvent('message', { data, origin, source: frame()?.contentWindow }),
  );

function goOnline(isOnline: boolean) {
  // Both the property and the event are changed, so code that reads either one sees the same
  // state.
  vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(isOnline);
  window.dispatchEvent(new Event(isOnline ? 'online' : 'offline'));
}

test('a song keeps its height, a list grows once it plays, and narrow cards show them smaller', async () => {
  const { rerender } = await render(
    <List width={140}>
      <SpotifyEmbed embed={track} showInlineRetry={false} />
    </List>,
  );
  // 140 is half of the least width of 280, so the height of 86 becomes 43.
  await expect
    .poll(() => frame()?.getBoundingClientRect())
    .toMatchObject({ width: 140, height: 43 });
  // The song is played as well, to show that this doesn't carry over: the list below still begins
  // at 86.
  await inFrame('Play');
  await rerender(
    <List width={300}>
      <SpotifyEmbed embed={playlist} showInlineRetry={false} />
    </List>,
  );
  await expect.poll(() => frame()?.offsetHeight).toBe(86);
  await inFrame('Play');
  await expect.poll(() => frame()?.offsetHeight).toBe(520);
  say({ type: 'playback_update', payload: { isPaused: true } });
  // The height is already 520, so a check made at once would pass before the message had any
  // effect.
  await new Promise((resolve) => setTimeout(resolve, 50));
  expect(frame()?.offsetHeight).toBe(520);
});

test('a frame that nobody played is removed while it is far out of sight', async () => {
  // Only intervals are faked. The real `setTimeout` is still needed for the waits below, which
  // give the browser time to act.
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] });
  // The mock returns the part of each message that matters, so `heard` can read it from the mock's
  // results.
  const hear = vi.fn(({ data }: MessageEvent) => data?.type ?? data?.code);
  window.addEventListener('message', hear);
  onTestFinished(() => window.removeEventListener('message', hear));
  const { rerender } = await render(
    <List>
      <SpotifyEmbed embed={track} showInlineRetry={false} />
    </List>,
  );
  // If the frame were out of sight before, the browser would not even begin to load it.
  const heard = () => hear.mock.results.map(({ value }) => value);
  await expect.poll(heard).toContain('ready');
  const waitAway = async () => {
    // Both the message and the observer of the place report with a delay.
    await new Promise((resolve) => setTimeout(resolve, 300));
    scroll(5000);
    await new Promise((resolve) => setTimeout(resolve, 100));
    vi.advanceTimersByTime(EMBED_RECLAIM_DELAY_MS);
  };
  await waitAway();
  // Returns undefined, so `pass() ?? frame()` moves the clock on and then yields the frame. Each
  // poll thus lets another delay go by.
  const pass = () => void vi.advanceTimersByTime(EMBED_RECLAIM_DELAY_MS);
  await expect.poll(() => pass() ?? frame()).toBeNull();
  // 9000 of empty space and the song's 86: the place keeps its height without the frame, so the
  // list doesn't jump.
  expect(page.getByTestId('list').element().scrollHeight).toBe(9086);
  // The place still lies above the visible part here, so the frame comes back before it can be
  // seen.
  scroll(1000);
  await expect.poll(frame).toBeTruthy();

  scroll(0);
  await inFrame('Play');
  await inFrame('Pause');
  await waitAway();
  await new Promise((resolve) => setTimeout(resolve, 100));
  // Somebody has played this frame, so it stays even though it is paused now.
  expect(frame()).not.toBeNull();

  // A paused video is closed, too, since its position is stored.
  const video = (isPaused: boolean) => (
    <List>
      <YouTubePlayer videoId="dQ-5_video1" isPaused={isPaused} />
    </List>
  );
  await rerender(video(false));
  await page.getByRole('button', { name: 'Play' }).click();
  const PLAYING = 1;
  await expect.poll(heard).toContain(PLAYING);
  await waitAway();
  expect(frame()).not.toBeNull();
  // The same video stayed while it played. Only the pause makes it a candidate for closing.
  await rerender(video(true));
  await waitAway();
  await expect.poll(() => pass() ?? frame()).toBeNull();
});

test('a frame loads anew when the connection is back, unless somebody had played it', async () => {
  onTestFinished(() => void vi.restoreAllMocks());
  const show = (reloadToken: number) => (
    <List>
      <SpotifyEmbed embed={track} reloadToken={reloadToken} />
    </List>
  );
  const { rerender } = await render(show(0));
  await expect.poll(frame).toBeTruthy();
  let before = frame();
  const expectNew = async (isNew: boolean) => {
    // An unchanged frame would pass at once, so an unwanted reload first gets time to happen.
    if (!isNew) await new Promise((resolve) => setTimeout(resolve, 50));
    // Without a frame this is null, which equals neither true nor false, so a missing frame fails
    // in both cases.
    await expect.poll(() => frame() && frame() !== before).toBe(isNew);
    // Each call compares with the frame that the previous call left, not with the first one.
    before = frame();
  };

  goOnline(false);
  await expect.element(page.getByRole('status')).toHaveTextContent("You're offline");
  await expect.element(page.getByRole('button', { name: 'Reload' })).toBeDisabled();
  // A new token has no effect while offline. The reload follows once the connection is back.
  await rerender(show(1));
  await expectNew(false);
  goOnline(true);
  await expectNew(true);
  // This message has a foreign origin, so it must not count as playing: the frame still reloads
  // below.
  say({ type: 'playback_started' }, 'https://elsewhere.example');
  goOnline(false);
  await expectNew(false);
  goOnline(true);
  await expectNew(true);
  // The same message from the service's own origin counts, and from now on a returning connection
  // leaves the frame alone.
  say({ type: 'playback_started' });
  await expectNew(false);
  goOnline(false);
  await expectNew(false);
  goOnline(true);
  await expectNew(false);
  // An explicit request reloads even a frame that was played.
  await rerender(show(2));
  await expectNew(true);
  await page.getByRole('button', { name: 'Reload' }).click();
  await expectNew(true);
});

test.each<[string, ReactNode, string]>([
  [
    'social',
    <TweetEmbed key="" tweetId="20" theme="dark" />,
    'https://platform.twitter.com/embed/Tweet.html?id=20&theme=dark&lang=en',
  ],
  [
    'threads',
    <ThreadsEmbed key="" url="https://www.threads.com/@mina/post/a/embed" />,
    'https://www.threads.com/@mina/post/a/embed',
  ],
  [
    'discussion',
    <RedditEmbed key="" url="https://www.reddit.com/r/tea/comments/1/" />,
    'https://embed.reddit.com/r/tea/comments/1/',
  ],
])(
  'a post of the %s site is drawn by its script, each time it comes',
  async (_site, post, address) => {
    // The second round draws the post again after the first was unmounted. `StrictMode` also runs
    // each effect, its cleanup and the effect again in development, so a draw that isn't undone
    // would leave two frames.
    for (const Around of [List, StrictMode]) {
      const { unmount } = await render(<Around>{post}</Around>);
      await expect.poll(() => frame()?.src).toBe(address);
      // Gives a surplus second frame time to appear before the count.
      await new Promise((resolve) => setTimeout(resolve, 50));
      expect(document.querySelectorAll('iframe')).toHaveLength(1);
      await unmount();
    }
  },
);

test('a post is drawn smaller in a narrow card, whose height follows', async () => {
  await render(
    <List width={300}>
      <ThreadsEmbed url="https://www.threads.com/@mina/post/a/embed" />
    </List>,
  );
  // The scale is 300 / 400 = 0.75, so a frame 320 high appears as 240.
  await expect
    .poll(() => frame()?.getBoundingClientRect())
    .toMatchObject({ width: 300, height: 240 });
  // Scaling alone doesn't change the room an element takes up, so the height of the outer element
  // is checked separately.
  await expect
    .poll(() => page.getByTestId('list').element().firstElementChild?.clientHeight)
    .toBeLessThan(250);
});
