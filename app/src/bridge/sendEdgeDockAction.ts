import type { EdgeDockActionPayload, EdgeDockAnswer } from './edgeDock';
import { getDesktopBridge } from './pageHost';

/** Sends an action to the dock. Returns null if there is no dock. */
export async function sendEdgeDockAction(payload: EdgeDockActionPayload): Promise<EdgeDockAnswer> {
  try {
    return (await getDesktopBridge()?.edgeDockAction?.(payload)) ?? null;
  } catch {
    return null;
  }
}
