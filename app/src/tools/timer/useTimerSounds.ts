import { useEffect } from 'react';
import type { PlaySound } from '../../services/useSound';

const BELL_EVERY_MS = 2500;

type TimerSoundsOptions = {
  playSound: PlaySound;
  /** The clock can be heard, and so loud. */
  tickVolume: number | null;
  /** An end waits for its answer. */
  isRinging: boolean;
};

export function useTimerSounds({ playSound, tickVolume, isRinging }: TimerSoundsOptions) {
  useEffect(() => {
    if (tickVolume === null) return;
    let stop: (() => void) | undefined;
    const follow = () => {
      stop?.();
      stop = document.hidden ? undefined : playSound('tickLoop', tickVolume);
    };
    follow();
    document.addEventListener('visibilitychange', follow);
    return () => {
      document.removeEventListener('visibilitychange', follow);
      stop?.();
    };
  }, [playSound, tickVolume]);

  useEffect(() => {
    if (!isRinging) return;
    const bell = setInterval(() => playSound('bell', 1), BELL_EVERY_MS);
    return () => clearInterval(bell);
  }, [playSound, isRinging]);
}
