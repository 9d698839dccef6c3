import type { PlaceIslandWindow } from '../dock/dock-state';

/**
 * What parts that are still to be built do for the others. Who builds one removes its lines here and
 * adds the part to `Shell` and `createShell`; whoever calls them stays as it is.
 */
export const STAND_INS = {
  // Native helpers of the edge dock, on macOS only. Without them it does with what the runtime has.
  haptics: null as Haptics | null,
  placeIslandWindow: null as PlaceIslandWindow | null,
};

type Haptics = {
  displayLayouts: () => Promise<unknown>;
  /** A tick on the trackpad. */
  selection: () => void;
};
