/**
 * Animates a picture of the mascot while it is visible, unless the user prefers reduced motion. The
 * animations are paused and moved on here a few times a second: by themselves they would render every
 * frame, all day long, and at their slow pace nobody would see the difference.
 */
export function letSway(picture: SVGSVGElement): () => void {
  const stillness = matchMedia('(prefers-reduced-motion: reduce)');
  let isInView = false;
  let last = 0;
  let timer = 0;

  const step = () => {
    const now = performance.now();
    const passed = now - last;
    last = now;
    // In each step, no part may move by more than half a pixel. So a larger picture needs more steps.
    let wait = Math.min(400, 25_000 / picture.clientWidth);
    for (const motion of picture.getAnimations({ subtree: true })) {
      motion.currentTime = Number(motion.currentTime) + passed;
      if ('animationName' in motion && motion.animationName === 'nubblet-blink') {
        wait = Math.min(wait, ...getTimesToBlink(motion));
      }
    }
    // This comes last, since the browser would otherwise compute the new shapes for each of the
    // questions above.
    picture.setCurrentTime(picture.getCurrentTime() + passed / 1000);
    timer = window.setTimeout(step, wait);
  };

  const follow = () => {
    clearTimeout(timer);
    last = performance.now();
    if (stillness.matches) picture.setCurrentTime(0);
    else if (isInView && !document.hidden) step();
  };
  const view = new IntersectionObserver((entries) => {
    isInView = entries.at(-1)?.isIntersecting ?? false;
    follow();
  });

  picture.pauseAnimations();
  follow();
  view.observe(picture);
  stillness.addEventListener('change', follow);
  document.addEventListener('visibilitychange', follow);
  return () => {
    clearTimeout(timer);
    view.disconnect();
    stillness.removeEventListener('change', follow);
    document.removeEventListener('visibilitychange', follow);
  };
}

/**
 * The times until a blink closes and opens the eyes. A blink is shorter than a step, so it needs steps
 * of its own.
 */
function getTimesToBlink({ effect }: Animation): number[] {
  const { progress, duration } = effect?.getComputedTiming() ?? {};
  return [0.42, 0.44]
    .map((moment) => (moment - (progress ?? 1)) * Number(duration))
    .filter((wait) => wait > 0);
}
