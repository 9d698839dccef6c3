import { clamp } from '../../src/utils/clamp';
import type { DockState, EdgeDockSavedState } from './dock-state';

export const pickSavedState = ({
  enabled,
  side,
  position,
  displayId,
  pinned,
}: DockState): EdgeDockSavedState => ({ enabled, side, position, displayId, pinned });

/** Reads the saved state, whatever the file holds. Missing and damaged fields are as at the first start. */
export function readSavedState(stored: unknown): EdgeDockSavedState {
  const { enabled, side, position, displayId, pinned } = Object(stored);
  return {
    enabled: enabled === true,
    side: side === 'left' || side === 'top' ? side : 'right',
    position: Number.isFinite(position) ? clamp(position, 0, 1) : 0.5,
    displayId: Number.isFinite(displayId) ? displayId : null,
    pinned: pinned === true,
  };
}
