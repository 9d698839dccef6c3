import type { EdgeDockState, EdgeModule, EdgeSide, EdgeSurface } from '../../src/bridge/edgeDock';
import type {
  Channels,
  Clock,
  Displays,
  PageSettings,
  Point,
  Rectangle,
  ShellWindow,
  Windows,
} from '../runtime/desktopRuntime';

/** The whole state of the dock. Its rules read it, and only the dock itself changes it. */
export type DockState = DockPlace &
  Omit<
    EdgeDockState,
    | 'dragBall'
    | 'dragging'
    | 'focusCommandPending'
    | 'islandInset'
    | 'islandNotchWidth'
    | 'islandStatusHeight'
    | 'islandSurfaceHeight'
    | 'islandSurfaceWidth'
    | 'islandTaskTop'
    | 'islandWidth'
    | 'toolbarHeight'
  > & {
    /** Whether the panel only shows a preview, which has not taken the focus. */
    hoverOnly: boolean;
    /** Centre of the open module's icon, from the top of the expanded rail. */
    anchorY?: number;
    /** Where the dock itself has put the rail, or the island. */
    railBounds?: Rectangle;

    /** From here to `floatingMedia`: what the dock's pages have reported last. */
    timerAlert: boolean;
    /** Whether the focus is in the rail, and came there by keyboard. */
    hasKeyboard: boolean;
    /** Whether the user writes in the panel. */
    isWriting: boolean;
    focusTask: boolean;
    compactTimerVisible: boolean;
    reducedMotion: boolean;
    /** Players that float over the panel's page, in its coordinates. */
    floatingMedia: Record<string, Rectangle>;

    drag: EdgeDockDrag | null;
    /** The number of the last settlement, which is the animation after a drag. */
    dragSettlementRevision: number;
    /** Where the dragged window was let go, while its logo fades there. */
    sourceRelease: Rectangle | null;
    /**
     * True between letting go and the settlement. The pages are told nothing meanwhile, and then
     * everything in one push.
     */
    committingDrag: boolean;
    /**
     * True after the user has dropped the dock or confirmed an alert, until the pointer leaves the
     * dock: a resting pointer must not open it again.
     */
    suppressHoverUntilLeave: boolean;

    displayLayouts: readonly DisplayLayout[];
    /** The size of the island as it is drawn now, within its larger window. Undefined at a side. */
    islandVisualWidth?: number;
    islandVisualHeight?: number;

    /** The id of the command that the timer has not answered yet. */
    pendingFocusCommand: string | null;
    focusControlsReady: boolean;

    /** True while the dock moves its own windows, which doesn't count as a move by the user. */
    layingOut: boolean;
    /** True while a player in the panel fills the screen. */
    mediaFullscreen: boolean;
    disposed: boolean;
  };

/** The part of the state that is saved for the next start. */
export type EdgeDockSavedState = DockPlace;

type DockPlace = {
  enabled: boolean;
  side: EdgeSide;
  /** Where the rail stands along its edge: 0 at the top, 1 at the bottom. */
  position: number;
  /** Null for the primary display. */
  displayId: number | null;
  pinned: boolean;
};

export type EdgeDockDrag = {
  /** Where the user pressed. */
  point: Point;
  /** Where the dragged window was at that moment. */
  bounds: Rectangle;
  /** Whether the rail only slides along its edge. */
  edgeSlide: boolean;
  /** Whether it may leave the edge when it is pulled inward. */
  allowDetach: boolean;
  position: number;
  displayId: number | null;
};

/** The size of a display's notch, as the native helper reports it. */
export type DisplayLayout = { id: number; notchWidth: number; notchHeight: number };

/** The sizes of the island, which follow from its display and its content. */
export type IslandGeometry = {
  top: number;
  /** Height of the notch, 0 without one. */
  inset: number;
  /** The width of the resting island. */
  width: number;
  notchWidth: number;
  active: boolean;
  module: EdgeModule | null;
  focusTask: boolean;
  timerVisible: boolean;
};

/**
 * Puts a window at an exact place, also over the menu bar. As an island, the window stays there
 * while the user switches workspaces. Answers the window's top edge.
 */
export type PlaceIslandWindow = (
  window: ShellWindow,
  bounds: Rectangle,
  isIsland: boolean,
) => number;

export type EdgeDockOptions = {
  platform: NodeJS.Platform;
  clock: Clock;
  windows: Windows;
  displays: Displays;
  channels: Channels;
  /** Null if the native helper can't run. The dock then places its windows itself. */
  placeIslandWindow: PlaceIslandWindow | null;
  getDisplayLayouts?: () => Promise<unknown>;
  /** The windows whose boards may play something. */
  getMediaWindows: () => readonly (ShellWindow | null | undefined)[];
  openExternal: (url: string) => unknown;
  /** Loads the dock's page for one of its windows. */
  load: (window: ShellWindow, surface: EdgeSurface) => Promise<void>;
  pageSettings: PageSettings;
  /** The file that keeps the dock's place for the next start. */
  statePath: string;
  /** Called when the dock was switched on or off, or has moved to another side. */
  onChange: (change: { enabled: boolean; side: EdgeSide; source: string }) => void;
  onModuleChange: (module: EdgeModule) => void;
  onError: (message: string, error: unknown) => void;
  reducedMotion?: boolean;
};

export function createDockState(reducedMotion = false): DockState {
  return {
    enabled: false,
    side: 'right',
    position: 0.5,
    displayId: null,
    pinned: false,
    active: null,
    panelPhase: 'closed',
    hoverOnly: false,
    railMode: 'collapsed',
    railProgress: 0,
    pointerY: 0,
    locating: false,
    timerAlert: false,
    hasKeyboard: false,
    isWriting: false,
    focusTask: false,
    compactTimerVisible: false,
    reducedMotion,
    floatingMedia: {},
    drag: null,
    dragSettlement: null,
    dragSettlementRevision: 0,
    sourceRelease: null,
    committingDrag: false,
    receiverPhase: 'idle',
    receiverSide: 'top',
    suppressHoverUntilLeave: false,
    displayLayouts: [],
    islandViewportOffsetY: 0,
    pendingFocusCommand: null,
    focusControlsReady: false,
    focusControlError: false,
    boardPlaying: false,
    boardMediaAvailable: false,
    boardMediaBusy: false,
    boardMediaError: false,
    layingOut: false,
    mediaFullscreen: false,
    disposed: false,
  };
}
