import { useEffect, useMemo } from 'react';
import { openAudio } from './openAudio';
import type { SoundName } from './sounds';

export type PlaySound = {
  /** The length in seconds is for the breathing tones. `tickLoop` answers how to stop it. */
  (name: SoundName, volume?: number, length?: number): (() => void) | undefined;
  /** Silences every sound of this screen at once. */
  stopAll: () => void;
};

/** Muting gives a new function, so that a screen that loops a sound starts or ends it then. */
export function useSound(
  muted: boolean,
  latency: AudioContextLatencyCategory = 'interactive',
): PlaySound {
  const play = useMemo(() => createPlayer(muted, latency), [muted, latency]);
  useEffect(() => play.stopAll, [play]);
  return play;
}

const LONGEST_DELAY_MS = 1000;
/** Longer than any sound lasts whose length is not asked for. */
const REST_AFTER_MS = 5000;

function createPlayer(muted: boolean, latency: AudioContextLatencyCategory): PlaySound {
  let audio: ReturnType<typeof openAudio> | undefined;
  const sounding = new Set<object>();

  function play(name: SoundName, volume = 1, length?: number) {
    if (muted || volume <= 0 || !window.AudioContext) return;
    const started = start(name, volume, length).catch((error) => {
      const sound = name.startsWith('tick') ? 'Clock tick' : 'Sound';
      // Audio that was closed refuses what still waited for it, which is no failure.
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

  /** An open audio device keeps the machine busy, even while nothing sounds. */
  function rest(ended: object) {
    sounding.delete(ended);
    if (sounding.size === 0) void audio?.context.suspend();
  }

  async function start(name: SoundName, volume: number, length?: number) {
    // A browser allows sound while it handles a press, so nothing may be waited for before this.
    audio ??= openAudio(latency);
    const current = audio;
    const { context, output } = current;
    const askedAt = context.currentTime;
    const pressedAt = performance.now();
    const [{ startSound }] = await Promise.all([import('./sounds'), context.resume()]);
    // What the browser held back until the first press would all be heard at once.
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
