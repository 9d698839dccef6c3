/*
 * Renders the noise offline, stops it at a chosen moment and reads volume, jumps and silence from
 * the samples.
 */
import { expect, test, vi } from 'vitest';
import { startBrownNoise } from './startBrownNoise';

const RATE = 8000;

// At 0.5 s the rise to 0.15 is half done, hence 0.075. At 7 s it is complete, and the loop of 5 s
// has wrapped once.
test.each([
  ['while it still rises', 0.5, 0.075],
  ['after its loop has begun anew', 7, 0.15],
])('noise that is stopped %s fades without an audible jump', async (_when, stopAt, level) => {
  // With a constant signal instead of noise, each sample shows the volume, and any jump in it.
  vi.spyOn(Math, 'random').mockReturnValue(1);
  const context = new OfflineAudioContext(1, (stopAt + 1) * RATE, RATE);
  const stop = startBrownNoise(context.destination);
  void context.suspend(stopAt).then(() => {
    stop(0.5);
    return context.resume();
  });
  const samples = (await context.startRendering()).getChannelData(0);
  vi.restoreAllMocks();

  expect(samples[stopAt * RATE]).toBeCloseTo(level, 2);
  expect(samples[(stopAt + 0.25) * RATE]).toBeCloseTo(level / 2, 2);
  const steps = samples.map((sample, index) => Math.abs(sample - (samples[index - 1] ?? 0)));
  // The fade from 0.15 takes 4000 samples, so a smooth step stays near 0.00004.
  expect(Math.max(...steps)).toBeLessThan(0.001);
  expect(samples.slice((stopAt + 0.6) * RATE).every((sample) => sample === 0)).toBe(true);
});
