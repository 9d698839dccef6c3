import { type RefObject, useEffect, useId, useLayoutEffect, useRef, useState } from 'react';
import type { EdgeRectangle } from '../../bridge/edgeDock';
import { sendEdgeDockAction } from '../../bridge/sendEdgeDockAction';
import { useEdgeDockState } from '../../hooks/useEdgeDockState';
import { prefersReducedEffects } from '../../ui/motion';
import { getIslandPlace } from './floatingPlace';
import { getWindowSize, useWindowSize } from './useWindowSize';

/**
 * The place of a floating player below the dock's island. The island's window lets the pointer through
 * wherever nothing is shown, so the dock is told where the player lies. In other windows, players
 * choose their own place.
 */
export function useFloatingMediaOverlay(kind: 'video' | 'music', preferredWidth: number) {
  const [isInPanel] = useState(isDockPanel);
  const ref = useRef<HTMLDivElement>(null);
  const id = `${kind}:${useId().replace(/[^\w-]/g, '')}`;
  const dock = useEdgeDockState(isInPanel);
  const [size, setSize] = useState(getWindowSize);
  useWindowSize(setSize);

  const isOnIsland = isInPanel && dock.side === 'top';
  const { style, maximumVideoWidth } = isOnIsland
    ? getIslandPlace(dock, size, preferredWidth)
    : ITS_OWN;
  const { left, top, width } = style ?? {};

  // biome-ignore lint/correctness/useExhaustiveDependencies: the element moves with its place.
  useLayoutEffect(() => {
    const player = ref.current;
    if (!isInPanel || !player) return;
    const tell = () => {
      // The offsets ignore the scale and the movement of the entrance animation.
      const { offsetLeft: x, offsetTop: y, offsetWidth: width, offsetHeight: height } = player;
      tellDock(id, isOnIsland ? { x, y, width, height } : null);
    };
    tell();
    const sizes = new ResizeObserver(tell);
    sizes.observe(player);
    return () => sizes.disconnect();
  }, [id, isInPanel, isOnIsland, left, top, width]);
  useEffect(() => {
    if (isInPanel) return () => tellDock(id, null);
  }, [id, isInPanel]);
  useFullscreenReturn(ref, isInPanel);

  return { ref, style, maximumVideoWidth };
}

const ITS_OWN = { style: null, maximumVideoWidth: null };

/** Fades the player in when it leaves the full screen. Without that it would flash. */
function useFullscreenReturn(ref: RefObject<HTMLElement | null>, isInPanel: boolean) {
  useEffect(() => {
    if (!isInPanel) return;
    let wasFull = false;
    const hear = () => {
      if (wasFull && !document.fullscreenElement && !prefersReducedEffects()) {
        ref.current?.animate({ opacity: [0.8, 1] }, { duration: 140, easing: 'ease-out' });
      }
      wasFull = Boolean(ref.current?.contains(document.fullscreenElement));
    };
    document.addEventListener('fullscreenchange', hear);
    return () => document.removeEventListener('fullscreenchange', hear);
  }, [ref, isInPanel]);
}

function isDockPanel(): boolean {
  const { pathname, search } = window.location;
  return /\/edge\.html$/.test(pathname) && new URLSearchParams(search).get('surface') === 'panel';
}

const tellDock = (id: string, bounds: EdgeRectangle | null) =>
  void sendEdgeDockAction({ action: 'floating-media', id, bounds });
