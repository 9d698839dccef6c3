import { type CSSProperties, useLayoutEffect, useRef } from 'react';
import type { BreathStep } from './breathPatterns';
import { moveInSteps } from './moveInSteps';

/** Grows and shrinks with each step of the breath. Without a step, it stands still. */
export function Orb({ step }: { step: BreathStep | undefined }) {
  const ref = useRef<HTMLSpanElement>(null);
  useLayoutEffect(() => {
    const breath = step && ref.current?.getAnimations().find(isScaling);
    if (!breath) return;
    const edge = (ref.current?.lastElementChild?.clientWidth ?? 0) / 4;
    return moveInSteps(breath, STEP_PX / (WIDEST_BREATH * edge));
  }, [step]);

  const movement = {
    '--scale': step?.scale ?? 1,
    '--breath': step ? `${step.seconds}s ${step.easing ?? 'ease-in-out'}` : '0.5s ease-out',
    '--fade': step ? '1s ease-in-out' : '0.5s ease-out',
    opacity: step ? 1 : 0.2,
  } as CSSProperties;

  return (
    // The clip has straight edges: clipping at round corners costs work for each step of the movement.
    <span className="pointer-events-none absolute inset-0 overflow-hidden">
      <span ref={ref} style={movement} className={MOVING}>
        <span className={`${LAYER} ${GLOW}`} />
        <span className={`${LAYER} ${ORB}`} />
      </span>
    </span>
  );
}

/** How far the orb's soft edge may jump without the jump being seen. */
const STEP_PX = 1.25;
const WIDEST_BREATH = 0.6;

const isScaling = (animation: Animation) =>
  animation instanceof CSSTransition && animation.transitionProperty === 'scale';

const MOVING =
  'grid size-full grid-cols-[100%] grid-rows-[100%] place-items-center scale-(--scale) will-change-[scale] [transition:scale_var(--breath),opacity_var(--fade)] motion-reduce:scale-100 motion-reduce:transition-none';
const LAYER = 'col-start-1 row-start-1 aspect-square rounded-full';
/** A gradient instead of a blur filter, which would be computed anew for each step of the movement. */
const GLOW = 'h-[min(40cqw,40%)] min-h-40 bg-radial from-white/35 to-transparent to-70%';
/** The orb's soft edge begins half-way out, and fades like its light. */
const ORB =
  'h-[min(40cqw,40%)] min-h-32 bg-[radial-gradient(closest-side,rgb(255_255_255/60%)_44%,rgb(255_255_255/30%)_53%,rgb(255_255_255/17%)_62%,rgb(255_255_255/5%)_80%,transparent)] @min-[180px]:min-h-40';
