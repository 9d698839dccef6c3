import { motion } from '../../../ui/motion';
import { clamp } from '../../../utils/clamp';
import { readPull } from './readPull';

type Strip = {
  /** The elements that move sideways together, the grid of days first. */
  getLayers: () => HTMLElement[];
  getColumnWidth: () => number;
  /** Moves the view by a number of days, and renders it before it returns. */
  shiftDays: (count: number) => void;
  /** Renders the days beside the visible ones while the strip is moved. */
  showBeside: (isMoving: boolean) => void;
  /** Whether a swipe needs only one finger. */
  isTouchLike: () => boolean;
};

type Fingers = { starts: Touch[]; dx: number; isPulling: boolean };

const CLICK_GUARD_MS = 400;
const PAUSE_MS = 100;
const WHEEL_END_MS = 180;
const FLING = 100;
const MOST_FLING = 0.45;

/** Lets wheel and fingers move a strip of days sideways. The strip comes to rest on a whole column. */
export function followSwipes(pane: HTMLElement, strip: Strip) {
  const life = new AbortController();
  let offset = 0;
  /** In px per millisecond. */
  let velocity = 0;
  let movedAt = 0;
  let guardedUntil = 0;
  let fingers: Fingers | null = null;
  let wheelTimer: ReturnType<typeof setTimeout>;
  let snap: Animation[] = [];

  listen('wheel', turnWheel);
  listen('touchstart', touch);
  listen('touchmove', pull);
  listen('touchend', ({ timeStamp }) => letGo(timeStamp - movedAt < PAUSE_MS));
  listen('touchcancel', () => letGo(false));
  // The click at the end of a swipe must not open anything.
  listen('click', swallowClick, true);
  return {
    /** Ends a swipe and puts the strip back in its place at once. */
    rest,
    stop() {
      life.abort();
      rest();
    },
  };

  function listen<Type extends keyof HTMLElementEventMap>(
    type: Type,
    react: (event: HTMLElementEventMap[Type]) => void,
    capture = false,
  ) {
    pane.addEventListener(type, react, { signal: life.signal, passive: false, capture });
  }

  function turnWheel(event: WheelEvent) {
    const { deltaX, deltaY, deltaMode } = event;
    if (event.ctrlKey || Math.abs(deltaX) <= 1.5 * Math.abs(deltaY)) return;
    event.preventDefault();
    const { DOM_DELTA_LINE, DOM_DELTA_PAGE } = WheelEvent;
    const unit = { [DOM_DELTA_LINE]: 16, [DOM_DELTA_PAGE]: pane.offsetWidth }[deltaMode];
    hold();
    move(-deltaX * (unit ?? 1), event.timeStamp);
    clearTimeout(wheelTimer);
    wheelTimer = setTimeout(() => settle(false), WHEEL_END_MS);
  }

  function touch(event: TouchEvent) {
    clearTimeout(wheelTimer);
    hold();
    velocity = 0;
    movedAt = event.timeStamp;
    const { length } = event.touches;
    const isTouchLike = strip.isTouchLike();
    const isPull = length === 2 || (length === 1 && isTouchLike);
    fingers = isPull ? { starts: [...event.touches], dx: 0, isPulling: false } : null;
    if (length === 2 && !isTouchLike) event.preventDefault();
  }

  function pull(event: TouchEvent) {
    if (!fingers) return;
    if (event.touches.length !== fingers.starts.length) return letGo(false);
    const dx = readPull(fingers.starts, event.touches, fingers.isPulling);
    if (dx === 'other') fingers = null;
    if (!fingers || typeof dx === 'string') return;
    event.preventDefault();
    move(dx - fingers.dx, event.timeStamp);
    fingers = { ...fingers, dx, isPulling: true };
  }

  function letGo(withFling: boolean) {
    fingers = null;
    settle(withFling);
  }

  /** `time` is when the user moved, which a busy page may learn only later. */
  function move(dx: number, time: number) {
    const elapsed = time - movedAt;
    const isSteady = elapsed > 0 && elapsed < PAUSE_MS;
    velocity = isSteady ? velocity * 0.3 + (dx / elapsed) * 0.7 : 0;
    movedAt = time;
    guardedUntil = time + CLICK_GUARD_MS;
    const width = strip.getColumnWidth();
    const days = Math.trunc(-(offset + dx) / width);
    if (days) strip.shiftDays(days);
    place(offset + dx + days * width);
  }

  /** Lets the strip slide to the nearest whole column, or on in the direction of a quick swipe. */
  function settle(withFling: boolean) {
    if (!offset || snap.length) return;
    const width = strip.getColumnWidth();
    const bias = clamp(withFling ? velocity * FLING : 0, -MOST_FLING * width, MOST_FLING * width);
    const days = Math.round(-(offset + bias) / width);
    const target = -days * width;
    const finish = () => {
      if (days) strip.shiftDays(days);
      rest();
    };

    const { duration, easing } = motion('enter');
    if (!duration) return finish();
    const time = clamp(150 + (Math.abs(target - offset) / width) * 150, 150, 300);
    snap = strip.getLayers().map((layer) => {
      const way = [offset, target].map((x) => ({ transform: `translateX(${x}px)` }));
      const animation = layer.animate(way, {
        duration: Math.round(time),
        easing,
        fill: 'forwards',
      });
      animation.startTime = document.timeline.currentTime;
      return animation;
    });
    if (snap[0]) snap[0].onfinish = finish;
  }

  /** Stops a sliding strip where it is when the user touches it. */
  function hold() {
    const [grid] = strip.getLayers();
    if (snap.length && grid) place(new DOMMatrix(getComputedStyle(grid).transform).m41);
    stopSnap();
  }

  function rest() {
    clearTimeout(wheelTimer);
    place(0);
    stopSnap();
  }

  function stopSnap() {
    for (const animation of snap) animation.cancel();
    snap = [];
  }

  function place(x: number) {
    if ((x !== 0) !== (offset !== 0)) strip.showBeside(x !== 0);
    offset = x;
    for (const layer of strip.getLayers()) layer.style.transform = x ? `translateX(${x}px)` : '';
  }

  function swallowClick(event: Event) {
    if (event.timeStamp > guardedUntil) return;
    event.preventDefault();
    event.stopPropagation();
  }
}
