import { useEffect, useMemo } from 'react';
import { openAudio } from './openAudio';
import type { SoundName } from './sounds';

export type PlaySound = {
  /** `length` is the seconds of a breathing tone. `tickLoop` returns a function that stops it. */
  (name: SoundName, volume?: number, length?: number): (() => void) | undefined;
  /** Ends all sounds of this component. */
  stopAll: () => void;
};

/** Returns a new function when `muted` changes, so that effects that loop a sound run again. */
export function useSound(
  muted: boolean,
  latency: AudioContextLatencyCategory = 'interactive',
): PlaySound {
  const play = useMemo(() => createPlayer(muted, latency), [muted, latency]);
  useEffect(() => play.stopAll, [play]);
  return play;
}

const LONGEST_DELAY_MS = 1000;
/** Longer than any sound without a given `length`. */
const REST_AFTER_MS = 5000;

function createPlayer(muted: boolean, latency: AudioContextLatencyCategory): PlaySound {
  let audio: ReturnType<typeof openAudio> | undefined;
  const sounding = new Set<object>();

  function play(name: SoundName, volume = 1, length?: number) {
    if (muted || volume <= 0 || !window.AudioContext) return;
    const started = start(name, volume, length).catch((error) => {
      const sound = name.startsWith('tick') ? 'Clock tick' : 'Sound';
      // Closing the audio device rejects the sounds that were still waiting, which is no error.
      if (audio) console.error(`${sound} playback failed:`, error);
    });
    const sound = {};
    sounding.add(sound);
    const lasts = length === undefined ? REST_AFTER_MS : 1000 * length + LONGEST_DELAY_MS;
    const restLater = () => setTimeout(rest, lasts, sound);
    if (name !== 'tickLoop') return void restLater();
    return () => {
      void started.then((stop) => stop?.());
      restLater();
    };
  }

  /** Suspends the audio device once no sound is playing, since it keeps the processor busy. */
  function rest(ended: object) {
    sounding.delete(ended);
    if (sounding.size === 0) void audio?.context.suspend();
  }

  async function start(name: SoundName, volume: number, length?: number) {
    // Browsers allow sound only while they handle a press, so this must come before any `await`.
    audio ??= openAudio(latency);
    const current = audio;
    const { context, output } = current;
    const askedAt = context.currentTime;
    const pressedAt = performance.now();
    const [{ startSound }] = await Promise.all([import('./sounds'), context.resume()]);
    // The browser may delay sounds until the first press, and would then play all of them at once.
    const isLate = name !== 'tickLoop' && performance.now() - pressedAt > LONGEST_DELAY_MS;
    if (current !== audio || isLate) return;
    return startSound(output, { name, volume, length, askedAt });
  }

  return Object.assign(play, {
    stopAll() {
      audio?.close();
      audio = undefined;
    },
  });
}
