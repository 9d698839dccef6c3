const FRAME_MS = 1000 / 60;
/** Where a movement begins and ends it is slow. */
const LONGEST_WAIT_MS = 200;

/**
 * Takes a transition along its way by a share at a time that nobody can see. Left to itself it
 * would be drawn in every frame, which takes twice as much from the processor.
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
