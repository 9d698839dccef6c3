/*
 * Plays two independent sounds for as long as their conditions hold: a ticking loop that pauses
 * while the page is hidden, and a bell that repeats.
 */
import { useEffect } from 'react';
import type { PlaySound } from '../../services/useSound';

const BELL_EVERY_MS = 2500;

type TimerSoundsOptions = {
  playSound: PlaySound;
  /** The volume of the ticking clock. Null for silence. */
  tickVolume: number | null;
  /** Whether the bell rings until the user confirms the alert. */
  isRinging: boolean;
};

export function useTimerSounds({ playSound, tickVolume, isRinging }: TimerSoundsOptions) {
  useEffect(() => {
    if (tickVolume === null) return;
    let stop: (() => void) | undefined;
    // Stops the running loop before starting another, so that two never overlap.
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
    // An interval waits before its first call, so this bell first rings after 2.5 seconds.
    const bell = setInterval(() => playSound('bell', 1), BELL_EVERY_MS);
    return () => clearInterval(bell);
  }, [playSound, isRinging]);
}
