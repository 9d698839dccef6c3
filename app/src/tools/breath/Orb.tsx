import { type CSSProperties, useLayoutEffect, useRef } from 'react';
import type { BreathStep } from './breathPatterns';
import { moveInSteps } from './moveInSteps';

/** Grows and shrinks with the breath, and rests without a step. */
export function Orb({ step }: { step: BreathStep | undefined }) {
  const ref = useRef<HTMLSpanElement>(null);
  useLayoutEffect(() => {
    const breath = step && ref.current?.getAnimations().find(isScaling);
    if (!breath) return;
    const width = ref.current?.lastElementChild?.clientWidth ?? 0;
    return moveInSteps(breath, HALF_A_PIXEL / (WIDEST_BREATH * (width / 2) * devicePixelRatio));
  }, [step]);

  const movement = {
    '--scale': step?.scale ?? 1,
    '--breath': step ? `${step.seconds}s ${step.easing ?? 'ease-in-out'}` : '0.5s ease-out',
    '--fade': step ? '1s ease-in-out' : '0.5s ease-out',
    opacity: step ? 1 : 0.2,
  } as CSSProperties;

  return (
    // Cut off at straight edges, since round ones would be cut anew for each step.
    <span className="pointer-events-none absolute inset-0 overflow-hidden">
      <span ref={ref} style={movement} className={MOVING}>
        <span className={`${LAYER} ${GLOW}`} />
        <span className={`${LAYER} ${ORB}`} />
      </span>
    </span>
  );
}

const HALF_A_PIXEL = 0.5;
const WIDEST_BREATH = 0.6;

const isScaling = (animation: Animation) =>
  animation instanceof CSSTransition && animation.transitionProperty === 'scale';

const MOVING =
  'grid size-full grid-cols-[100%] grid-rows-[100%] place-items-center scale-(--scale) will-change-[scale] [transition:scale_var(--breath),opacity_var(--fade)] motion-reduce:scale-100 motion-reduce:transition-none';
const LAYER = 'col-start-1 row-start-1 aspect-square rounded-full';
/** Painted soft: a filter would be worked out anew for each step of the movement. */
const GLOW = 'h-[min(40cqw,40%)] min-h-40 bg-radial from-white/35 to-transparent to-70%';
const ORB =
  'h-[min(20cqw,20%)] min-h-16 bg-white/60 shadow-[0_0_40px_rgb(255_255_255/50%)] @min-[180px]:min-h-20';
