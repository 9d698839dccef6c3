import type { BoardMediaToggleResult } from '../../src/bridge/edgeDock';
import type { EdgeDock } from './edge-dock';

/**
 * Parts of the dock that are still to be built, as the others call them. Who builds one puts it into a
 * file of its own and removes it here. Each is handed the dock, and does nothing before it is called.
 */

/** What plays on the boards of all windows. */
export const createBoardPlayback = (_dock: EdgeDock) => ({
  monitorBoardMedia() {},
  toggleBoardPlayback: async (): Promise<BoardMediaToggleResult | { success: false }> => ({
    success: false,
  }),
});
