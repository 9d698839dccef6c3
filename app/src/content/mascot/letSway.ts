/**
 * Moves a picture and its face while it is in view, unless the user prefers it to hold still.
 * Their own animations would draw every frame, all day long; at their pace a few a second look the same.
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
    // No part goes further than half a pixel at a time, so a larger picture needs more steps.
    let wait = Math.min(400, 25_000 / picture.clientWidth);
    for (const motion of picture.getAnimations({ subtree: true })) {
      motion.currentTime = Number(motion.currentTime) + passed;
      if ('animationName' in motion && motion.animationName === 'nubblet-blink') {
        wait = Math.min(wait, ...getTimesToBlink(motion));
      }
    }
    // Last, since all the questions above would make the browser work out the new shapes at once.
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

/** A blink is shorter than a step, so it gets steps of its own: eyes shut, and open again. */
function getTimesToBlink({ effect }: Animation): number[] {
  const { progress, duration } = effect?.getComputedTiming() ?? {};
  return [0.42, 0.44]
    .map((moment) => (moment - (progress ?? 1)) * Number(duration))
    .filter((wait) => wait > 0);
}
