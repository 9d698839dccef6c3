/**
 * What parts that are still to be built do for the others. Who builds one removes its lines here and
 * adds the part to `Shell` and `createShell`; whoever calls them stays as it is.
 */
export const STAND_INS = {
  // Dock at the edge of the screen, on macOS only
  edgeDock: null as EdgeDock | null,
};

type EdgeDock = {
  state: () => { enabled: boolean; side: 'left' | 'right' | 'top' };
  setMode: (mode: 'sidebar' | 'island') => void;
  setEnabled: (enabled: boolean, source?: string) => void;
};
