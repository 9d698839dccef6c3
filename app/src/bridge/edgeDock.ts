/** The modules of the dock at the edge of the screen, in the order of their icons. */
export const EDGE_MODULES = ['brainDump', 'board', 'notes', 'calendar', 'focus'] as const;

/** The height of the rail with its icons, which the windows and their pages must agree on. */
export const EDGE_RAIL_HEIGHT = 437;

export type EdgeModule = (typeof EDGE_MODULES)[number];

export function isEdgeModule(module: unknown): module is EdgeModule {
  return EDGE_MODULES.some((known) => known === module);
}

/** At the top, the dock is an island around the camera notch. At a side, it is a rail of icons. */
export type EdgeSide = 'left' | 'right' | 'top';

/** The windows of the dock. All of them load the same page. */
export type EdgeSurface = 'rail' | 'panel' | 'receiver' | 'release';

/** In logical pixels of the screen. */
export type EdgeRectangle = { x: number; y: number; width: number; height: number };

/** The state that all pages of the dock render. */
export type EdgeDockState = {
  /** Whether the dock highlights its position, to help the user find it. */
  locating: boolean;
  focusCommandPending: boolean;
  focusControlError: boolean;
  boardMediaError: boolean;
  boardMediaAvailable: boolean;
  boardMediaBusy: boolean;
  boardPlaying: boolean;
  receiverPhase: 'idle' | 'near' | 'accepted';
  receiverSide: EdgeSide;
  /** Where the pointer holds the dragged window, measured from the window's corner. */
  dragBall: { x: number; y: number } | null;
  dragSettlement: EdgeDockSettlement | null;
  /** The distance of the island from the top of its window. */
  islandViewportOffsetY: number;
  /** The present size of the island, while it moves. Missing if the dock is at a side. */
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
  /** From 0 (collapsed) to 1 (expanded). */
  railProgress: number;
  panelPhase: 'closed' | 'open' | 'closing';
  /** Where the panel points at its module's icon, measured from the panel's top. */
  pointerY: number;
};

/** The animation with which the dock comes to rest after a drag. */
export type EdgeDockSettlement = {
  id: number;
  surface: 'panel' | 'rail';
  /** A square around the place where the pointer released the dock. */
  from: EdgeRectangle;
  /** The bar for dragging the dock, at its new place. */
  to: EdgeRectangle;
  target: EdgeRectangle;
  /** The position of the window until the animation ends. */
  viewport: EdgeRectangle;
  /** Only set if the released logo fades out in a window of its own. */
  sourceSurface?: 'release';
  sourceViewport?: EdgeRectangle;
};

type ModuleChoice = { module: EdgeModule; anchorY?: number };

/** The requests of the dock's pages, by the name of the action. */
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
  /** The user has started to use the open module, so it is no longer just a preview. */
  use: object;
  /** Whether the focus is in the rail and came there by keyboard. */
  keyboard: { isInRail: boolean };
  write: { isWriting: boolean };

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

/** Most actions return the whole state. `pointer` returns a position in the rail, or null. */
export type EdgeDockAnswer =
  | ({ success: true } & EdgeDockState)
  | { success: boolean }
  | BoardMediaToggleResult
  | { x: number; y: number }
  | null;
