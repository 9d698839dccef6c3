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

/** All that the dock knows about itself. Its rules read it, and only the dock changes it. */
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

    /** What the pages have reported last. */
    timerAlert: boolean;
    /** Whether the focus is in the rail, and came there by keyboard. */
    hasKeyboard: boolean;
    focusTask: boolean;
    compactTimerVisible: boolean;
    reducedMotion: boolean;
    /** Players that float over the panel's page, in its coordinates. */
    floatingMedia: Record<string, Rectangle>;

    drag: EdgeDockDrag | null;
    /** The number of the last settlement. */
    dragSettlementRevision: number;
    /** Where the dragged window was let go, while its logo fades there. */
    sourceRelease: Rectangle | null;
    /** Between letting go and the settlement, of which the pages hear in one push. */
    committingDrag: boolean;
    /** What the user has just closed or dropped doesn't open again below a resting pointer. */
    suppressHoverUntilLeave: boolean;

    displayLayouts: readonly DisplayLayout[];
    /** The island as it is drawn now, within its larger window. Absent at a side. */
    islandVisualWidth?: number;
    islandVisualHeight?: number;

    /** The id of the command that the timer has not answered yet. */
    pendingFocusCommand: string | null;
    focusControlsReady: boolean;

    /** While the dock moves its own windows, which then don't count as moved by the user. */
    layingOut: boolean;
    /** While a player of the panel fills the screen. */
    mediaFullscreen: boolean;
    disposed: boolean;
  };

/** What the next start finds again. */
export type EdgeDockSavedState = DockPlace;

type DockPlace = {
  enabled: boolean;
  side: EdgeSide;
  /** Where the rail stands along its edge: 0 at the top, 1 at the bottom. */
  position: number;
  /** Null for the primary one. */
  displayId: number | null;
  pinned: boolean;
};

export type EdgeDockDrag = {
  /** Where the user pressed. */
  point: Point;
  /** Where the dragged window was then. */
  bounds: Rectangle;
  /** Whether the rail only slides along its edge. */
  edgeSlide: boolean;
  /** Whether it may leave the edge when it is pulled inward. */
  allowDetach: boolean;
  position: number;
  displayId: number | null;
};

/** What the native helper knows of the camera's housing. */
export type DisplayLayout = { id: number; notchWidth: number; notchHeight: number };

/** The island as its display and its content want it. */
export type IslandGeometry = {
  top: number;
  /** Height of the notch, 0 without one. */
  inset: number;
  /** At rest. */
  width: number;
  notchWidth: number;
  active: boolean;
  module: EdgeModule | null;
  focusTask: boolean;
  timerVisible: boolean;
};

/**
 * Puts a window at an exact place, also over the menu bar. As an island it stays there while the
 * system moves between workspaces. Answers where its top edge is then.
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
  /** Null where the native helper can't run. The dock then places its windows itself. */
  placeIslandWindow: PlaceIslandWindow | null;
  getDisplayLayouts?: () => Promise<unknown>;
  /** Whose boards may play something. */
  getMediaWindows: () => readonly (ShellWindow | null | undefined)[];
  openExternal: (url: string) => unknown;
  /** Loads the dock's page for one of its windows. */
  load: (window: ShellWindow, surface: EdgeSurface) => Promise<void>;
  pageSettings: PageSettings;
  /** The file in which the dock finds its place again. */
  statePath: string;
  /** The dock went on or off, or to another side. */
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
