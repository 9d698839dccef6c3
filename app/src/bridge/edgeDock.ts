/** The modules that open at the edge of the screen, in the order of the rail. */
export const EDGE_MODULES = ['brainDump', 'board', 'notes', 'calendar', 'focus'] as const;

/** Height of the rail while it shows its icons. Shell and pages both lay out with it. */
export const EDGE_RAIL_HEIGHT = 437;

export type EdgeModule = (typeof EDGE_MODULES)[number];

export function isEdgeModule(module: unknown): module is EdgeModule {
  return EDGE_MODULES.some((known) => known === module);
}

/** At the top the dock is an island around the notch, at a side a rail. */
export type EdgeSide = 'left' | 'right' | 'top';

/** The windows of the dock, which all show one page. */
export type EdgeSurface = 'rail' | 'panel' | 'receiver' | 'release';

/** In points of the screen. */
export type EdgeRectangle = { x: number; y: number; width: number; height: number };

/** What all pages of the dock draw from. */
export type EdgeDockState = {
  /** Whether the dock shows where it is. */
  locating: boolean;
  focusCommandPending: boolean;
  focusControlError: boolean;
  boardMediaError: boolean;
  boardMediaAvailable: boolean;
  boardMediaBusy: boolean;
  boardPlaying: boolean;
  receiverPhase: 'idle' | 'near' | 'accepted';
  receiverSide: EdgeSide;
  /** Where the user holds the dragged window, from its corner. */
  dragBall: { x: number; y: number } | null;
  dragSettlement: EdgeDockSettlement | null;
  /** Where the island begins inside its window. */
  islandViewportOffsetY: number;
  /** The island as it is drawn now. Absent at a side. */
  islandSurfaceWidth?: number;
  islandSurfaceHeight?: number;
  islandTaskTop: number;
  islandStatusHeight: number;
  toolbarHeight: number;
  islandNotchWidth: number;
  islandInset: number;
  islandWidth: number;
  dragging: boolean;
  active: EdgeModule | null;
  pinned: boolean;
  side: EdgeSide;
  railMode: 'collapsed' | 'near' | 'expanded';
  /** From 0 to 1, which is expanded. */
  railProgress: number;
  panelPhase: 'closed' | 'open' | 'closing';
  /** Where the panel points at its module's icon, from the panel's top. */
  pointerY: number;
};

/** How the dock comes to rest after a drag. */
export type EdgeDockSettlement = {
  id: number;
  surface: 'panel' | 'rail';
  /** A square around the pointer that let go. */
  from: EdgeRectangle;
  /** The bar by which the dock is dragged, in its new place. */
  to: EdgeRectangle;
  target: EdgeRectangle;
  /** The window's own place until the dock rests. */
  viewport: EdgeRectangle;
  /** Both only where the released logo fades in a window of its own. */
  sourceSurface?: 'release';
  sourceViewport?: EdgeRectangle;
};

type ModuleChoice = { module: EdgeModule; anchorY?: number };

/** All that the dock's pages report and ask, by the name of the action. */
export type EdgeDockActions = {
  get: object;
  motion: { reduced: boolean };

  enter: { surface?: 'rail' };
  leave: object;
  hover: ModuleChoice;
  'hover-leave': { module: EdgeModule };
  peek: ModuleChoice;
  select: ModuleChoice;
  collapse: object;
  pointer: object;
  /** The user works in the open module, which is no preview any more. */
  use: object;
  /** Whether the focus came into the rail by keyboard, and is still there. */
  keyboard: { isInRail: boolean };

  pin: object;
  placement: { side: EdgeSide };
  side: object;
  disable: object;

  'edge-slide-start': { offsetY?: number };
  'drag-start': { offsetY?: number; allowDetach?: boolean };
  'drag-move': object;
  'drag-end': object;
  'drag-cancel': object;
  'release-ready': { id: number };
  'settlement-ready': { id: number };

  'compact-timer': { visible: boolean };
  'focus-task': { visible: boolean };
  'timer-alert': { pending: boolean };
  'confirm-timer-alert': object;
  'focus-controls-ready': object;
  'focus-toggle': object;
  'focus-command-applied': { id: string; success: boolean };

  'floating-media': { id: string; bounds: EdgeRectangle | null };
  'board-playing': { playing?: boolean };
  'board-media-toggle': object;
};

export type EdgeDockActionPayload = {
  [Action in keyof EdgeDockActions]: { action: Action } & EdgeDockActions[Action];
}[keyof EdgeDockActions];

export type BoardMediaToggleResult = { success: boolean; available: boolean; playing: boolean };

/** Most actions answer the whole state, `pointer` a place in the rail or null. */
export type EdgeDockAnswer =
  | ({ success: true } & EdgeDockState)
  | { success: boolean }
  | BoardMediaToggleResult
  | { x: number; y: number }
  | null;
