import type { EdgeDockActionPayload, EdgeDockAnswer } from './edgeDock';
import { getDesktopBridge } from './pageHost';

/** Answers null where there is no dock, or none any more. */
export async function sendEdgeDockAction(payload: EdgeDockActionPayload): Promise<EdgeDockAnswer> {
  try {
    return (await getDesktopBridge()?.edgeDockAction?.(payload)) ?? null;
  } catch {
    return null;
  }
}
