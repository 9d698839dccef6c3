/*
 * Renders each sound offline into samples and measures these, so the tests need no speakers and
 * don't wait for the sound to play. `hear` returns a function that cuts out a span given in
 * seconds.
 */
import { expect, test } from 'vitest';
import { type Sound, type SoundName, startSound } from './sounds';

const RATE = 24_000;

async function hear(name: SoundName, seconds: number, sound: Partial<Sound> = {}) {
  const context = new OfflineAudioContext(1, seconds * RATE, RATE);
  startSound(context.destination, { name, volume: 1, askedAt: 0, ...sound });
  const samples = (await context.startRendering()).getChannelData(0);
  return (from: number, to: number) => samples.slice(from * RATE, to * RATE);
}

const loudness = (samples: Float32Array) => Math.max(...samples.map(Math.abs));

test.each<SoundName>([
  'success',
  'complete',
  'click',
  'delete',
  'deduct',
  'recharge',
  'switch',
  'error',
  'levelup',
  'pop',
  'save',
  'breathIn',
  'breathInShort',
  'breathOut',
  'bell',
  'digital',
  'bird',
  'tick',
])('%s is audible but not too loud, and ends', async (name) => {
  // The bell lasts longest: 2 seconds and the 0.1 after which its oscillator stops, so all is
  // silent from 2.2.
  const part = await hear(name, 3, { length: 1 });
  expect(loudness(part(0, 1))).toBeGreaterThan(0.01);
  expect(loudness(part(0, 1))).toBeLessThan(0.5);
  expect(loudness(part(2.2, 3))).toBe(0);
});

test('a breathing tone lasts as long as its step, and reaches its second pitch shortly before the end', async () => {
  const part = await hear('breathIn', 6, { length: 5 });
  // The second pitch is reached at 0.85 × 5 = 4.25 seconds. From there, half a second of 330 hertz
  // has 165 waves, counted where the samples rise through zero.
  const held = part(4.25, 4.75);
  const waves = held.filter((sample, index) => sample >= 0 && (held[index - 1] ?? 0) < 0).length;
  expect(Math.abs(waves - 330 / 2)).toBeLessThan(2);
  // The swell takes 0.3 × 5 = 1.5 seconds, so the peak of 0.05 lies here.
  expect(loudness(part(1.4, 1.6))).toBeCloseTo(0.05, 2);
  expect(loudness(part(5, 6))).toBeLessThan(0.0001);
});

test('the repeated tick sounds after each full second', async () => {
  const part = await hear('tickLoop', 4, { volume: 0.5 });
  const isHeard = (at: number) => loudness(part(at, at + 0.1)) > 0.05;
  expect([0, 0.5, 1, 1.5, 2, 2.5, 3, 3.5].filter(isHeard)).toEqual([1, 2, 3]);
});
