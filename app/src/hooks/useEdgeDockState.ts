import { useEffect, useState } from 'react';
import type { EdgeDockState } from '../bridge/edgeDock';
import { getDesktopBridge } from '../bridge/pageHost';
import { sendEdgeDockAction } from '../bridge/sendEdgeDockAction';

/** What the dock is doing, for its own pages: a resting rail until the shell has said more. */
export function useEdgeDockState(isInDock = true): EdgeDockState {
  const [state, setState] = useState(DOCK_AT_REST);
  useEffect(() => {
    if (!isInDock) return;
    let isMounted = true;
    const stop = getDesktopBridge()?.onEdgeDockState?.(setState);
    // The page may have loaded after the shell's last word.
    void sendEdgeDockAction({ action: 'get' }).then((answer) => {
      if (isMounted && answer && 'side' in answer) setState(answer);
    });
    return () => {
      isMounted = false;
      stop?.();
    };
  }, [isInDock]);
  return state;
}

export const DOCK_AT_REST: EdgeDockState = {
  locating: false,
  focusCommandPending: false,
  focusControlError: false,
  boardMediaError: false,
  boardMediaAvailable: false,
  boardMediaBusy: false,
  boardPlaying: false,
  receiverPhase: 'idle',
  receiverSide: 'top',
  dragBall: null,
  dragSettlement: null,
  islandViewportOffsetY: 0,
  islandTaskTop: 28,
  islandStatusHeight: 28,
  toolbarHeight: 68,
  islandNotchWidth: 0,
  islandInset: 0,
  islandWidth: 224,
  dragging: false,
  active: null,
  pinned: false,
  side: 'right',
  railMode: 'collapsed',
  railProgress: 0,
  panelPhase: 'closed',
  pointerY: 160,
};
