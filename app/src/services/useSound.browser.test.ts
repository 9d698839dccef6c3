/*
 * Runs the sound player on an offline audio context, so that its output can be rendered and
 * searched for samples that aren't zero. `TestAudio` replaces the browser's `AudioContext` and
 * records the contexts that a test has opened; `isHeard` renders the first of them.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { renderHook } from 'vitest-browser-react';
import { type PlaySound, useSound } from './useSound';

const RATE = 24_000;

/** Two seconds of audio whose samples a test can read. */
class TestAudio extends OfflineAudioContext {
  static opened: TestAudio[] = [];

  close = vi.fn(async () => {});
  /**
   * An offline context refuses to resume before its rendering has started, and the player waits
   * for `resume` before it starts a sound.
   */
  override resume = async () => {};
  override suspend = vi.fn(async () => {});

  constructor() {
    super(1, 2 * RATE, RATE);
    TestAudio.opened.push(this);
  }
}

beforeEach(() => {
  TestAudio.opened = [];
  vi.stubGlobal('AudioContext', TestAudio);
  return () => vi.unstubAllGlobals();
});

async function isHeard(): Promise<boolean> {
  await import('./sounds');
  // The module is loaded by now, and the timer lets the player's own waiting `start` go on and
  // schedule its sound before the rendering.
  await new Promise((resolve) => setTimeout(resolve));
  const buffer = await TestAudio.opened[0]?.startRendering();
  return Boolean(buffer?.getChannelData(0).some((sample) => sample !== 0));
}

test('a muted screen opens no audio device, and muting ends all sounds', async () => {
  const screen = await renderHook((muted: boolean = true) => useSound(muted));
  expect(screen.result.current('tickLoop')).toBeUndefined();
  expect(TestAudio.opened).toEqual([]);

  await screen.rerender(false);
  screen.result.current('click');
  screen.result.current('bell');
  expect(TestAudio.opened).toHaveLength(1);
  await screen.rerender(true);
  await expect.poll(() => TestAudio.opened[0]?.close).toHaveBeenCalledOnce();
});

test('the audio device is suspended after a while without sounds', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  const { result } = await renderHook(() => useSound(false));
  result.current('breathOut', 1, 8);
  const stopTicking = result.current('tickLoop');
  const [audio] = TestAudio.opened;
  vi.advanceTimersByTime(60_000);
  expect(audio?.suspend).not.toHaveBeenCalled();

  stopTicking?.();
  result.current('breathOut', 1, 8);
  // The ticking rests 5000 ms after its stop, but the second tone counts as sounding for 8 + 1
  // seconds, so it still holds the device at 8000 ms.
  vi.advanceTimersByTime(8000);
  expect(audio?.suspend).not.toHaveBeenCalled();
  vi.advanceTimersByTime(10_000);
  expect(audio?.suspend).toHaveBeenCalledOnce();
  vi.useRealTimers();
});

test.each<[string, (play: PlaySound) => void, boolean]>([
  ['a click is heard', (play) => play('click'), true],
  ['a repeated tick is heard', (play) => play('tickLoop'), true],
  ['a repeated tick that is stopped at once is not heard', (play) => play('tickLoop')?.(), false],
  [
    'a sound that the browser delayed until the next press is not heard',
    (play) => {
      play('bell');
      // `start` has already read the clock during the press, so it later sees a delay of about
      // 2500 ms, over its limit of 1000 ms.
      const now = performance.now();
      vi.spyOn(performance, 'now').mockReturnValue(now + 2500);
    },
    false,
  ],
  [
    'a sound that was silenced before it began is not heard',
    (play) => {
      play('bell');
      play.stopAll();
    },
    false,
  ],
])('%s', async (_rule, act, heard) => {
  const { result } = await renderHook(() => useSound(false));
  act(result.current);
  expect(await isHeard()).toBe(heard);
  vi.restoreAllMocks();
});
