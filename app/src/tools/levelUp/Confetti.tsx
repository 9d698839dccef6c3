/*
 * Draws a burst of particles on a canvas over the window while `active` is set. Each frame moves
 * the particles and drops the dead ones, and the loop ends by itself when none are left.
 */
import { useLayoutEffect, useRef } from 'react';
import { createBurst, moveParticle } from './burst';

type ConfettiProps = {
  active: boolean;
  /** Uses a smaller burst in a narrow window. */
  subtle?: boolean;
};

export function Confetti({ active, subtle = false }: ConfettiProps) {
  const ref = useRef<HTMLCanvasElement>(null);

  useLayoutEffect(() => {
    const canvas = ref.current;
    const context = canvas?.getContext('2d');
    if (!active || !canvas || !context) return;
    canvas.width = window.innerWidth;
    canvas.height = window.innerHeight;
    const { width, height } = canvas;
    const isStill = matchMedia('(prefers-reduced-motion: reduce)').matches;
    // With reduced motion the canvas stays, but the first frame finds no particles and the loop
    // stops.
    let particles = isStill ? [] : createBurst(width, height, subtle && width <= 640);

    let frame = requestAnimationFrame(function draw() {
      context.clearRect(0, 0, width, height);
      particles = particles.filter(({ life }) => life > 0).map(moveParticle);
      for (const { x, y, size, color } of particles) {
        context.fillStyle = color;
        context.beginPath();
        context.arc(x, y, size, 0, 2 * Math.PI);
        context.fill();
      }
      if (particles.length) frame = requestAnimationFrame(draw);
    });
    // `frame` is reassigned by every draw, so this cancels the frame that is due now.
    return () => cancelAnimationFrame(frame);
  }, [active, subtle]);

  return (
    active && (
      <div aria-hidden className="pointer-events-none fixed inset-0 z-(--layer-toast)">
        <canvas ref={ref} />
      </div>
    )
  );
}
