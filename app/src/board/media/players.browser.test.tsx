import type { ComponentProps, ReactNode } from 'react';
import { expect, onTestFinished, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import { BilibiliPlayer } from './BilibiliPlayer';
import { MediaCoordinatorProvider } from './MediaCoordinatorProvider';
import { NetEasePlayer } from './NetEasePlayer';
import { YouTubePlayer } from './YouTubePlayer';

const VIDEO = 'dQ-5_video1';
const OTHER = 'BV1xx411c7mD';

function Screen({ name, children }: { name: string; children: ReactNode }) {
  return (
    <section aria-label={name} className="h-75 w-125">
      {children}
    </section>
  );
}

const inside = (name: string) => page.getByRole('region', { name });
const play = (name: string) => inside(name).getByRole('button', { name: 'Play' }).click();

/** What the outside player in a screen told last of itself. */
const told = new Map<unknown, { isPlaying: boolean; currentTime: number; rate: number }>();
window.addEventListener('message', ({ source, data }) => {
  if (data?.state) told.set(source, data.state);
});
const expectPlayer = (name: string, state: object = { isPlaying: true }) =>
  expect
    .poll(() => told.get(inside(name).element().querySelector('iframe')?.contentWindow))
    .toMatchObject(state);

test('a video goes on where it was left, tells where it is, and changes its speed', async () => {
  const onProgress = vi.fn();
  const onPlayStateChange = vi.fn();
  const player = (props: Partial<ComponentProps<typeof YouTubePlayer>>) => (
    <Screen name="Video">
      <YouTubePlayer
        videoId={VIDEO}
        initialTime={75.9}
        {...{ onProgress, onPlayStateChange }}
        {...props}
      />
    </Screen>
  );
  const { rerender, unmount } = await render(player({}));
  expect(document.querySelector('iframe')).toBeNull();
  await play('Video');
  await expectPlayer('Video', { isPlaying: true, currentTime: 75 });
  await expect.poll(() => onProgress.mock.lastCall).toEqual([{ currentTime: 76, duration: 300 }]);

  const speed = inside('Video').getByTitle('Playback Speed');
  for (const rate of [1.25, 1.5, 2, 0.5]) {
    await speed.click();
    await expectPlayer('Video', { rate });
  }

  await rerender(player({ isPaused: true }));
  await expectPlayer('Video', { isPlaying: false });
  expect(onPlayStateChange).toHaveBeenLastCalledWith(false);
  await rerender(player({ isPaused: false }));
  await expectPlayer('Video');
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
  await render(
    <>
      <Screen name="Paused">
        <YouTubePlayer videoId={VIDEO} autoStart isPaused onProgress={onProgress} />
      </Screen>
      <Screen name="Refused">
        <YouTubePlayer videoId="unavailable" autoStart />
      </Screen>
    </>,
  );
  await expect
    .element(inside('Refused').getByRole('alert'))
    .toHaveTextContent("Can't play in app (Error 150)");
  await inside('Refused').getByRole('button', { name: 'Open in Browser' }).click();
  expect(openExternal).toHaveBeenCalledWith('https://www.youtube.com/watch?v=unavailable');
  await expectPlayer('Paused', { isPlaying: false });
});

test('one player sounds at a time over all windows, unless the user allows more', async () => {
  const onPlaybackInterrupted = vi.fn();
  const { unmount } = await render(
    <MediaCoordinatorProvider>
      <Screen name="Global">
        <YouTubePlayer videoId={VIDEO} />
      </Screen>
      <Screen name="Site">
        <BilibiliPlayer videoId={OTHER} {...{ onPlaybackInterrupted }} />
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
  await expectPlayer('Global', { isPlaying: false });
  await inside('Music').getByRole('button').click();
  await expectPlayer('Music');
  await expect.element(inside('Site').getByRole('button', { name: 'Play' })).toBeVisible();
  expect(onPlaybackInterrupted).toHaveBeenCalledOnce();

  const otherWindow = new BroadcastChannel('tavrin-media-owner');
  onTestFinished(() => otherWindow.close());
  otherWindow.postMessage({ type: 'stop', owner: 'other' });
  otherWindow.postMessage({ type: 'play', owner: 5 });
  await expectPlayer('Music');
  otherWindow.postMessage({ type: 'play', owner: 'other' });
  await expect.element(inside('Music').getByText('- 00:00')).toBeVisible();

  await unmount();
});
