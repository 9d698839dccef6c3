import { useEffect, useEffectEvent, useState } from 'react';
import { usePageHidden } from '../../hooks/usePageHidden';
import type { PlaySound } from '../../services/useSound';
import type { BreathStep } from './breathPatterns';

/** Goes through the steps in rounds, with a tone for each, until it is stopped. */
export function useBreathing(steps: readonly BreathStep[], playSound: PlaySound) {
  /** The number of steps since the start. Null while stopped. */
  const [count, setCount] = useState<number | null>(null);
  const isHidden = usePageHidden();
  // A hidden page pauses, and begins a new round when it is shown again.
  if (isHidden && count) setCount(0);
  const step = count === null || isHidden ? undefined : steps[count % steps.length];

  const sound = useEffectEvent(({ type, seconds }: BreathStep) => {
    const tone = TONES[type];
    if (tone) playSound(tone, 1, seconds);
  });
  useEffect(() => {
    if (count === null || !step) return;
    sound(step);
    const timer = setTimeout(() => setCount(count + 1), step.seconds * 1000);
    return () => clearTimeout(timer);
  }, [count, step]);

  const silence = useEffectEvent(playSound.stopAll);
  useEffect(() => {
    if (isHidden) silence();
  }, [isHidden]);

  return {
    count,
    step,
    start: () => setCount(0),
    stop() {
      setCount(null);
      playSound.stopAll();
    },
  };
}

const TONES = {
  inhale: 'breathIn',
  'inhale-short': 'breathInShort',
  hold: null,
  exhale: 'breathOut',
} as const;
