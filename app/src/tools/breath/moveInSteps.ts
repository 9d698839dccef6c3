const FRAME_MS = 1000 / 60;
/** Longest time between two steps, where the movement is slow, at its beginning and end. */
const LONGEST_WAIT_MS = 200;

/**
 * Moves a CSS transition in steps too small to be seen, of a given share of the way. If the browser
 * drew it in every frame, the processor would have twice as much to do.
 */
export function moveInSteps(transition: Animation, share: number): () => void {
  const { duration, easing } = transition.effect?.getTiming() ?? {};
  const length = Number(duration);
  const start = performance.now() - Number(transition.currentTime);
  let timer = 0;

  const move = () => {
    const time = (performance.now() - start) / length;
    if (time >= 1) return transition.finish();
    transition.currentTime = time * length;
    const turn = easing === 'ease-out' ? (1 + time) / 2 : time;
    const wait = (share * length) / ((Math.PI / 2) * Math.sin(Math.PI * turn));
    timer = window.setTimeout(move, Math.max(FRAME_MS, Math.min(wait, LONGEST_WAIT_MS)));
  };
  transition.pause();
  move();
  return () => clearTimeout(timer);
}
