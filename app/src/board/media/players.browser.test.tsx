/*
 * Mounts the video and music players in a browser and follows them through their callbacks, a
 * stubbed desktop bridge and the messages that their fake frames post. One listener keeps the last
 * state of each frame by its window, and `expectPlayer` finds that window through the named region
 * around a player. The map is shared by all tests, but a new frame has a new window, so old
 * entries don't match it. Stubbed globals are removed after each test that sets them, since the
 * players behave differently when a bridge or touch is present.
 */
import type { ComponentProps, ReactNode } from 'react';
import { expect, onTestFinished, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import { BilibiliPlayer } from './BilibiliPlayer';
import { MediaCoordinatorProvider } from './MediaCoordinatorProvider';
import { NetEasePlayer } from './NetEasePlayer';
import { saveVideoProgress } from './useVideoProgress';
import { YouTubePlayer } from './YouTubePlayer';

const VIDEO = 'dQ-5_video1';
const OTHER = 'BV1xx411c7mD';

/**
 * The name makes a region of the section, by which tests tell apart players with the same buttons.
 */
function Screen({ name, children }: { name: string; children: ReactNode }) {
  return (
    <section aria-label={name} className="h-75 w-125">
      {children}
    </section>
  );
}

const inside = (name: string) => page.getByRole('region', { name });
const play = (name: string) => inside(name).getByRole('button', { name: 'Play' }).click();

/** The last state that each fake player has sent from its frame. */
const told = new Map<unknown, { isPlaying: boolean; currentTime: number; rate: number }>();
// Stays for the whole run. Messages without a state are ignored.
window.addEventListener('message', ({ source, data }) => {
  if (data?.state) told.set(source, data.state);
});
/**
 * Until the frame exists and has reported, the lookup gives undefined, and the poll tries again.
 * Only the fields named in `state` are compared.
 */
const expectPlayer = (name: string, state: object = { isPlaying: true }) =>
  expect
    .poll(() => told.get(inside(name).element().querySelector('iframe')?.contentWindow))
    .toMatchObject(state);

test('a video goes on where it was left, tells where it is, and changes its speed', async () => {
  const onProgress = vi.fn();
  const onPlayStateChange = vi.fn();
  // Builds the same tree with other props, so that `rerender` changes the running player and
  // doesn't mount a new one.
  const player = (props: Partial<ComponentProps<typeof YouTubePlayer>>) => (
    <Screen name="Video">
      <YouTubePlayer
        videoId={VIDEO}
        initialTime={75.9}
        onProgress={onProgress}
        onPlayStateChange={onPlayStateChange}
        {...props}
      />
    </Screen>
  );
  const { rerender, unmount } = await render(player({}));
  // Nothing is loaded from the video's site before the user presses Play.
  expect(document.querySelector('iframe')).toBeNull();
  await play('Video');
  // The start is given in whole seconds, so 75.9 becomes 75. The first report comes a second
  // later, with 76.
  await expectPlayer('Video', { isPlaying: true, currentTime: 75 });
  await expect.poll(() => onProgress.mock.lastCall).toEqual([{ currentTime: 76, duration: 300 }]);

  const speed = inside('Video').getByTitle('Playback Speed');
  // Each click takes the next speed, and after 2 the round goes on at 0.5.
  for (const rate of [1.25, 1.5, 2, 0.5]) {
    await speed.click();
    await expectPlayer('Video', { rate });
  }

  await rerender(player({ isPaused: true }));
  await expectPlayer('Video', { isPlaying: false });
  await expect.poll(() => onPlayStateChange.mock.lastCall).toEqual([false]);
  await rerender(player({ isPaused: false }));
  await expectPlayer('Video');
  // Drops the reports made each second, so that the count below holds just the one that closing
  // the player sends.
  onProgress.mockClear();
  await unmount();
  expect(onProgress).toHaveBeenCalledOnce();
  expect(onPlayStateChange).toHaveBeenLastCalledWith(false);
});

test('a video that was paused when it moved stays paused, and one that cannot play here opens in the browser', async () => {
  const openExternal = vi.fn();
  vi.stubGlobal('desktopBridge', { openExternal });
  onTestFinished(() => void vi.unstubAllGlobals());
  const onProgress = vi.fn();
  const onPlayStateChange = vi.fn();
  await render(
    <>
      <Screen name="Paused">
        <YouTubePlayer videoId={VIDEO} autoStart isPaused onProgress={onProgress} />
      </Screen>
      <Screen name="Refused">
        <YouTubePlayer videoId="unavailable" onPlayStateChange={onPlayStateChange} />
      </Screen>
    </>,
  );
  await play('Refused');
  await expect
    .element(inside('Refused').getByRole('alert'))
    .toHaveTextContent("Can't play in app (Error 150)");
  // The player counts as playing from the click on, and the error takes that back. The exact list
  // shows that neither change is told twice.
  await expect.poll(() => onPlayStateChange.mock.calls).toEqual([[true], [false]]);
  await inside('Refused').getByRole('button', { name: 'Open in Browser' }).click();
  expect(openExternal).toHaveBeenCalledWith('https://www.youtube.com/watch?v=unavailable');
  // `isPaused` wins over `autoStart`: the frame is loaded, but it doesn't play.
  await expectPlayer('Paused', { isPlaying: false });
});

test('only one player plays at a time in all windows, unless the user allows several', async () => {
  const onPlaybackInterrupted = vi.fn();
  await render(
    <MediaCoordinatorProvider>
      <Screen name="Global">
        <YouTubePlayer videoId={VIDEO} />
      </Screen>
      <Screen name="Site">
        <BilibiliPlayer videoId={OTHER} onPlaybackInterrupted={onPlaybackInterrupted} />
      </Screen>
      <Screen name="Music">
        <NetEasePlayer id="5" type={2} title="Player song" />
      </Screen>
    </MediaCoordinatorProvider>,
  );
  await play('Global');
  await expectPlayer('Global');
  await play('Site');
  await expectPlayer('Site');
  // This player keeps its frame and is only paused, since its state can still be read. The one in
  // Site goes back to its Play button when it is interrupted.
  await expectPlayer('Global', { isPlaying: false });
  await inside('Music').getByRole('button').click();
  await expectPlayer('Music');
  await expect.element(inside('Site').getByRole('button', { name: 'Play' })).toBeVisible();
  expect(onPlaybackInterrupted).toHaveBeenCalledOnce();

  // A channel doesn't hear its own messages, but it hears those of another channel object with the
  // same name, even in the same page. So this one can act as a second window.
  const otherWindow = new BroadcastChannel('tavrin-media-owner');
  onTestFinished(() => otherWindow.close());
  // Neither another type nor an owner that isn't a text may stop the music.
  otherWindow.postMessage({ type: 'stop', owner: 'other' });
  otherWindow.postMessage({ type: 'play', owner: 5 });
  await expectPlayer('Music');
  otherWindow.postMessage({ type: 'play', owner: 'other' });
  await expect.element(inside('Music').getByText('- 00:00')).toBeVisible();

  localStorage.setItem('nefo-allow-concurrent-media', 'true');
  // Browsers send this event only to other windows than the one that wrote the value, so the test
  // has to send it itself.
  window.dispatchEvent(new StorageEvent('storage', { key: 'nefo-allow-concurrent-media' }));
  await inside('Music').getByRole('button').click();
  await expectPlayer('Music');
  await play('Site');
  await expectPlayer('Site');
  await expectPlayer('Music');
});

test('the desktop application reads the positions of two players of the same video', async () => {
  // Both players show the same video, so its id can't tell them apart. The instance can, as it is
  // part of the frame's address: the first frame is at 80, the other at 5.
  const readBilibiliProgress = vi.fn(async (_id: string, instance?: string) => {
    const isFirst = document.querySelector('iframe')?.src.includes(String(instance));
    return { currentTime: isFirst ? 80 : 5, duration: 300 };
  });
  vi.stubGlobal('desktopBridge', { readBilibiliProgress });
  onTestFinished(() => void vi.unstubAllGlobals());
  const tell = vi.fn();
  const { unmount } = await render(
    <>
      <BilibiliPlayer videoId={OTHER} autoStart initialTime={75.9} onProgress={tell} />
      <BilibiliPlayer videoId={OTHER} autoStart onProgress={tell} />
    </>,
  );
  const starts = [...document.querySelectorAll('iframe')].map(({ src }) =>
    new URL(src).searchParams.get('t'),
  );
  // Without an initial time, the address has no `t` at all.
  expect(starts).toEqual(['75', null]);
  // Four reads by two players must repeat a position, yet `tell` may have been called only twice.
  await expect.poll(() => readBilibiliProgress.mock.calls.length).toBe(4);
  // An unchanged position is not reported again.
  expect(tell.mock.calls.flat()).toEqual(
    [80, 5].map((currentTime) => ({ currentTime, duration: 300 })),
  );
  await unmount();
});

test('a touch opens the video or music on its own site', async () => {
  const openExternal = vi.fn();
  vi.stubGlobal('desktopBridge', { openExternal });
  // The property only has to exist, so null is enough to make the page look like one on a touch
  // screen.
  vi.stubGlobal('ontouchstart', null);
  onTestFinished(() => void vi.unstubAllGlobals());
  await render(
    <>
      <Screen name="Global">
        <YouTubePlayer videoId={VIDEO} />
      </Screen>
      <Screen name="Site">
        <BilibiliPlayer videoId="av12" />
      </Screen>
      <NetEasePlayer id="5" type={3} autoStart title="Station" />
    </>,
  );
  await play('Global');
  await play('Site');
  await page.getByRole('button', { name: 'Station' }).click();
  expect(openExternal.mock.calls.flat()).toEqual([
    `https://www.youtube.com/watch?v=${VIDEO}`,
    'https://www.bilibili.com/video/av12',
    'https://music.163.com/#/program?id=5',
  ]);
  // Even the music with `autoStart` has loaded no frame.
  expect(document.querySelector('iframe')).toBeNull();
});

test('a position is stored only if it is valid and has changed', () => {
  const KEY = 'nefo-video-progress';
  const heard = vi.fn();
  window.addEventListener('board-video-progress', heard);
  onTestFinished(() => window.removeEventListener('board-video-progress', heard));
  // One record is a bare number, the other an object with a field that the code doesn't know. Both
  // forms have to be read.
  localStorage.setItem(
    KEY,
    JSON.stringify({ old: 12, known: { currentTime: 1, duration: 9, a: 1 } }),
  );
  // Zero is valid for a video without a stored position. The same call is refused below, where it
  // changes nothing.
  saveVideoProgress('new', 0);
  saveVideoProgress('old', { currentTime: 13, duration: 0 });
  // A duration that isn't a number doesn't spoil the report: the new position is stored and the
  // known duration of 9 stays.
  saveVideoProgress('known', { currentTime: 30, duration: Number.NaN });
  expect(heard).toHaveBeenCalledTimes(3);
  const refused: [string, number][] = [
    ['', 5],
    ['new', -1],
    ['new', Number.NaN],
    ['new', 0],
  ];
  for (const [id, time] of refused) saveVideoProgress(id, time);
  expect(heard).toHaveBeenCalledTimes(3);
  // The bare 12 has become an object, the unknown field `a` is kept, and the refused calls have
  // left no trace.
  expect(JSON.parse(localStorage.getItem(KEY) ?? '')).toEqual({
    new: { currentTime: 0, duration: 0 },
    old: { currentTime: 13, duration: 0 },
    known: { currentTime: 30, duration: 9, a: 1 },
  });
});
