import { useEffect, useState } from 'react';
import type { EdgeDockState } from '../bridge/edgeDock';
import { getDesktopBridge } from '../bridge/pageHost';
import { sendEdgeDockAction } from '../bridge/sendEdgeDockAction';

/** The state of the dock for its own pages. It is at rest until the desktop application reports more. */
export function useEdgeDockState(isInDock = true): EdgeDockState {
  const [state, setState] = useState(DOCK_AT_REST);
  useEffect(() => {
    if (!isInDock) return;
    let isMounted = true;
    const stop = getDesktopBridge()?.onEdgeDockState?.(setState);
    // The last report may have come before this page was loaded.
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
