/*
 * Combines events from the desktop bridge with pointer events of the page to decide whether the
 * window's buttons are shown. The pointer is followed only while the bridge can show buttons, the
 * window is neither in full screen nor changing, and no quiet period runs. Ending that tracking
 * also hides the buttons. Each change of visibility is then sent to the bridge, which is separate
 * from the state returned for drawing.
 */
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { getDesktopBridge } from '../../bridge/pageHost';

/** In pixels: where the pointer shows the window's buttons, keeps them visible, and presses them. */
const CORNER = { right: 148, bottom: 34 };
const BAR_BOTTOM = 52;
const PRESSED = { right: 132, bottom: 48 };

const LEAVE_MS = 140;
const QUIET_MS = { press: 420, resize: 380, transition: 420, arrival: 220 };

/**
 * Follows the window's full-screen mode, and shows its buttons only while the pointer is near. They
 * stay hidden for a moment after a press or a change of the window's size.
 */
export function useWidgetWindow(id: string | null) {
  const [isFullscreen, setFullscreen] = useState(false);
  const [isTransitioning, setTransitioning] = useState(false);
  const [areButtonsShown, showButtons] = useState(false);
  const [isQuiet, setQuiet] = useState(false);
  const quiet = useRef(0);

  const beQuiet = useEffectEvent((time: number) => {
    // The latest call decides the end: a press at 0 ms and a resize at 100 ms keep the buttons
    // hidden until 480 ms, not 420.
    clearTimeout(quiet.current);
    setQuiet(true);
    // The last argument is handed to setQuiet, so the timer ends the quiet period.
    quiet.current = window.setTimeout(setQuiet, time, false);
  });

  useEffect(() => {
    const bridge = id ? getDesktopBridge() : null;
    const stops = [
      bridge?.onWidgetFullscreenChanged?.((change) => {
        if (change.id === id) setFullscreen(change.fullScreen);
      }),
      bridge?.onWidgetFullscreenTransition?.((change) => {
        // Events can concern other windows too, so the id is compared first.
        if (change.id !== id) return;
        setTransitioning(change.transitioning);
        beQuiet(change.transitioning ? QUIET_MS.transition : QUIET_MS.arrival);
      }),
    ];
    return () => {
      for (const stop of stops) stop?.();
      clearTimeout(quiet.current);
    };
  }, [id]);

  const hasButtons = Boolean(id && getDesktopBridge()?.widgetSetButtonsVisible);
  const isAway = isFullscreen || isTransitioning;

  useEffect(() => {
    if (!hasButtons || isAway) return;
    const press = (event: PointerEvent) => {
      if (isWithin(PRESSED, event)) beQuiet(QUIET_MS.press);
    };
    const resize = () => beQuiet(QUIET_MS.resize);
    window.addEventListener('pointerdown', press, true);
    window.addEventListener('resize', resize);
    return () => {
      window.removeEventListener('pointerdown', press, true);
      window.removeEventListener('resize', resize);
    };
  }, [hasButtons, isAway]);

  // When this turns false, the effect's cleanup runs the function from followPointer, which hides
  // the buttons at once.
  const isTracking = hasButtons && !isAway && !isQuiet;
  useEffect(() => (isTracking ? followPointer(showButtons) : undefined), [isTracking]);

  // Starts as false like the state itself, so nothing is sent until the buttons first appear.
  const sent = useRef(false);
  useEffect(() => {
    if (!id || sent.current === areButtonsShown) return;
    sent.current = areButtonsShown;
    getDesktopBridge()?.widgetSetButtonsVisible?.({ id, visible: areButtonsShown });
  }, [id, areButtonsShown]);

  return { isFullscreen, isTransitioning, areButtonsShown };
}

function isWithin({ right, bottom }: typeof CORNER, { clientX, clientY }: PointerEvent) {
  return clientX <= right && clientY <= bottom;
}

/** Calls `show` when the pointer comes or goes. Returns a function that stops and hides the buttons. */
function followPointer(show: (isShown: boolean) => void): () => void {
  const page = document.documentElement;
  let isShown = false;
  let leaving: number | undefined;

  page.addEventListener('pointerenter', follow);
  page.addEventListener('pointermove', follow, { passive: true });
  page.addEventListener('pointerleave', hide);
  return () => {
    page.removeEventListener('pointerenter', follow);
    page.removeEventListener('pointermove', follow);
    page.removeEventListener('pointerleave', hide);
    hide();
  };

  function follow(event: PointerEvent) {
    // With the buttons hidden, only the corner shows them, for example at (100, 20). Once shown,
    // they stay at (300, 40), which is within the bar's height. At (300, 200) the timer of 140 ms
    // starts, and further moves out there don't restart it.
    if (isWithin(CORNER, event)) change(true);
    else if (isShown && event.clientY <= BAR_BOTTOM) stay();
    else if (isShown) leaving ??= window.setTimeout(hide, LEAVE_MS);
  }

  function hide() {
    change(false);
  }

  function change(next: boolean) {
    // A pending timer must go first, or it would hide buttons that have just been shown again.
    stay();
    isShown = next;
    show(next);
  }

  function stay() {
    clearTimeout(leaving);
    leaving = undefined;
  }
}
