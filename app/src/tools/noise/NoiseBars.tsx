import { useEffect, useRef } from 'react';
import { usePageHidden } from '../../hooks/usePageHidden';

export type NoiseBar = { height: number; seconds: number };

/** The bars are hardly brighter than their background, so steps of this length are not visible. */
const STEP_MS = 80;

/** Bars that pulse in steps, as a smooth animation would load the processor for hours. */
export function NoiseBars({ bars }: { bars: readonly NoiseBar[] }) {
  const ref = useRef<HTMLSpanElement>(null);
  const isHidden = usePageHidden();
  useEffect(() => {
    const pulses = ref.current?.getAnimations({ subtree: true }) ?? [];
    if (isHidden || pulses.length === 0) return;
    const timer = setInterval(() => {
      for (const pulse of pulses) pulse.currentTime = performance.now();
    }, STEP_MS);
    return () => clearInterval(timer);
  }, [isHidden]);

  return (
    <span
      ref={ref}
      className="-z-(--layer-lifted) absolute inset-0 flex items-center justify-between gap-2 px-5"
    >
      {bars.map(({ height, seconds }) => (
        <span
          key={height}
          style={{
            height: `${height}%`,
            animationDuration: `${seconds}s`,
            animationPlayState: 'paused',
          }}
          className="grow rounded-full bg-white/20 motion-safe:animate-pulse"
        />
      ))}
    </span>
  );
}
